#include "QVTransitionImproved.h"

#include <cmath>
#include <limits>

#include "LibraryModules.h"
#include "Physics.h"
#include "QVTransition.h"
#include "Shapes.h"
#include "TestApplication.h"

class Tweens : public TestApplication {
 protected:
  Tweens() {
    addLibraryModules();
    app().stage.insert(box);
  }

  /// Notes the callbacks of a tween in the order in which they come.
  TweenParams noting(TweenParams params) {
    params.onStart = [this] { log += "start "; };
    params.onLoop = [this] { log += "loop "; };
    params.onStop = [this] { log += "stop "; };
    params.onComplete = [this] { log += "complete "; };
    params.onCancel = [this] { log += "cancel "; };
    return params;
  }
  std::string takeLog() { return std::exchange(log, {}); }

  Ref<Rect> box = make<Rect>(0, 0, 10, 10);
  std::string log;
};

TEST_F(Tweens, MoveWhatIsGivenAndEndExactlyThere) {
  box->y = 7;
  box->rotation = 90;
  const Ref<Tween> tween =
      QVTransitionImproved->to(*box, noting({.x = 100, .width = 30, .alpha = 0, .rotation = 0, .time = 500}));
  advance(250, 50);
  EXPECT_DOUBLE_EQ(box->x, 50);
  EXPECT_DOUBLE_EQ(box->width(), 20);
  EXPECT_DOUBLE_EQ(box->alpha, 0.5);
  EXPECT_DOUBLE_EQ(box->rotation, 45);
  EXPECT_EQ(takeLog(), "start ");
  advance(300, 60);
  EXPECT_EQ(box->x, 100);
  EXPECT_EQ(box->y, 7);
  EXPECT_EQ(box->rotation, 0);
  EXPECT_EQ(takeLog(), "stop complete ");
  EXPECT_TRUE(tween->hasEnded());
  tween->cancel();
  EXPECT_EQ(takeLog(), "");
}

TEST_F(Tweens, FromSetsTheValuesAtOnceAndLeadsBack) {
  QVTransitionImproved->from(*box, {.y = -50, .time = 100, .delay = 100, .delta = true});
  QVTransitionImproved->from(*box, {.alpha = 0, .time = 100});
  EXPECT_EQ(box->y, -50);
  EXPECT_EQ(box->alpha, 0);
  advance(100, 50);
  EXPECT_EQ(box->y, -50);
  EXPECT_EQ(box->alpha, 1);
  advance(50, 50);
  EXPECT_EQ(box->y, -25);
  advance(50, 50);
  EXPECT_EQ(box->y, 0);
}

TEST_F(Tweens, BounceLoopsGoBackByTheMirroredCurve) {
  std::vector<double> told;
  const auto tell = [&](DisplayObject&, double fraction) { told.push_back(fraction); };
  QVTransitionImproved->to(*box, noting({.x = 100,
                                         .time = 100,
                                         .transition = Easing::kInQuad,
                                         .loopCount = 2,
                                         .loopDirection = LoopDirection::kBounce,
                                         .onFrac = {{0.25, tell}}}));
  const auto ownCurve = [](double elapsed, double duration, double start, double change) {
    return Easing::kInQuad(elapsed, duration, start, change);
  };
  QVTransitionImproved->to(
      *box, {.y = 100, .time = 100, .transition = ownCurve, .loopCount = 2, .loopDirection = LoopDirection::kBounce});
  std::vector<double> places;
  for (int i = 0; i < 6; ++i) {
    advance(50, 50);
    places.push_back(box->x);
    EXPECT_EQ(box->y, box->x);
  }
  // The frame that ends a run writes nothing.
  EXPECT_EQ(places, (std::vector<double>{25, 25, 25, 25, 25, 100}));
  EXPECT_EQ(told, (std::vector<double>{0.25, 0.75, 0.25}));
  EXPECT_EQ(takeLog(), "start loop loop stop complete ");
}

