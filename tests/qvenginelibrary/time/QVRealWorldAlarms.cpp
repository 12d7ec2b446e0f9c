#include "QVRealWorldAlarms.h"

#include <gmock/gmock.h>

#include "RealWorldTime.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using QVRealWorldAlarmsTest = RealWorldTime;

TEST_F(QVRealWorldAlarmsTest, AlarmsRingInOrderAndOnTime) {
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

TEST_F(QVRealWorldAlarmsTest, AlarmsOutliveTheProgram) {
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

TEST_F(QVRealWorldAlarmsTest, AnAlarmIsNotDelayedByOneThatWasCancelled) {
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

TEST_F(QVRealWorldAlarmsTest, NothingRingsInAPauseOrAfterAStop) {
  const auto alarms = make<QVRealWorldAlarms>();
  QVNotification->register_("pause", [&] { alarms->gameObject_pause(); });
  QVNotification->register_("stop", [&] { alarms->gameObject_stop(); });
  alarms->gameObject_start();
  alarms->newAlarm("pause", 1000);
  alarms->newAlarm("egg", 3000);
  advance(5000, 100);
  alarms->newAlarm("tea", 1000);
  advance(5000, 100);
  EXPECT_THAT(take(), IsEmpty());
  alarms->gameObject_resume();
  advance(5000, 100);
  EXPECT_THAT(take(), ElementsAre("egg", "tea"));

  alarms->newAlarm("stop", 1000);
  alarms->newAlarm("egg", 2000);
  advance(5000, 100);
  EXPECT_THAT(take(), IsEmpty());
}

TEST_F(QVRealWorldAlarmsTest, AnErrorHoldsUpNoOtherAlarm) {
  QVNotification->register_("broken", [] { throw Error("no bell"); });
  const auto alarms = make<QVRealWorldAlarms>();
  alarms->gameObject_start();
  for (const char* name : {"broken", "egg"}) alarms->newAlarm(name, 1000);
  alarms->newAlarm("tea", 2000);
  advance(3000, 100);
  EXPECT_THAT(take(), ElementsAre("egg", "tea"));
  EXPECT_THAT(takePrinted(), testing::HasSubstr("no bell"));
}

}  // namespace
