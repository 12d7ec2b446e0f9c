#include "QVGameObject.h"

#include "LibraryModules.h"
#include "QVTransitionImproved.h"
#include "Shapes.h"
#include "TestApplication.h"

using enum GameObjectState;

namespace {

constexpr char kPauseMap[] = "kPauseMap", kResumeMap[] = "kResumeMap", kStopMap[] = "kStopMap";
constexpr char kScore[] = "kScoreChangedNotification";

/// Writes down what happens to it, with what it is given.
struct Part : Group, GameObject {
  Part(std::string& written, std::string given, GameObjectNotifications signals = {})
      : GameObject(std::move(signals)), log(written), name(std::move(given)) {}

  void note(const char* what, Arguments given) {
    log += name + what;
    for (const Value& value : given) log += "(" + value.toText() + ")";
    log += " ";
  }
  void onStart(Arguments given) override {
    note("+", given);
    if (started) started();
  }
  void onStop(Arguments given) override { note("-", given); }
  void onPause(Arguments given) override { note("=", given); }
  void onResume(Arguments given) override { note(">", given); }

  std::string& log;
  const std::string name;
  std::function<void()> started;
};

struct QVGameObjectTest : TestApplication {
  QVGameObjectTest() { addLibraryModules(); }
  Ref<Part> part(const char* name, GameObjectNotifications signals = {}) {
    return make<Part>(log, name, std::move(signals));
  }
  std::string take() { return std::exchange(log, {}); }
  std::string log;
};

TEST_F(QVGameObjectTest, WhatDoesNotFitTheStateIsIgnored) {
  auto object = part("a");
  object->gameObject_pause();
  object->gameObject_resume();
  object->gameObject_stop();
  EXPECT_EQ(take(), "");
  object->gameObject_start(1, "two");
  object->gameObject_start();
  object->gameObject_resume();
  EXPECT_EQ(take(), "a+(1)(two) ");
  EXPECT_EQ(object->gameObject_state(), kStateAlive);
  object->gameObject_pause();
  object->gameObject_pause();
  object->gameObject_start();
  EXPECT_EQ(take(), "a= ");
  const std::vector<Value> given = {3, 4};
  object->gameObject_stop(given);
  EXPECT_EQ(take(), "a>(3)(4) a-(3)(4) ");
  EXPECT_EQ(object->gameObject_state(), kStateDead);
}

TEST_F(QVGameObjectTest, ChildrenFollowWithoutArguments) {
  auto parent = part("p"), first = part("1"), second = part("2"), late = part("late");
  parent->gameObject_insert(first);
  parent->gameObject_insert(second);
  first->started = [&] { parent->gameObject_insert(late); };
  parent->gameObject_start("x");
  EXPECT_EQ(take(), "p+(x) 1+ 2+ late+ ");
  parent->gameObject_pause("x");
  EXPECT_EQ(take(), "1= 2= late= p=(x) ");
  second = nullptr;  // nobody else keeps it
  parent->gameObject_resume();
  EXPECT_EQ(take(), "p> 1> late> ");
  parent->gameObject_remove(*first);
  parent->gameObject_stop();
  EXPECT_EQ(take(), "late- p- ");
  EXPECT_EQ(first->gameObject_state(), kStateAlive);

  parent->gameObject_remove(*first);
  first->gameObject_removeSelf();
  EXPECT_EQ(takePrinted(),
            "WARNING : QVGameObject : remove - no such child\nWARNING : QVGameObject : removeSelf - no parent\n");
  parent = nullptr;
  EXPECT_EQ(late->gameObject_parent(), nullptr);
}

TEST_F(QVGameObjectTest, AnInsertedChildIsBroughtIntoLine) {
  const auto bring = [](Part& object, GameObjectState state) {
    object.gameObject_stop();
    if (state != kStateDead) object.gameObject_start();
    if (state == kStatePaused) object.gameObject_pause();
  };
  const struct {
    GameObjectState parent, child;
    const char* calls;
  } kCases[] = {
      {kStateDead, kStateDead, ""},         {kStateDead, kStateAlive, "c- "},   {kStateDead, kStatePaused, "c> c- "},
      {kStateAlive, kStateDead, "c+ "},     {kStateAlive, kStateAlive, ""},     {kStateAlive, kStatePaused, "c> "},
      {kStatePaused, kStateDead, "c+ c= "}, {kStatePaused, kStateAlive, "c= "}, {kStatePaused, kStatePaused, ""},
  };
  for (const auto& expected : kCases) {
    auto former = part("f"), parent = part("p"), child = part("c");
    former->gameObject_insert(child);
    bring(*parent, expected.parent);
    bring(*child, expected.child);
    take();
    parent->gameObject_insert(child, {.noAutoSync = true});
    EXPECT_EQ(child->gameObject_parent(), parent.get());
    EXPECT_EQ(take(), "");
    parent->gameObject_insert(child);
    EXPECT_EQ(take(), expected.calls);
    former->gameObject_start();
    EXPECT_EQ(take(), "f+ ");
  }
}

TEST_F(QVGameObjectTest, FollowsItsSignalsWhileItLives) {
  auto map = part("m", {.pause = kPauseMap, .resume = kResumeMap, .stop = kStopMap});
  const auto send = [&](const char* given) {
    QVNotification->notify(std::string(given), 5);
    return take();
  };
  EXPECT_EQ(send(kPauseMap) + send(kStopMap), "");
  map->gameObject_start();
  take();
  EXPECT_EQ(send(kResumeMap), "");
  EXPECT_EQ(send(kPauseMap), "m=(5) ");
  EXPECT_EQ(send(kPauseMap), "");
  EXPECT_EQ(send(kResumeMap), "m>(5) ");
  EXPECT_EQ(send(kPauseMap), "m=(5) ");
  EXPECT_EQ(send(kStopMap), "m>(5) m-(5) ");
  EXPECT_EQ(send(kPauseMap) + send(kResumeMap) + send(kStopMap), "");
  map->gameObject_start();
  take();
  EXPECT_EQ(send(kStopMap), "m-(5) ");
}

// --- a small screen -------------------------------------------------------------------------------------------------

/// A light that swings, glows and blinks.
class Lamp : public Group, public GameObject {
 public:
  Lamp() { light = insert(make<Rect>(0, 0, 10, 10)); }

