// How display objects move, fade and turn.
#include "Transitions.h"

#include "Allocations.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

class Moves : public TestApplication {
 protected:
  Ref<Transition> to(TransitionParams params) { return application->transitions.to(*box, noted(std::move(params))); }
  Ref<Transition> from(TransitionParams params) {
    return application->transitions.from(*box, noted(std::move(params)));
  }
  TransitionParams noted(TransitionParams params) {
    params.onStart = [this] { diary += "start "; };
    params.onComplete = [this] { diary += "complete "; };
    params.onCancel = [this] { diary += "cancel "; };
    return params;
  }
  std::string takeDiary() { return std::exchange(diary, {}); }

  Ref<Rect> box = application->stage.insert(make<Rect>(10, 20, 30, 40));
  std::string diary;
};

}  // namespace

TEST_F(Moves, LeadToExactValuesInTime) {
  to({.x = 110, .width = 60, .alpha = 0.3, .time = 100});
  application->step(25);
  EXPECT_DOUBLE_EQ(box->x, 35);
  EXPECT_DOUBLE_EQ(box->width(), 37.5);
  EXPECT_EQ(box->y, 20);
  EXPECT_EQ(takeDiary(), "start ");
  application->step(74);
  EXPECT_EQ(takeDiary(), "");
  application->step(1);
  EXPECT_EQ(box->x, 110);
  EXPECT_EQ(box->alpha, 0.3);
  EXPECT_EQ(takeDiary(), "complete ");
}

TEST_F(Moves, FollowTheirCurveAndTakeOffsets) {
  to({.y = 100, .rotation = 90, .time = 100, .delta = true, .transition = Easing::kInQuad});
  application->step(50);
  EXPECT_DOUBLE_EQ(box->y, 45);
  EXPECT_DOUBLE_EQ(box->rotation, 22.5);
  application->step(50);
  EXPECT_EQ(box->y, 120);
}

TEST_F(Moves, StartFromWhereTheObjectStandsWhenTheDelayEnds) {
  to({.x = 100, .time = 100, .delay = 50});
  box->x = 50;
  application->step(40);
  EXPECT_EQ(box->x, 50);
  EXPECT_EQ(takeDiary(), "");
  application->step(60);
  EXPECT_DOUBLE_EQ(box->x, 75);
}

TEST_F(Moves, LeadBackFromGivenValues) {
  from({.x = 110, .alpha = 0, .time = 100});
  EXPECT_EQ(box->x, 110);
  EXPECT_EQ(box->alpha, 0);
  application->step(50);
  EXPECT_DOUBLE_EQ(box->x, 60);
  application->step(50);
  EXPECT_EQ(box->x, 10);
  EXPECT_EQ(box->alpha, 1);
}

TEST_F(Moves, WithoutTimeAreDoneInTheCallAndOnlyOnce) {
  to({.x = 70, .time = 0});
  EXPECT_EQ(box->x, 70);
  EXPECT_EQ(takeDiary(), "");
  box->x = 80;
  application->step(16);
  EXPECT_EQ(box->x, 80);
  EXPECT_EQ(takeDiary(), "start complete ");
}

TEST_F(Moves, StopWhereTheyAreWhenCancelled) {
  const auto move = to({.x = 110, .time = 100});
  application->step(50);
  diary.clear();
  move->cancel();
  EXPECT_EQ(diary, "cancel ");
  EXPECT_TRUE(move->hasEnded());
  move->cancel();
  move->pause();
  move->resume();
  application->step(100);
  EXPECT_EQ(box->x, 60);
  EXPECT_EQ(takeDiary(), "cancel ");

  const auto done = to({.x = 0, .time = 10});
  application->step(10);
  diary.clear();
  done->cancel();
  EXPECT_EQ(diary, "");
}

TEST_F(Moves, WaitWhilePaused) {
  const auto move = to({.x = 110, .time = 100});
  application->step(50);
  move->pause();
  application->step(500);
  EXPECT_DOUBLE_EQ(box->x, 60);
  move->resume();
  application->step(25);
  EXPECT_DOUBLE_EQ(box->x, 85);
}

TEST_F(Moves, EndSilentlyWhenTheirObjectLeaves) {
  const auto group = application->stage.insert(make<Group>());
  const auto first = to({.x = 110, .time = 100});
  application->step(10);
  diary.clear();
  group->insert(box);  // another group changes nothing
  application->step(40);
  EXPECT_DOUBLE_EQ(box->x, 60);
  group->detach();
  first->cancel();
  application->step(100);
  EXPECT_EQ(box->x, 60);
  EXPECT_TRUE(first->hasEnded());

  const auto second = to({.x = 110, .time = 100});  // one that was never shown moves all the same
  application->step(50);
  EXPECT_DOUBLE_EQ(box->x, 85);
  diary.clear();
  box->destroy();
  application->step(100);
  EXPECT_TRUE(second->hasEnded());
  EXPECT_EQ(diary, "");
}

TEST_F(Moves, LeaveADestroyedObjectAlone) {
  application->transitions.to(*box, {.x = 50,
                                     .time = 10,
                                     .onStart = [](DisplayObject& it) { it.destroy(); },
                                     .onComplete = [this] { diary += "complete "; }});
  application->step(20);
  to({.x = 5, .time = 0});
  from({.x = 5, .time = 10});
  application->step(20);
  EXPECT_TRUE(std::isnan(box->x));
  EXPECT_EQ(diary, "");
}

TEST_F(Moves, GoOnToTheNextFromTheirEnd) {
  application->transitions.to(
      *box, {.x = 50, .time = 10, .onComplete = [this](DisplayObject& target) {
               application->transitions.to(
                   target, {.x = 100, .time = 10, .onComplete = [](DisplayObject& it) { it.destroy(); }});
             }});
  application->step(20);
  EXPECT_EQ(box->x, 50);
  application->step(5);
  EXPECT_EQ(box->x, 75);
  application->step(10);
  EXPECT_TRUE(box->isDestroyed());
}

TEST_F(Moves, AllocateNothingOnTheirWay) {
  to({.x = 50, .rotation = 30, .time = 1000});
  advance(50);
  const std::size_t before = allocationCount();
  advance(200);
  EXPECT_EQ(allocationCount(), before);
}

TEST_F(Moves, ADissolveIsOneTransition) {
  const Ref<Rect> next = application->stage.insert(make<Rect>(10, 20, 30, 40));
  next->alpha = 0;
  const Ref<Transition> dissolve = application->transitions.dissolve(*box, *next, 100, 50);
  application->step(50);
  EXPECT_EQ(box->alpha, 1);
  application->step(25);
  dissolve->pause();
  application->step(100);
  EXPECT_DOUBLE_EQ(box->alpha, 0.75);
  EXPECT_DOUBLE_EQ(next->alpha, 0.25);
  dissolve->resume();
  box->destroy();  // the other one goes on
  application->step(74);
  EXPECT_FALSE(dissolve->hasEnded());
  application->step(1);
  EXPECT_TRUE(dissolve->hasEnded());
  EXPECT_EQ(next->alpha, 1);
}
