#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "QVRealWorldAlarms.h"
#include "QVRealWorldClocks.h"
#include "QVTimeManager.h"
#include "TestApplication.h"

using testing::DoubleNear;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr double kHour = 3600, kMilliseconds = 1000;

struct RealWorldTimeTest : TestApplication {
  RealWorldTimeTest() { startLibrary(); }
  void startLibrary() {
    addLibraryModules();
    for (const char* signal : {"egg", "tea"}) {
      QVNotification->register_(Signal(std::string(signal)), [this, signal] { heard.push_back(signal); });
    }
  }
  double now() { return app().clock.wall(); }
  /// The program is closed for some seconds.
  void closeFor(double seconds) {
    const double until = now() + seconds;
    restart();
    app().clock.setWall(until);
    startLibrary();
  }
  std::vector<std::string> take() { return std::exchange(heard, {}); }
  std::vector<std::string> heard;
};

// --- alarms ---

TEST_F(RealWorldTimeTest, AlarmsRingInOrderAndOnTime) {
  const auto alarms = make<QVRealWorldAlarms>();
  alarms->gameObject_start();
  alarms->newAlarm("tea", 3000);
  alarms->newAlarm("egg", 1000);
  alarms->newAbsoluteAlarm("egg", now() - 60);  // too late for that
  alarms->newAlarm(std::vector<std::string>{"tea"}, 1000);
  advance(900, 100);
  EXPECT_THAT(take(), IsEmpty());
  advance(200, 100);
  EXPECT_THAT(take(), ElementsAre("egg", "tea"));
  advance(1700, 100);
  EXPECT_THAT(take(), IsEmpty());
  advance(300, 100);
  EXPECT_THAT(take(), ElementsAre("tea"));

  alarms->notifyPastAlarmsOf("egg");
  EXPECT_THAT(take(), ElementsAre("egg", "egg"));
  alarms->cleanAlarmsOf("egg");
  alarms->cancelAllAlarmsOf("tea");
  alarms->notifyPastAlarmsOf("egg");
  alarms->notifyPastAlarmsOf("tea");
  EXPECT_THAT(take(), IsEmpty());
  alarms->notifyPastAlarmsOf(std::vector<std::string>{"tea"});
  EXPECT_THAT(take(), ElementsAre("tea"));
}

TEST_F(RealWorldTimeTest, AlarmsOutliveTheProgram) {
  {
    const auto alarms = make<QVRealWorldAlarms>();
    alarms->gameObject_start();
    alarms->newAlarm("egg", 1 * kHour * kMilliseconds);
    alarms->newAlarm("tea", 3 * kHour * kMilliseconds);
    alarms->gameObject_stop();
  }
  closeFor(3 * kHour - 10);
  const auto alarms = make<QVRealWorldAlarms>();
  alarms->gameObject_start();
  advance(9000, 100);
  EXPECT_THAT(take(), IsEmpty());  // the egg was missed
  advance(2000, 100);
  EXPECT_THAT(take(), ElementsAre("tea"));
}

TEST_F(RealWorldTimeTest, AnAlarmIsNotDelayedByOneThatWasCancelled) {
  const auto alarms = make<QVRealWorldAlarms>();
  alarms->gameObject_start();
  alarms->newAlarm("tea", 1000);
  alarms->cancelAllAlarms();
  advance(10000, 100);
  alarms->newAlarm("egg", 1000);
  advance(1100, 100);
  EXPECT_THAT(take(), ElementsAre("egg"));

  // One that is overdue after a pause does not hold up the next.
  alarms->newAlarm("tea", 1000);
  alarms->gameObject_pause();
  advance(5000, 100);
  alarms->gameObject_resume();
  alarms->newAlarm("egg", 2000);
  advance(2100, 100);
  EXPECT_THAT(take(), ElementsAre("tea", "egg"));
}

TEST_F(RealWorldTimeTest, AnErrorHoldsUpNoOtherAlarm) {
  QVNotification->register_("broken", [] { throw Error("no bell"); });
  const auto alarms = make<QVRealWorldAlarms>();
  alarms->gameObject_start();
  for (const char* name : {"broken", "egg"}) alarms->newAlarm(name, 1000);
  alarms->newAlarm("tea", 2000);
  advance(3000, 100);
  EXPECT_THAT(take(), ElementsAre("egg", "tea"));
  EXPECT_THAT(takePrinted(), testing::HasSubstr("no bell"));
}

// --- clocks ---

TEST_F(RealWorldTimeTest, ClocksGoOnWhileTheProgramIsClosed) {
  const auto fractionOf = [](const QVRealWorldClocks& clocks, const char* name) {
    return QVRealWorldClocks::getValuesOf(*clocks.getClock(name)).elapsedFraction;
  };
  {
    const auto clocks = make<QVRealWorldClocks>();
    clocks->gameObject_start();
    clocks->setClock("tea", 4 * kHour * kMilliseconds);
    clocks->setClock("egg", 4 * kHour * kMilliseconds);
    clocks->pauseClock("egg");
    clocks->gameObject_stop();
  }
  closeFor(kHour);
  const auto clocks = make<QVRealWorldClocks>();
  take();
  clocks->gameObject_start();
  EXPECT_THAT(take(), ElementsAre("egg", "tea"));
  advance(2100, 100);
  EXPECT_THAT(take(), ElementsAre("egg", "tea", "egg", "tea"));
  EXPECT_THAT(fractionOf(*clocks, "tea"), DoubleNear(0.25, 0.001));
  EXPECT_EQ(fractionOf(*clocks, "egg"), 0);

  clocks->pauseClock("egg", now() + kHour);  // it is paused already
  clocks->resumeClock("egg");
  EXPECT_THAT(fractionOf(*clocks, "egg"), DoubleNear(0, 0.001));
  clocks->scaleClock("tea", 0.5);
  EXPECT_THAT(fractionOf(*clocks, "tea"), DoubleNear(0.25, 0.001));
  EXPECT_THAT(clocks->getClock("tea")->endTime - now(), DoubleNear(1.5 * kHour, 5));
  clocks->translateClock("tea", -kHour);
  EXPECT_THAT(clocks->getClock("tea")->endTime - now(), DoubleNear(0.5 * kHour, 5));
  clocks->clearClock("tea");
  EXPECT_FALSE(clocks->getClock("tea"));
  clocks->resumeClock("tea");  // nothing to resume
}

TEST_F(RealWorldTimeTest, AClockWithoutLength) {
  const auto fractionAt = [&](double start) {
    return QVRealWorldClocks::clampElapsedFraction(
        QVRealWorldClocks::getValuesOf({.startTime = start, .endTime = start}).elapsedFraction);
  };
  EXPECT_EQ(fractionAt(now()), 1);
  EXPECT_EQ(fractionAt(now() + 1), 0);
  EXPECT_EQ(fractionAt(now() - 1), 1);
}

// --- time away ---

TEST_F(RealWorldTimeTest, TellsHowLongTheProgramWasAway) {
  std::vector<double> passed;
  int journeys = 0;
  const TimeManagerParams params{.onTimePassed = [&](double seconds) { passed.push_back(seconds); },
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

TEST_F(RealWorldTimeTest, AJourneyInTimeIsToldOnce) {
  int journeys = 0;
  Record kept;
  const auto manager = make<QVTimeManager>(
      TimeManagerParams{.persistance = {.load = [&] { return kept; }, .save = [&](const Record& data) { kept = data; }},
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
