#include "QVChronometer.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "TestApplication.h"

using testing::ElementsAre;

namespace {

struct QVChronometerTest : TestApplication {
  QVChronometerTest() {
    addLibraryModules();
    app().events.addListener(kChronometerEvent, [this](ChronometerEvent& event) {
      events.push_back(event.phase + " " + std::to_string(event.tickCount) + " " +
                       numberText(std::round(event.time * 100) / 100) + " " +
                       numberText(std::round(event.elapsedTime.value_or(-1) * 100) / 100));
    });
  }
  std::vector<std::string> take() { return std::exchange(events, {}); }
  std::vector<std::string> events;
};

TEST_F(QVChronometerTest, CountsUp) {
  auto chronometer = make<QVChronometer>();
  EXPECT_THAT(take(), ElementsAre("timeChanged 0 0 0"));
  chronometer->start();
  advance(2000, 10);
  EXPECT_THAT(take(), ElementsAre("timeChanged 1 1 1", "timeChanged 2 2 2"));

  advance(300, 10);
  chronometer->pause();
  advance(5000, 10);
  EXPECT_THAT(take(), ElementsAre("timeChanged 2 2.3 2.3"));
  chronometer->resume();
  advance(700, 10);
  EXPECT_THAT(take(), ElementsAre("timeChanged 3 3 3"));

  chronometer->stop();
  chronometer->pause();
  advance(5000, 10);
  chronometer->start();  // the time stopped counts, unless it is reset
  advance(1000, 10);
  EXPECT_THAT(take(), ElementsAre("timeChanged 4 9 9"));
  chronometer->stop();
  advance(5000, 10);
  chronometer->reset();
  chronometer->start();
  advance(1000, 10);
  EXPECT_THAT(take(), ElementsAre("timeChanged 0 0 0", "timeChanged 1 1 1"));
}

TEST_F(QVChronometerTest, CountsDownToItsLimitAndGoesOn) {
  auto chronometer = make<QVChronometer>({.tick = -1000, .countdown = true, .initialTime = 1.5});
  chronometer->start();
  advance(3000, 10);
  EXPECT_THAT(take(), ElementsAre("timeChanged 0 1.5 0", "timeChanged 1 0.5 1", "timeUp 2 0 -1", "timeUp 3 0 -1"));
  EXPECT_NEAR(chronometer->elapsedTime, 3, 1e-6);

  make<QVChronometer>({.countdown = true});
  make<QVChronometer>({.maxTime = 10})->setTime(12);
  EXPECT_THAT(take(), ElementsAre("timeUp 0 0 -1", "timeChanged 0 0 0", "timeUp 0 10 -1"));
}

}  // namespace