TEST_F(Tweens, AnyCountBelowZeroIsForEver) {
  const Ref<Tween> tween =
      QVTransitionImproved->to(*box, {.x = 100, .time = 50, .loopCount = std::numeric_limits<int>::min()});
  advance(1000, 50);
  EXPECT_FALSE(tween->hasEnded());
}

TEST_F(Tweens, PausedTimeDoesNotCount) {
  const Ref<Tween> tween = QVTransitionImproved->to(*box, {.x = 100, .time = 100});
  const Ref<Tween> slow = QVTransitionImproved->to(*box, {.y = 100, .time = 100});
  slow->timeScale = 0.5;
  advance(50, 50);
  tween->pause();
  advance(10000, 50);
  EXPECT_EQ(box->x, 50);
  EXPECT_EQ(box->y, 100);
  QVTransitionImproved->resumeAll();
  advance(25, 25);
  EXPECT_EQ(box->x, 75);
}

TEST_F(Tweens, EndedIsFinalWhoeverEndsIt) {
  Ref<Tween> tween;
  TweenParams params = noting({.x = 100, .time = 100});
  params.onStart = [&] { tween->cancel(); };
  tween = QVTransitionImproved->to(*box, params);
  advance(500);
  EXPECT_EQ(box->x, 0);
  EXPECT_EQ(takeLog(), "stop cancel ");

  params = noting({.x = 100, .time = 100, .onFrac = {{.fraction = 0.9, .listener = [&] { tween->cancel(); }}}});
  tween = QVTransitionImproved->to(*box, params);
  advance(500, 200);
  EXPECT_EQ(takeLog(), "start stop cancel ");
}

TEST_F(Tweens, OfDestroyedObjectsAreCancelledWithTheObjectStillAtHand) {
  bool wasGone = false;
  TweenParams params = noting({.x = 100, .loopCount = kForever});
  params.onCancel = [&](DisplayObject& target) { wasGone = target.isDestroyed(); };
  QVTransitionImproved->to(*box, params);
  advance(50);
  std::exchange(box, nullptr)->destroy();
  advance(50);
  EXPECT_EQ(takeLog(), "start stop ");
  EXPECT_TRUE(wasGone);
  EXPECT_EQ(takePrinted(), "Transition Warning: Object Missing. Cancelling transition.\n");
}

TEST_F(Tweens, EndWhenNobodyShowsOrHoldsTheirObject) {
  constexpr char kWarning[] = "Transition Warning: Object Missing. Cancelling transition.\n";
  const Weak<DisplayObject> observed(box);
  QVTransitionImproved->to(*box, noting({.x = 100, .time = 50, .loopCount = kForever}));
  const Ref<Tween> paused = QVTransitionImproved->to(*box, noting({.y = 100, .loopCount = kForever}));
  const Ref<Tween> cancelled = QVTransitionImproved->to(*box, noting({.alpha = 0, .loopCount = kForever}));
  paused->pause();
  cancelled->pause();
  advance(20);
  Ref<DisplayObject> held = std::exchange(box, nullptr)->detach();
  advance(50, 50);
  EXPECT_EQ(takeLog(), "start loop ");
  held = nullptr;
  advance(200, 50);
  EXPECT_EQ(takeLog(), "loop stop cancel ");
  EXPECT_EQ(takePrinted(), kWarning);

  EXPECT_TRUE(observed);  // the paused ones still have it to hand on
  cancelled->cancel();
  EXPECT_EQ(takeLog(), "stop cancel ");
  paused->resume();
  advance(50, 50);
  EXPECT_EQ(takeLog(), "stop cancel ");
  EXPECT_EQ(takePrinted(), kWarning);
  advance(50, 50);
  EXPECT_FALSE(observed);
}

