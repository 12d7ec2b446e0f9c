#include "QVTransition.h"

#include "LibraryModules.h"
#include "QVTransitionImproved.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

/// A tween as the library's own engine hands it out, driven by the test.
struct FakeTween : Transition {
  explicit FakeTween(std::string& written) : log(written) {}
  void cancel() override { end("cancel "); }
  void pause() override { log += "pause "; }
  void resume() override { log += "resume "; }
  void endSilently() override { end("silent "); }
  bool hasEnded() const override { return ended; }
  void end(const char* how) {
    if (!std::exchange(ended, true)) log += how;
  }
  std::string& log;
  bool ended = false;
};

struct Screen : Group, TransitionControls {};

struct QVTransitionTest : TestApplication {
  QVTransitionTest() { addLibraryModules(); }

  Ref<Screen> screen = app().stage.insert(make<Screen>());
  Ref<Rect> box = screen->insert(make<Rect>(0, 0, 10, 10));
  std::string log;

  Callback<DisplayObject&> note(const char* text) {
    return [this, text] { log += text; };
  }
};

TEST_F(QVTransitionTest, OneRunsUnderOneName) {
  EXPECT_EQ(screen->transitionTo(*box, {.x = 100, .time = 1000, .onCancel = note("first ")}, "move"), Key("move"));
  screen->transitionTo(*box, {.y = 100, .time = 1000, .onStart = note("start "), .onCancel = note("second ")}, "move");
  advance(500, 10);
  EXPECT_EQ(log, "first start ");
  EXPECT_EQ(box->x, 0);
  EXPECT_NEAR(box->y, 50, 1);
  screen->cancelTransition("move");
  screen->cancelTransition("move");
  screen->cancelTransition("never used");
  advance(1000);
  EXPECT_EQ(log, "first start second ");
  EXPECT_NEAR(box->y, 50, 1);
}

TEST_F(QVTransitionTest, ANumberServesAsWellAsAName) {
  const Key moving = screen->transitionTo(*box, {.x = 100, .time = 1000});
  const Key coming = screen->transitionFrom(*box, {.y = 100, .time = 1000});
  EXPECT_NE(moving, coming);
  screen->pauseTransition(moving);
  advance(1000, 10);
  EXPECT_EQ(box->x, 0);
  EXPECT_EQ(box->y, 0);
  screen->resumeTransition(moving);
  advance(1000, 10);
  EXPECT_EQ(box->x, 100);
}

TEST_F(QVTransitionTest, TweensAndTransitionsAnswerTheSameOperations) {
  screen->transitionTo(*box, {.x = 100, .time = 1000, .onCancel = note("transition ")});
  const auto tween = make<FakeTween>(log), other = make<FakeTween>(log);
  screen->startTransition("slot", tween);
  screen->pauseAllTransitions();
  advance(1000);
  EXPECT_EQ(box->x, 0);
  screen->resumeAllTransitions();
  advance(500, 10);
  EXPECT_NEAR(box->x, 50, 1);
  EXPECT_EQ(std::exchange(log, {}), "pause resume ");

  screen->startTransition("slot", other);
  EXPECT_TRUE(tween->ended);
  screen->cancelAllTransitions();
  EXPECT_TRUE(other->ended);
  EXPECT_EQ(log, "cancel transition cancel ");
}

TEST_F(QVTransitionTest, TheyEndWithTheirObjectWithoutAWord) {
  const auto tween = make<FakeTween>(log);
  const auto free = app().stage.insert(make<Rect>(0, 0, 10, 10));
  auto owner = make<Screen>();
  owner->transitionTo(*free, {.x = 100, .onCancel = note("cancel ")});
  owner->startTransition(tween);
  owner = nullptr;
  advance(1000);
  EXPECT_EQ(log, "silent ");
  EXPECT_EQ(free->x, 0);
}

TEST_F(QVTransitionTest, AnObjectMayEndItselfWhenATransitionCompletes) {
  const auto free = app().stage.insert(make<Rect>(0, 0, 10, 10));
  Ref<Screen> owner;
  Weak<Screen> watched;
  const auto endOwner = [&] {
    owner = nullptr;
    log += watched ? "there " : "gone ";
  };
  watched = owner = make<Screen>();
  owner->transitionTo(*free, {.time = 100, .onComplete = endOwner});
  advance(200);
  EXPECT_FALSE(watched);

  watched = owner = make<Screen>();
  owner->startTransition(QVTransitionImproved->to(*free, {.time = 100, .onComplete = endOwner}));
  advance(200);
  EXPECT_FALSE(watched);
  EXPECT_EQ(log, "there there ");
}

TEST_F(QVTransitionTest, AnObjectMayEndItselfWhenATransitionIsCancelled) {
  const auto free = app().stage.insert(make<Rect>(0, 0, 10, 10));
  const std::function<void(Screen&)> kWays[] = {
      [](Screen& owner) { owner.cancelTransition("fade"); },
      [](Screen& owner) { owner.cancelAllTransitions(); },
      [&](Screen& owner) { owner.transitionTo(*free, {.alpha = 1}, "fade"); },
      [&](Screen& owner) { owner.startTransition("fade", QVTransitionImproved->to(*free, {.alpha = 1})); },
  };
  for (const auto& cancelFade : kWays) {
    for (const bool isTween : {false, true}) {
      auto owner = make<Screen>();
      const Weak<Screen> watched = owner;
      const auto close = [&] { owner = nullptr; };
      if (isTween) {
        owner->startTransition("fade", QVTransitionImproved->to(*free, {.alpha = 0, .onCancel = close}));
      } else {
        owner->transitionTo(*free, {.alpha = 0, .onCancel = close}, "fade");
      }
      owner->transitionTo(*free, {.x = 5, .onCancel = [&] { log += watched ? "there " : "gone "; }}, "move");
      cancelFade(*owner);
      EXPECT_FALSE(watched);
    }
  }
  EXPECT_EQ(log, "there there ");
}

}  // namespace
