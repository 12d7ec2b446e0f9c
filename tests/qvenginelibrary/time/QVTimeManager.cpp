#include "QVTimeManager.h"

#include <gmock/gmock.h>

#include "RealWorldTime.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using QVTimeManagerTest = RealWorldTime;

TEST_F(QVTimeManagerTest, TellsHowLongTheProgramWasAway) {
  std::vector<double> passed;
  int journeys = 0;
  const QVTimeManager::Params params{.onTimePassed = [&](double seconds) { passed.push_back(seconds); },
                                     .onTimeTravel = [&] { ++journeys; }};
  {
    const auto manager = make<QVTimeManager>(params);
    manager->gameObject_start();
    advance(100);
    EXPECT_THAT(passed, IsEmpty());  // it is the first start of all
    app().suspend();
    app().clock.moveWall(kHour);
    app().resume();
    EXPECT_THAT(std::exchange(passed, {}), ElementsAre(kHour));

    app().suspend();
    app().clock.moveWall(-kHour);
    app().resume();
    EXPECT_EQ(journeys, 1);
    app().suspend();
    app().clock.moveWall(60);
    app().resume();
    EXPECT_THAT(std::exchange(passed, {}), ElementsAre(60));
    manager->gameObject_stop();
  }
  closeFor(2 * kHour);
  const auto manager = make<QVTimeManager>(params);
  manager->gameObject_start();
  EXPECT_THAT(passed, IsEmpty());
  advance(100);
  EXPECT_THAT(passed, ElementsAre(2 * kHour));
}

TEST_F(QVTimeManagerTest, AJourneyInTimeIsToldOnce) {
  int journeys = 0;
  Record kept;
  const auto manager = make<QVTimeManager>(QVTimeManager::Params{
      .persistance = {.load = [&] { return kept; }, .save = [&](const Record& data) { kept = data; }},
      .onTimeTravel = [&] { ++journeys; },
      .fixTimeAfterTimeTravel = [](double futureTime) { return futureTime; }});
  manager->saveCurrentTime();
  app().clock.moveWall(-kHour);
  manager->calculateOfflineTime();
  app().clock.moveWall(60);
  manager->calculateOfflineTime();
  EXPECT_EQ(journeys, 1);
  app().clock.moveWall(-120);
  manager->calculateOfflineTime();
  EXPECT_EQ(journeys, 2);
}

}  // namespace
