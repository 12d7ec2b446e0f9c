#include "QVReactionTimer.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "TestApplication.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct QVReactionTimerTest : TestApplication {
  QVReactionTimerTest() {
    addLibraryModules();
    app().events.addListener("reactionTimer", [this](ReactionTimerEvent& event) {
      events.push_back(event.phase + " " + numberText(app().clock.now()) + " " + numberText(event.reactionTime));
    });
  }
  std::vector<std::string> take() { return std::exchange(events, {}); }
  std::vector<std::string> events;
  Ref<QVReactionTimer> timer = make<QVReactionTimer>({.timegoal = 2000});
};

TEST_F(QVReactionTimerTest, MeasuresFromTheGoal) {
  timer->start();
  timer->start();
  advance(1500, 10);
  timer->stop();
  EXPECT_THAT(take(), ElementsAre("start 0 0", "stop 1500 -500"));
  advance(5000, 10);
  EXPECT_THAT(take(), IsEmpty());

  timer->start();
  advance(2300, 10);
  timer->stop();
  EXPECT_THAT(take(), ElementsAre("start 6500 -500", "goal 8500 -500", "stop 8800 300"));
}

TEST_F(QVReactionTimerTest, StopsByItself) {
  timer->start();
  advance(10000, 10);
  EXPECT_THAT(take(), ElementsAre("start 0 0", "goal 2000 0", "stop 7000 5000"));
}

TEST_F(QVReactionTimerTest, PausesDoNotCount) {
  timer->start();
  advance(500, 10);
  timer->pause();
  advance(1000, 10);
  timer->stop();  // has to be resumed first
  timer->resume();
  advance(1700, 10);
  timer->pause();
  advance(100, 10);
  timer->resume();
  timer->stop();
  EXPECT_THAT(take(), ElementsAre("start 0 0", "goal 3000 0", "stop 3300 200"));
}

TEST_F(QVReactionTimerTest, AResetIsSilent) {
  timer->start();
  advance(2500, 10);
  take();
  timer->reset();
  advance(10000, 10);
  EXPECT_THAT(take(), IsEmpty());
  EXPECT_EQ(timer->startTime, 0);
  EXPECT_EQ(timer->state(), ReactionTimerState::kReactionTimerStateStoped);
}

}  // namespace