TEST_F(Tweens, NeverKeepWhatTheyBelongTo) {
  struct Popup : Group, TransitionControls {};
  for (const bool isPaused : {false, true}) {
    auto popup = app().stage.insert(make<Popup>());
    auto layer = app().stage.insert(make<Group>());
    layer->insert(popup);
    const Weak<DisplayObject> observed(popup), observedLayer(layer);
    popup->startTransition(QVTransitionImproved->to(*popup, noting({.x = 100, .time = 50, .loopCount = kForever})));
    popup->startTransition(QVTransitionImproved->to(*layer, noting({.x = 100, .time = 50, .loopCount = kForever})));
    if (isPaused) popup->pauseAllTransitions();
    popup = nullptr;
    std::exchange(layer, nullptr)->detach();
    advance(200, 25);
    EXPECT_FALSE(observed);
    EXPECT_FALSE(observedLayer);
  }
  EXPECT_EQ(takePrinted(), "");
}

TEST_F(Tweens, CancelAllReachesTheNewestFirstAndSparesWhatItsCallbacksStart) {
  Ref<Tween> next;
  QVTransitionImproved->to(*box, {.x = 100, .time = 50, .onStop = [&] { log += "first "; }});
  QVTransitionImproved->to(*box, {.onStop = [&] {
    log += "second ";
    next = QVTransitionImproved->to(*box, {.y = 10, .time = 50});
  }});
  QVTransitionImproved->cancelAll();
  EXPECT_EQ(log, "second first ");
  advance(50, 50);
  EXPECT_EQ(box->x, 0);
  EXPECT_EQ(box->y, 10);
}

TEST_F(Tweens, AFailingCallbackStopsNeitherItsTweenNorTheOthers) {
  app().events.addListener("unhandledError", [&](UnhandledErrorEvent& event) {
    log += event.errorMessage;
    return true;
  });
  const auto fail = [] { throw Error("oops "); };
  const auto complete = [this] { log += "complete "; };
  QVTransitionImproved->to(
      *box, {.x = 100, .time = 100, .onFrac = {{1, fail}}, .onStart = fail, .onStop = fail, .onComplete = complete});
  QVTransitionImproved->to(*box, {.y = 100, .time = 100});
  advance(100, 50);
  EXPECT_EQ(takeLog(), "oops oops oops complete ");
  EXPECT_EQ(box->x, 100);
  EXPECT_EQ(box->y, 100);

  QVTransitionImproved->to(*box, {.y = 0, .time = 100});
  QVTransitionImproved->to(*box, {.x = 0, .time = 100, .onStop = fail, .onCancel = fail});
  QVTransitionImproved->cancelAll();
  EXPECT_EQ(takeLog(), "oops oops ");
  advance(100, 50);
  EXPECT_EQ(box->y, 100);
}

TEST_F(Tweens, ReachMasksSpeedsJointsAndPaths) {
  const Ref<Group> group = app().stage.insert(make<Group>());
  QVTransitionImproved->to(*group, {.maskX = 20, .maskScaleY = 3, .vx = 5, .time = 100});
  advance(50, 50);
  EXPECT_EQ(group->mask.x, 10);
  EXPECT_EQ(group->mask.yScale, 2);

  const Ref<PhysicsBody> body = app().physics.addBody(*box);
  body->setLinearVelocity({0, 60});
  QVTransitionImproved->to(*box, {.vx = 100, .time = 100});
  const Ref<TouchJoint> joint = app().physics.addTouchJoint(*body, {0, 0});
  QVTransitionImproved->to(*joint, {.targetX = 40, .time = 100});
  advance(50, 50);
  EXPECT_NEAR(body->linearVelocity().x, 50, 1e-3);
  EXPECT_NEAR(body->linearVelocity().y, 60, 1e-3);
  EXPECT_NEAR(joint->target().x, 20, 1e-3);
  EXPECT_NEAR(joint->target().y, 0, 1e-3);

  const auto circle = [](double t) { return Point{std::cos(t), t}; };
  QVTransitionImproved->to(*group, {.parametrizedCurve = ParametrizedCurve{1000, circle}, .time = 100});
  advance(100, 50);
  EXPECT_EQ(group->y, 1100);
}
