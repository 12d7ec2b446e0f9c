#include "QVParticles.h"

#include <cmath>

#include "Audio.h"
#include "LibraryModules.h"
#include "Physics.h"
#include "Shapes.h"
#include "TestApplication.h"
#include "Touches.h"

namespace {

constexpr double kFrame = 10, kPlaceX = 160, kPlaceY = 240;

/// An emitter "e" in the middle of the screen.
struct Particles : TestApplication {
  Particles() {
    addLibraryModules();
    QVParticles->StartAutoUpdate();
    pass(kFrame);
    QVParticles->CreateEmitter("e", kPlaceX, kPlaceY);
  }

  void pass(double milliseconds) { advance(milliseconds, kFrame); }
  static Record star(const Record& properties) {
    Record all{{"text", "*"}};
    for (const auto& [property, value] : properties.entries()) all.set(property, value);
    return all;
  }
  /// Has the emitter send out so many at once in the next frame.
  static void burst(const Record& properties, int number = 1) {
    QVParticles->CreateParticleType("star", star(properties));
    QVParticles->AttachParticleType("e", "star", number, 1000);
    QVParticles->StartEmitter("e", true);
  }
  static DisplayObject& first() { return *QVParticles->GetParticle(1); }
  static int alive() { return static_cast<int>(QVParticles->CountParticles()); }
  void expectPlace(double x, double y) {
    ASSERT_TRUE(QVParticles->GetParticle(1));
    EXPECT_NEAR(first().x, x, 1e-6);
    EXPECT_NEAR(first().y, y, 1e-6);
  }
};

// --- emitters ---

TEST_F(Particles, ComeOutAtTheirRateForTheirTime) {
  QVParticles->CreateParticleType("star", star({{"lifeTime", 60000}}));
  QVParticles->AttachParticleType("e", "star", 150, 1000, 500);
  QVParticles->StartEmitter("e");
  advance(500);
  EXPECT_EQ(alive(), 0);
  EXPECT_EQ(QVParticles->EmitterIsActive("e"), true);
  int before = 0;
  for (int frame = 0; frame < 30; ++frame) {
    advance(1000.0 / 60);
    EXPECT_TRUE(frame == 0 || alive() - before == 2 || alive() - before == 3) << frame;
    before = alive();
  }
  EXPECT_NEAR(alive(), 75, 3);
  advance(2000);
  EXPECT_NEAR(alive(), 150, 5);
  EXPECT_EQ(QVParticles->EmitterIsActive("e"), false);
}

TEST_F(Particles, OneShotSendsASecondsWorthAtOnceAndAgainWhenItLoops) {
  burst({{"lifeTime", 60000}}, 50);
  pass(kFrame);
  EXPECT_EQ(alive(), 50);
  pass(200);
  EXPECT_EQ(alive(), 50);
  QVParticles->GetEmitter("e")->loop = true;
  QVParticles->StartEmitter("e", true);
  pass(3 * kFrame);
  EXPECT_EQ(alive(), 200);
}

TEST_F(Particles, AnEmitterThatHasFinishedGoesIfItIsToldTo) {
  QVParticles->CreateEmitter("brief", 0, 0, 0, false, false, true);
  QVParticles->CreateEmitter("next", 0, 0, 0, false, false, true);
  QVParticles->StartEmitter("brief");
  QVParticles->StartEmitter("next");
  pass(kFrame);  // nothing is attached to them
  EXPECT_EQ(QVParticles->CountEmitters(), 1U);
  EXPECT_EQ(QVParticles->CountEmitters(true), 0U);
  EXPECT_EQ(app().stage.numChildren(), 2U);  // the scenes, and "e"
}

TEST_F(Particles, OutliveTheirEmitterAndTheirType) {
  burst({{"velocityStart", 100}, {"directionStart", 90}, {"lifeTime", 500}});
  pass(100);
  QVParticles->DeleteEmitter("e");
  QVParticles->DeleteParticleType("star");
  pass(100);
  expectPlace(kPlaceX + 20, kPlaceY);
  pass(400);
  EXPECT_EQ(alive(), 0);
}

TEST_F(Particles, FollowAnObjectUntilItHasGone) {
  const auto outer = app().stage.insert(make<Group>());
  outer->x = 100;
  auto target = outer->insert(make<Rect>(20, 30, 10, 10));
  target->rotation = 40;
  const Ref<Emitter> emitter = QVParticles->GetEmitter("e");
  emitter->loop = true;
  QVParticles->SetEmitterTarget("e", target, true, 5, 1, 2);
  QVParticles->StartEmitter("e");
  pass(kFrame);
  EXPECT_EQ(emitter->x, 121);
  EXPECT_EQ(emitter->y, 32);
  EXPECT_EQ(emitter->rotation, 45);
  target->destroy();
  target = {};
  pass(kFrame);
  EXPECT_EQ(emitter->x, 121);
}

TEST_F(Particles, TheSoundOfAnEmitterPlaysOnceAndEndsWithIt) {
  ApplicationSettings settings = testSettings();
  settings.resourceFolder = TEST_DATA_FOLDER "/engine/sound/data";
  restart(std::move(settings));
  addLibraryModules();
  QVParticles->StartAutoUpdate();
  QVParticles->CreateEmitter("e", 0, 0, 0, false, true);
  QVParticles->SetEmitterSound("e", app().audio.loadSound("tone.ogg"), 100, true, 3, -1);
  QVParticles->StartEmitter("e");
  QVParticles->CreateParticleType("star", star({}));
  QVParticles->AttachParticleType("e", "star", 10, 5000);
  QVParticles->StartEmitter("e");
  pass(100);
  EXPECT_FALSE(app().audio.isPlaying(3));
  pass(50);
  EXPECT_TRUE(app().audio.isPlaying(3));
  QVParticles->StopEmitter("e");
  EXPECT_FALSE(app().audio.isPlaying(3));
}

// --- where they start ---

TEST_F(Particles, StartOnTheShapeOfTheirType) {
  const struct {
    const char* name;
    Record properties;
    double emitterRotation;
    std::vector<Point> places;  ///< around the emitter
  } cases[] = {
      {"point", {{"xOffset", 3}, {"yOffset", -4}}, 0, {{3, -4}}},
      {"line", {{"emissionShape", 1}, {"emissionRadius", 10}, {"emissionStep", 10}}, 0, {{-10, 0}, {0, 0}, {10, 0}}},
      {"turned line", {{"emissionShape", 1}, {"emissionRadius", 10}, {"emissionStep", 20}}, 90, {{0, -10}, {0, 10}}},
      {"ring",
       {{"emissionShape", 2}, {"emissionRadius", 10}, {"emissionStep", 90}},
       30,
       {{0, -10}, {10, 0}, {0, 10}, {-10, 0}, {0, -10}, {0, -10}, {10, 0}}},
  };
  for (const auto& [name, properties, emitterRotation, places] : cases) {
    SCOPED_TRACE(name);
    QVParticles->GetEmitter("e")->rotation = emitterRotation;
    burst(properties, static_cast<int>(places.size()));
    pass(kFrame);
    ASSERT_EQ(alive(), static_cast<int>(places.size()));
    for (std::size_t i = 0; i < places.size(); ++i) {
      EXPECT_NEAR(QVParticles->GetParticle(i + 1)->x, kPlaceX + places[i].x, 1e-6) << i;
      EXPECT_NEAR(QVParticles->GetParticle(i + 1)->y, kPlaceY + places[i].y, 1e-6) << i;
    }
    QVParticles->ClearParticles();
    QVParticles->DeleteParticleType("star");
  }

  QVParticles->SetEmitterScale("e", 2);
  burst({{"emissionShape", 3}, {"emissionRadius", 10}}, 200);
  pass(kFrame);
  double farthest = 0;
  for (std::size_t i = 1; i <= 200; ++i) {
    const Ref<DisplayObject> one = QVParticles->GetParticle(i);
    farthest = std::max(farthest, std::hypot(one->x - kPlaceX, one->y - kPlaceY));
  }
  EXPECT_GT(farthest, 15);
  EXPECT_LE(farthest, 20);
}

TEST_F(Particles, StartOnTheLinesOfTheirEmitter) {
  QVParticles->GetEmitter("e")->rotation = 90;
  QVParticles->DefineEmissionShape("e", {40, 0, 40, 90, 7}, false, true);
  burst({}, 100);
  pass(kFrame);
  bool isAtStart = false, isAtCorner = false;
  for (std::size_t i = 1; i <= 100; ++i) {
    const DisplayObject& one = *QVParticles->GetParticle(i);
    EXPECT_NEAR(one.x, kPlaceX, 1e-6);
    // The second line leads on at an angle of its own.
    if (std::abs(one.y - kPlaceY) < 1e-6 && one.rotation == 90) isAtStart = true;
    if (std::abs(one.y - kPlaceY - 40) < 1e-6 && one.rotation == 180) isAtCorner = true;
  }
  EXPECT_TRUE(isAtStart && isAtCorner);

  QVParticles->ClearParticles();
  QVParticles->DefineEmissionShape("e", {});  // no line at all
  QVParticles->StartEmitter("e", true);
  pass(kFrame);
  expectPlace(kPlaceX, kPlaceY);
}

// --- how they live ---

TEST_F(Particles, MoveTurnGrowAndFade) {
  using Read = double (*)(const DisplayObject&);
  const Read x = [](const DisplayObject& object) { return object.x - kPlaceX; };
  const Read y = [](const DisplayObject& object) { return object.y - kPlaceY; };
  const Read rotation = [](const DisplayObject& object) { return object.rotation; };
  const Read alpha = [](const DisplayObject& object) { return object.alpha; };
  const Read scale = [](const DisplayObject& object) { return object.xScale; };
  const Read red = [](const DisplayObject& object) { return dynamic_cast<const Tinted&>(object).fill.r * 255; };
  const struct {
    const char* name;
    Record properties;
    Read read;
    double after100;
  } cases[] = {
      {"flies to the right", {{"velocityStart", 100}, {"directionStart", 90}}, x, 10},
      {"flies up", {{"velocityStart", 100}}, y, -10},
      {"brakes", {{"velocityStart", 100}, {"directionStart", 90}, {"velocityChange", -10}}, x, 10 * 0.65132156},
      {"falls", {{"weight", 1}}, y, 4.41},
      {"spins", {{"rotationStart", 5}, {"rotationChange", 90}}, rotation, 14},
      {"faces its way", {{"velocityStart", 100}, {"directionStart", 45}, {"autoOrientation", true}}, rotation, 45},
      {"fades in", {{"alphaStart", 0.2}, {"fadeInSpeed", 1}}, alpha, 0.3},
      {"fades in up to a limit", {{"alphaStart", 0.2}, {"fadeInSpeed", 1}, {"alphaMax", 0.25}}, alpha, 0.25},
      {"fades out after a while", {{"fadeOutSpeed", -1}, {"fadeOutDelay", 50}}, alpha, 0.95},
      {"grows", {{"scaleInSpeed", 1}}, scale, 1.1},
      {"grows up to a limit", {{"scaleInSpeed", 1}, {"scaleMax", 1.05}}, scale, 1.05},
      {"shrinks after a while", {{"scaleOutSpeed", -1}, {"scaleOutDelay", 50}}, scale, 0.95},
      {"loses its red", {{"colorChange", Record::list({-1000, 0, 0})}}, red, 155},
      {"has a colour", {{"colorStart", Record::list({51, 0, 0})}}, red, 51},
  };
  for (const auto& [name, properties, read, after100] : cases) {
    burst(properties);
    pass(100);
    EXPECT_NEAR(read(first()), after100, 1e-6) << name;
    QVParticles->ClearParticles();
    QVParticles->DeleteParticleType("star");
  }
}

TEST_F(Particles, TakeOverWhatHasChangedInTheListsOfTheirType) {
  Record colour = Record::list({255, 0, 0});
  burst({{"colorStart", colour}});
  colour.set(1, 51);
  QVParticles->PrepareParticleSettings("star");
  pass(kFrame);
  EXPECT_NEAR(dynamic_cast<Tinted&>(first()).fill.r, 0.2, 1e-6);
}

TEST_F(Particles, TurnByChanceAtTheSameSpeed) {
  for (const int mode : {1, 2}) {
    burst({{"velocityStart", 100},
           {"randomMotionMode", mode},
           {"randomMotionInterval", 30},
           {"randomMotionAmount", 180},
           {"killOutsideScreen", false}});
    pass(kFrame);
    double turned = 0;
    Point last{first().x, first().y}, lastWay{};
    for (int i = 0; i < 20; ++i) {
      pass(kFrame);
      const Point way{first().x - last.x, first().y - last.y};
      EXPECT_NEAR(std::hypot(way.x, way.y), 1, 1e-6);
      turned += std::hypot(way.x - lastWay.x, way.y - lastWay.y);
      last = {first().x, first().y};
      lastWay = way;
    }
    EXPECT_GT(turned, 1.5) << mode;
    QVParticles->ClearParticles();
    QVParticles->DeleteParticleType("star");
  }
}

TEST_F(Particles, EndWithTheirTimeTheirLightTheirSizeAndTheScreen) {
  const struct {
    const char* name;
    Record properties;
    double lifeTime;
  } cases[] = {
      {"time", {{"lifeTime", 300}}, 300},
      {"light", {{"fadeOutSpeed", -10}, {"fadeOutDelay", 100}}, 190},
      {"light that comes back", {{"fadeOutSpeed", -10}, {"fadeLoop", true}}, 1000},
      {"size", {{"scaleOutSpeed", -10}, {"scaleOutDelay", 100}}, 190},
      {"size that comes back", {{"scaleOutSpeed", -10}, {"scaleLoop", true}}, 1000},
      {"screen", {{"velocityStart", 1000}, {"directionStart", 90}}, 160},
      {"no screen", {{"velocityStart", 1000}, {"directionStart", 90}, {"killOutsideScreen", false}}, 1000},
      {"area", {{"velocityStart", 1000}, {"drawArea", Record::list({0, 200, 320, 480})}}, 40},
  };
  for (const auto& [name, properties, lifeTime] : cases) {
    burst(properties);
    pass(kFrame + lifeTime - kFrame);
    EXPECT_TRUE(QVParticles->GetParticle(1)) << name;
    pass(2 * kFrame);
    EXPECT_FALSE(QVParticles->GetParticle(1)) << name;
    QVParticles->DeleteParticleType("star");
  }
}

TEST_F(Particles, BounceOffTheEdges) {
  burst({{"velocityStart", 1000}, {"directionStart", 90}, {"bounceX", true}, {"bounciness", 0.5}});
  pass(170);  // at the edge after 160
  expectPlace(kPlaceX + 160, kPlaceY);
  pass(100);
  expectPlace(kPlaceX + 110, kPlaceY);
}

TEST_F(Particles, WithAMaterialAreMovedByPhysics) {
  app().physics.start();
  burst({{"velocityStart", 100},
         {"directionStart", 90},
         {"scaleInSpeed", 10},
         {"PhysicsMaterial", BodyPart{.radius = 2}},
         {"PhysicsProperties", Record{{"gravityScale", 0}}},
         {"lifeTime", 500}});
  pass(200);
  EXPECT_NEAR(first().x, kPlaceX + 20, 2);
  EXPECT_NEAR(first().y, kPlaceY, 0.1);
  EXPECT_EQ(first().xScale, 1);
  pass(400);
  EXPECT_EQ(alive(), 0);
}

TEST_F(Particles, TellOfTheirEndWhoListenedAtTheirBirth) {
  std::vector<ParticleKilledEvent> killed;
  burst({{"velocityStart", 100}, {"lifeTime", 100}});
  pass(kFrame);
  QVParticles->SetEmitterListener("e", [&](ParticleKilledEvent& event) { killed.push_back(event); });
  pass(50);
  QVParticles->StartEmitter("e", true);
  pass(200);
  ASSERT_EQ(killed.size(), 1U);
  EXPECT_EQ(killed[0].typeName, "star");
  EXPECT_EQ(killed[0].emitterName, "e");
  EXPECT_NEAR(killed[0].y, kPlaceY - 11, 1e-6);
  EXPECT_NEAR(killed[0].ySpeed, -0.1, 1e-6);
}

TEST_F(Particles, TellWhoTouchesThem) {
  std::string heard;
  const auto hear = [&](const Record& event) {
    heard += event["phase"].get("tap") + (event["target"].peek<DisplayObject>() == &first() ? " " : "? ");
  };
  burst({{"fontSize", 40}, {"TapListener", hear}, {"TouchListener", hear}});
  pass(kFrame);
  for (const TouchPhase phase : {TouchPhase::kBegan, TouchPhase::kEnded}) {
    app().touches.feed(phase, first().contentBounds().centre());
  }
  EXPECT_EQ(heard, "began ended tap ");
}

// --- fields ---

TEST_F(Particles, FieldsActOnThoseInThem) {
  const Record still{{"xOffset", 50}};
  const Record flying{{"xOffset", 50}, {"velocityStart", 100}, {"directionStart", -90}};
  const struct {
    const char* name;
    FXMode mode;
    double strength, radius;
    Record properties;
    double x;  ///< after a frame
  } cases[] = {
      {"attract", FXMode::kAttract, 30, 100, still, 45},
      {"reflect", FXMode::kReflect, 1, 100, flying, 51},
      {"push", FXMode::kPush, 30, 100, still, 50.1},
      {"set velocity", FXMode::kSetVelocity, 100, 100, still, 51},
      {"beyond", FXMode::kSetVelocity, 100, 40, flying, 49},
      {"no size", FXMode::kPush, 100, 0, {}, 0},
      {"in the very middle", FXMode::kReflect, 1, 100, {}, 0},
  };
  for (const auto& [name, mode, strength, radius, properties, x] : cases) {
    QVParticles->CreateFXField("field", mode, kPlaceX, kPlaceY, strength, radius);
    QVParticles->GetFXField("field")->rotation = 90;
    burst(properties);
    pass(kFrame);
    EXPECT_NEAR(first().x - kPlaceX, x, 1e-6) << name;
    QVParticles->DeleteFXField("field");
    QVParticles->ClearParticles();
    QVParticles->DeleteParticleType("star");
  }
}

TEST_F(Particles, FieldsConcernOnlyTheirOwnTypes) {
  QVParticles->CreateFXField("field", FXMode::kKill, kPlaceX, kPlaceY, 1, 100, false, 7);
  burst({}, 3);
  pass(kFrame);
  EXPECT_EQ(QVParticles->GetMaxParticles(), 3U);
  QVParticles->EnableFXField("field", false);
  QVParticles->SetParticleProperty("star", "fxID", 7);
  pass(kFrame);
  EXPECT_TRUE(QVParticles->GetParticle(1));
  QVParticles->EnableFXField("field", true);
  pass(kFrame);
  EXPECT_FALSE(QVParticles->GetParticle(1));
}

TEST_F(Particles, FieldsTellWhoEntersAndLeaves) {
  std::string told;
  QVParticles->CreateFXField("field", FXMode::kAttract, kPlaceX + 50, kPlaceY, 0, 20);
  QVParticles->AddFXListener("field", [&](FXEvent& event) { told += event.phase + " " + event.particleType + "\n"; });
  burst({{"velocityStart", 100}, {"directionStart", 90}, {"lifeTime", 5000}});
  pass(100);
  EXPECT_EQ(told, "");
  pass(300);
  EXPECT_EQ(told, "enter star\n");
  pass(500);
  EXPECT_EQ(told, "enter star\nleave star\n");
}

// --- what others do meanwhile ---

TEST_F(Particles, EndWithTheGroupTheyAreIn) {
  const auto scene = app().stage.insert(make<Group>());
  const auto other = app().stage.insert(make<Group>());
  scene->insert(QVParticles->GetEmitter("e"));
  QVParticles->GetEmitter("e")->loop = true;
  QVParticles->CreateParticleType("star", star({}));
  QVParticles->CreateParticleType("elsewhere", star({{"DrawParent", other}}));
  QVParticles->AttachParticleType("e", "star", 100, 1000);
  QVParticles->AttachParticleType("e", "elsewhere", 100, 1000);
  QVParticles->StartEmitter("e");
  pass(100);
  EXPECT_EQ(other->numChildren(), 10U);
  EXPECT_EQ(scene->numChildren(), 11U);
  other->destroy();
  pass(50);
  pass(kFrame);
  EXPECT_EQ(alive(), 16);
  scene->destroy();
  pass(2 * kFrame);
  EXPECT_EQ(alive(), 0);
  EXPECT_EQ(QVParticles->EmitterIsActive("e"), false);
}

TEST_F(Particles, ListenersMayDeleteAnything) {
  QVParticles->CreateFXField("field", FXMode::kKill, kPlaceX, kPlaceY, 1, 100);
  QVParticles->CreateFXField("next", FXMode::kKill, kPlaceX, kPlaceY, 1, 100);
  QVParticles->AddFXListener("field", [](FXEvent&) {
    QVParticles->DeleteFXField("field");
    QVParticles->ClearParticles();
  });
  burst({}, 5);
  pass(kFrame);
  EXPECT_EQ(QVParticles->GetMaxParticles(), 0U);

  QVParticles->SetEmitterListener("e", [](ParticleKilledEvent&) { QVParticles->CleanUp(); });
  QVParticles->StartEmitter("e", true);
  pass(kFrame);
  EXPECT_EQ(QVParticles->GetMaxParticles(), 0U);
  EXPECT_EQ(QVParticles->CountEmitters(), 0U);
}

TEST_F(Particles, StandStillWhileFrozenAndWhileTheProgramIsAway) {
  burst({{"velocityStart", 100}, {"directionStart", 90}, {"lifeTime", 300}});
  pass(100);
  QVParticles->Freeze();
  takePrinted();
  QVParticles->StartEmitter("e");
  EXPECT_EQ(takePrinted(),
            "!!! Particles.StartEmitter(): CANNOT START EMITTER WHILE SYSTEM IS FROZEN. RESUME FIRST!\n");
  pass(1000);
  application->suspend();
  application->resume();  // the caller's freeze outlasts it
  pass(1000);
  expectPlace(kPlaceX + 10, kPlaceY);
  QVParticles->WakeUp();
  pass(100);
  expectPlace(kPlaceX + 20, kPlaceY);
  pass(150);
  EXPECT_EQ(alive(), 0);
}

TEST_F(Particles, NamesAreUniqueAndUnknownOnesAreReported) {
  QVParticles->CreateParticleType("star", star({{"imagePath", "star.png"}}));
  QVParticles->AttachParticleType("e", "star", 10, 1000);
  takePrinted();
  QVParticles->CreateEmitter("e", 1, 2);
  QVParticles->CreateParticleType("star", {});
  QVParticles->AttachParticleType("e", "star", 20, 1000);
  QVParticles->SetParticleProperty("star", "faceEmitter", true);
  QVParticles->StopEmitter("none");
  EXPECT_EQ(
      takePrinted(),
      "!!! Particles.CreateEmitter(): EMITTER 'e' NOT CREATED - (ALREADY EXISTS)! NAME MUST BE UNIQUE.\n"
      "!!! Particles.CreateParticleType(): PARTICLE TYPE 'star' NOT CREATED - (ALREADY EXISTS)! NAME MUST BE UNIQUE.\n"
      "!!! Particles.AddParticleType(): PARTICLE TYPE 'star' ALREADY ATTACHED TO EMITTER 'e'.\n"
      "!!! Particles.SetParticleProperty(): YOU TRIED TO SET AN UNKNOWN PROPERTY: \nfaceEmitter\n"
      "!!! Particles.StopEmitter(): EMITTER 'none' NOT FOUND!\n");
  EXPECT_EQ(QVParticles->GetEmitter("e")->x, kPlaceX);
  EXPECT_EQ(QVParticles->GetEmitter("e")->attached.at(0).emissionRate, 0.01);
}

TEST_F(Particles, SurviveAnyDescription) {
  const Value values[] = {false,
                          true,
                          -1,
                          0,
                          0.5,
                          1e300,
                          "nothing",
                          {},
                          Record(),
                          Record::list({"a", Record(), -1e300, true}),
                          std::vector{SpriteSequence{}}};
  for (const char* property : {"imagePath",
                               "imageWidth",
                               "ImageSheet",
                               "frames",
                               "AnimationInfo",
                               "text",
                               "font",
                               "fontSize",
                               "xReference",
                               "velocityStart",
                               "velocityVariation",
                               "velocityChange",
                               "directionStart",
                               "weight",
                               "rotationVariation",
                               "rotationChange",
                               "autoOrientation",
                               "faceEmitter",
                               "randomMotionMode",
                               "randomMotionAmount",
                               "bounceX",
                               "bounciness",
                               "xOffset",
                               "alphaStart",
                               "alphaMin",
                               "fadeInSpeed",
                               "fadeOutSpeed",
                               "fadeLoop",
                               "scaleStart",
                               "scaleInSpeed",
                               "scaleOutSpeed",
                               "scaleMax",
                               "blendMode",
                               "colorStart",
                               "colorChange",
                               "emissionShape",
                               "emissionRadius",
                               "emissionStep",
                               "lifeTime",
                               "drawArea",
                               "DrawParent",
                               "fxID",
                               "PhysicsMaterial",
                               "PhysicsProperties",
                               "sounds",
                               "soundProps",
                               "TapListener"}) {
    for (const Value& value : values) {
      Record properties = star({{"randomMotionInterval", 20}});
      properties.set(property, value);
      burst(properties, 2);
      pass(3 * kFrame);
      app().draw();
      QVParticles->ClearParticles();
      QVParticles->DeleteParticleType("star");
      EXPECT_EQ(takePrinted(), "") << property << " = " << value.toText();
    }
  }
}

}  // namespace
