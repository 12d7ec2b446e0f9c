/*
 * Checks the logger, the frame rate overlay, the draw mode keys, the leak detector, the object
 * caches and the body part functions. The fixture adds the library modules and switches debugging
 * on, and the tests then drive the application by moving its time on, feeding touches or pressing
 * keys. Printed text is fetched with takePrinted, which also empties it, so a check sees only what
 * came since the last fetch.
 */
#include <numbers>

#include "LibraryModules.h"
#include "QVCache.h"
#include "QVConfiguration.h"
#include "QVDebug.h"
#include "QVGeometryAndPhysics.h"
#include "QVLeakDetector.h"
#include "QVLogger.h"
#include "Shapes.h"
#include "TestApplication.h"
#include "Touches.h"

class DeveloperAids : public TestApplication {
 protected:
  DeveloperAids() {
    addLibraryModules();
    configQV->debug = true;
  }
  // A log file that does not exist reads as an empty text, so a test can compare without asking
  // first.
  std::string log() const { return app().files.read("log.txt", Directory::kDocuments).value_or(""); }
};

// --- logger ---

TEST_F(DeveloperAids, TheLoggerWritesToConsoleAndFile) {
  QVLogger->warning("a", Record{{1, 2}}, 3);
  const std::string shown = takePrinted();
  EXPECT_TRUE(shown.starts_with("\nWARNING:1: a\nWARNING:2: printTable call :\n"));
  EXPECT_TRUE(shown.ends_with("}\nWARNING:3: 3\n"));
  // The file gets the bare texts without level or number, and the record leaves no trace in it.
  EXPECT_EQ(log(), "a\n3\n");
  // The log file outlives the restart and is added to, while the modules and the debug flag have
  // to be set up again.
  restart();
  addLibraryModules();
  configQV->debug = true;
  // The empty value ends the list: "y" reaches neither the console nor the file. Numbers start at
  // 1 again with each call.
  QVLogger->log(kLoggerDebug, "x", Value(), "y");
  QVLogger->log(kLoggerCritical, "z");
  EXPECT_EQ(takePrinted(), "\nINFO:1: x\n\nCRITICAL:1: z\n");
  EXPECT_EQ(log(), "a\n3\nx\nz\n");
}

TEST_F(DeveloperAids, TheLoggerIsSilentInReleases) {
  configQV->debug = false;
  QVLogger->error("a");
  QVLogger->log("b");
  EXPECT_EQ(takePrinted(), "");
  EXPECT_EQ(log(), "");
}

// --- overlay ---

class Overlay : public DeveloperAids {
 protected:
  // Children count from 1, so this is the topmost child of the stage. It is the overlay only after
  // showFPS and while nothing else has been put above it.
  Group* line() { return dynamic_cast<Group*>(app().stage.child(app().stage.numChildren())); }
  std::string rate() { return dynamic_cast<Group&>(*line()->child(5)).child(1)->label(); }
};

TEST_F(Overlay, ShowsNothingInReleases) {
  configQV->debug = false;
  const std::size_t before = app().stage.numChildren();
  QVDebug->showFPS();
  EXPECT_EQ(app().stage.numChildren(), before);
  EXPECT_FALSE(QVDebug->isEnabled());
}

TEST_F(Overlay, ShowsCurrentLowestAndMeanRate) {
  QVDebug->showFPS({.updateInterval = 60, .fontSize = 12});
  EXPECT_EQ(line()->child(1)->height(), 18);
  // A single frame of 110 ms gives 1000 / 110 = 9.09, shown with two digits, and one sample is
  // current, lowest and mean at once.
  advance(110, 110);
  EXPECT_EQ(rate(), "09/09/09 fps");
  // These 1200 ms make 60 frames of 20 ms, just enough to fill the ring, and 1000 / 20 = 50.
  advance(59 * 20 + 20, 20);
  EXPECT_EQ(rate(), "50/50/50 fps");  // the slow frame has left the ring of 60
  advance(2000);
  EXPECT_EQ(rate(), "60/60/60 fps");
  QVDebug->setEnabled(false);
  EXPECT_FALSE(line()->isVisible);
}

TEST_F(Overlay, HidesAfterThreeQuickTaps) {
  QVDebug->showFPS();
  const auto tap = [this](double pause) {
    app().touches.feed("began", {3, 3});
    app().touches.feed("ended", {3, 3});
    advance(pause);
  };
  // Taps 1100 ms apart do not add up, however many there are. The pause after the last one also
  // keeps it out of the quick series below.
  for (int i = 0; i < 4; ++i) tap(1100);
  EXPECT_TRUE(line()->isVisible);
  for (int i = 0; i < 3; ++i) tap(900);
  EXPECT_FALSE(line()->isVisible);
}