  Ref<Rect> light;
  int blinks = 0;

 protected:
  void onStart() override {
    startTimer(
        "blink", 100, [this] { ++blinks; }, 0);
    transitionTo(*light, {.rotation = 360, .time = 1000}, "swing");
    startTransition("glow", QVTransitionImproved->to(*light, {.alpha = 0, .time = 1000, .loopCount = kForever}));
  }
};

/// The score above the lamps. The lamps are its children on the screen and in life.
class Board : public Group, public GameObject {
 public:
  Board() : GameObject({.pause = kPauseMap, .resume = kResumeMap, .stop = kStopMap}) {
    for (double place : {-50, 50}) {
      auto lamp = gameObject_insert(insert(make<Lamp>()));
      lamp->x = place;
      lamps.push_back(lamp);
    }
  }

  std::vector<Ref<Lamp>> lamps;
  int score = 0;

 protected:
  void onStart() override {
    QVNotification->register_(kScore, *this, &Board::showScore);
    alpha = 0;
    transitionTo(*this, {.alpha = 1, .time = 1000}, "appear");
  }
  void onStop() override { QVNotification->deregister(kScore, *this, &Board::showScore); }

 private:
  void showScore(int given) { score = given; }
};

TEST_F(QVGameObjectTest, AScreenLivesAsOne) {
  auto board = app().stage.insert(make<Board>());
  const auto& lamp = *board->lamps[1];
  advance(500, 10);
  EXPECT_EQ(lamp.blinks, 0);

  board->gameObject_start();
  QVNotification->notify(kScore, 100);
  advance(500, 10);
  EXPECT_EQ(board->score, 100);
  EXPECT_EQ(lamp.blinks, 5);
  EXPECT_NEAR(lamp.light->rotation, 180, 5);
  EXPECT_NEAR(lamp.light->alpha, 0.5, 0.02);
  EXPECT_NEAR(board->alpha, 0.5, 0.02);

  QVNotification->notify(kPauseMap);
  const double angle = lamp.light->rotation;
  advance(2000, 10);
  EXPECT_EQ(lamp.blinks, 5);
  EXPECT_EQ(lamp.light->rotation, angle);
  EXPECT_NEAR(lamp.light->alpha, 0.5, 0.02);
  EXPECT_NEAR(board->alpha, 0.5, 0.02);

  QVNotification->notify(kResumeMap);
  advance(250, 10);
  EXPECT_EQ(lamp.blinks, 7);
  EXPECT_NEAR(lamp.light->rotation, 270, 5);
  EXPECT_NEAR(lamp.light->alpha, 0.25, 0.02);

  QVNotification->notify(kStopMap);
  QVNotification->notify(kScore, 200);
  advance(2000, 10);
  EXPECT_EQ(board->score, 100);
  EXPECT_EQ(lamp.blinks, 7);
  EXPECT_NEAR(lamp.light->rotation, 270, 5);
  EXPECT_NEAR(lamp.light->alpha, 0.25, 0.02);

  board->gameObject_start();  // anew
  advance(1000, 10);
  EXPECT_EQ(lamp.blinks, 17);
  EXPECT_EQ(board->alpha, 1);

  const Weak<Board> watched = board;
  board = nullptr;
  app().stage.empty();  // a living screen that is taken away ends with all it has started
  EXPECT_FALSE(watched);
  QVNotification->notify(kPauseMap);
  advance(1000, 10);
  EXPECT_EQ(printed, "");
}

TEST_F(QVGameObjectTest, AChildThatIsFallingApartIsLeftAlone) {
  struct Bell : Counted {
    explicit Bell(Part& given) : parent(given) {}
    ~Bell() override { parent.gameObject_pause(), QVNotification->notify(kStopMap); }
    Part& parent;
  };
  struct Child : Part {
    Child(Part& parent) : Part(parent.log, "b", {.stop = kStopMap}), bell(make<Bell>(parent)) {}
    Ref<Bell> bell;
  };
  auto parent = part("a");
  auto child = make<Child>(*parent);
  parent->gameObject_insert(*child);
  parent->gameObject_start();
  child = nullptr;
  EXPECT_EQ(take(), "a+ b+ a= ");
}

TEST_F(QVGameObjectTest, EitherMayEndWhileAChildIsInserted) {
  auto parent = part("a"), child = part("b"), other = part("c");
  parent->gameObject_start();
  parent->gameObject_pause();
  child->started = [&] { child = nullptr; };
  parent->gameObject_insert(*child);
  EXPECT_FALSE(child);
  other->started = [&] { parent = nullptr; };
  parent->gameObject_insert(*other);
  EXPECT_EQ(other->gameObject_parent(), nullptr);
}

TEST_F(QVGameObjectTest, ACircleIsRefused) {
  auto a = part("a"), b = part("b"), c = part("c");
  a->gameObject_insert(b);
  b->gameObject_insert(c);
  EXPECT_THROW(c->gameObject_insert(a), Error);
  EXPECT_THROW(a->gameObject_insert(a), Error);
  a->gameObject_start();
  EXPECT_EQ(take(), "a+ b+ c+ ");
}

}  // namespace