TEST_F(Overlay, KeysSwitchTheDrawMode) {
  QVDebug->addDebugToggles({.wireframe = "w"});
  const std::pair<const char*, DrawMode> kPresses[] = {
      {"w", DrawMode::kWireframe}, {"n", DrawMode::kHybrid}, {"v", DrawMode::kHybrid}, {"n", DrawMode::kDefault}};
  // The "n" key goes to hybrid from any other mode seen here and back to the default from hybrid,
  // while "v" leaves hybrid as it is.
  for (const auto& [key, mode] : kPresses) {
    app().keys.press(key);
    EXPECT_EQ(app().stage.drawMode, mode) << key;
  }
}

// --- leak detector and cache ---

TEST_F(DeveloperAids, TheLeakDetectorNamesWhatStillLives) {
  std::vector<Counted*> living;
  const auto detector = make<LeakDetector>();
  auto kept = make<Rect>(0, 0, 1, 1), dropped = make<Rect>(0, 0, 1, 1), forgotten = make<Rect>(0, 0, 1, 1);
  // The list holds copies of the references, but only until the loop ends, so clearing dropped
  // below really frees that object.
  for (const auto& object : {kept, dropped, forgotten}) detector->track(*object);
  detector->untrack(*forgotten);
  dropped = {};
  detector->start({.delay = 100, .print = [&](Counted& object) { living.push_back(&object); }});
  // A second start must not disturb the first: the delay and the print function stay, and the
  // object is named once, not twice.
  detector->start();
  // With a delay of 100 ms, 110 ms leave time for one report but not for a second.
  advance(110, 10);
  EXPECT_EQ(living, std::vector<Counted*>{kept.get()});
  EXPECT_NE(takePrinted().find("Script objects tracked:\t1\n"), std::string::npos);
  detector->stop();
  advance(1000);
  EXPECT_EQ(takePrinted(), "");
}

TEST_F(DeveloperAids, CachesGiveTheOldestFirstAndAreBounded) {
  ObjectCaches<Rect> caches;
  const auto a = make<Rect>(0, 0, 1, 1), b = make<Rect>(0, 0, 1, 1), c = make<Rect>(0, 0, 1, 1);
  caches.addCacheForId("two", 2);
  EXPECT_TRUE(caches.addObjectToCacheId("two", a));
  // An object that is already there is accepted without taking another place, so b still fits into
  // the two places and only c is refused.
  EXPECT_TRUE(caches.addObjectToCacheId("two", a));
  EXPECT_TRUE(caches.addObjectToCacheId("two", b));
  EXPECT_FALSE(caches.addObjectToCacheId("two", c));
  // Taking out a, the oldest, frees the place that c gets next.
  EXPECT_EQ(caches.getObjectFromCacheId("two"), a);
  EXPECT_TRUE(caches.addObjectToCacheId("two", c));
  std::vector<Rect*> cleaned;
  caches.cleanupAllCaches([&](Rect& object) { cleaned.push_back(&object); });
  EXPECT_EQ(cleaned, (std::vector<Rect*>{b.get(), c.get()}));
  EXPECT_EQ(caches.getObjectFromCacheId("two"), nullptr);
}

// --- body parts ---

TEST_F(DeveloperAids, BodyPartsKeepTheirWindingAndTakeAMass) {
  Shape2D mirrored{0, 0, 10, 0, 0, 10}, turned = mirrored;
  // One mirrored axis would turn the winding round, so the points are put in reverse order: (0,0),
  // (-10,0), (0,10) becomes (0,10), (-10,0), (0,0). Two mirrored axes amount to a half turn and
  // keep the order.
  scaleShapeDimensions(mirrored, -1, 1);
  scaleShapeDimensions(turned, -1, -1);
  EXPECT_EQ(mirrored, (Shape2D{0, 10, -10, 0, 0, 0}));
  EXPECT_EQ(turned, (Shape2D{0, 0, -10, 0, 0, -10}));
  // The points run the other way round here, which would give -1 as a signed area; the result has
  // no sign.
  EXPECT_EQ(getShapeArea({0, 0, 0, 1, 1, 1, 1, 0}), 1);

  const BodyPart circle{.radius = 2};
  EXPECT_DOUBLE_EQ(getPartArea(circle), 4 * std::numbers::pi);
  EXPECT_EQ(scaleBodyDimensions(3, 3, -0.5, {circle})[0].radius, 1);

  const BodyParts body{{.shape = {0, 0, 2, 0, 2, 2, 0, 2}}, {.shape = {0, 0, 1, 0, 1, 1, 0, 1}}};
  // The areas are 4 and 1, so a mass of 10 spreads as 10 / 5 = 2 over both parts. The functions
  // return copies, and body stays where it was.
  const BodyParts heavy = setBodyMass(10, translateBody(5, 0, body));
  EXPECT_EQ(heavy[0].density, 2);
  EXPECT_EQ(heavy[1].density, 2);
  EXPECT_EQ(heavy[0].shape[0], 5);
  EXPECT_EQ(body[0].shape[0], 0);
}
