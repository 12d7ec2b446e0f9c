#include "QVLocalNotifications.h"

#include <gmock/gmock.h>

#include <cstdlib>

#include "LibraryModules.h"
#include "LocalNotifier.h"
#include "PlugIns.h"
#include "TestApplication.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr double kHour = 3600, kDay = 24 * kHour;

const NotificationDescription kByDay = {.alert = "Good morning", .timeWindow = {{.from = 9, .to = 21}}};

struct QVLocalNotificationsTest : TestApplication {
  void start(const QVLocalNotificationsConfig& configuration = {}) {
    addLibraryModules();
    app().modules.add("QVConfig.QVLocalNotificationsConfig", [=] { return Value(configuration); });
  }
  void restartAs(const char* machine) {
    ApplicationSettings settings = testSettings();
    settings.facts = SystemFacts::ofMachine(machine);
    restart(settings);
  }

  /// In whole hours from the start of the test's clock.
  std::vector<double> pendingHours() const {
    std::vector<double> hours;
    for (const auto& pending : app().notifier.pending()) hours.push_back((pending.time - Clock::kFakeStart) / kHour);
    return hours;
  }
};

TEST_F(QVLocalNotificationsTest, AllRepeatsAreScheduledOrNone) {
  start();
  QVLocalNotifications->register_({.alert = "Come back"}, kDay, 2, 2 * kDay);
  EXPECT_THAT(pendingHours(), ElementsAre(24, 72, 120));
  QVLocalNotifications->unregisterAll();
  EXPECT_THAT(pendingHours(), IsEmpty());

  NotificationDescription strict = kByDay;
  strict.timeWindow->dontReschedule = true;
  const auto dropped = QVLocalNotifications->register_(strict, kHour, 1, 12 * kHour);  // at 13:26 and 01:26
  EXPECT_FALSE(dropped.scheduled);
  EXPECT_THAT(pendingHours(), IsEmpty());
  ASSERT_EQ(dropped.occurrences.size(), 2u);
  EXPECT_TRUE(dropped.occurrences[0].scheduled);
  EXPECT_FALSE(dropped.occurrences[1].scheduled);
  EXPECT_TRUE(dropped.occurrences[1].rescheduled);
}

TEST_F(QVLocalNotificationsTest, NobodyIsWokenUp) {
  start();
  struct Case {
    CalendarTime wanted, moved;
  };
  const Case cases[] = {
      {{.year = 2020, .month = 9, .day = 30, .hour = 22, .minute = 30},
       {.year = 2020, .month = 10, .day = 1, .hour = 9}},
      {{.year = 2020, .month = 10, .day = 24, .hour = 21}, {.year = 2020, .month = 10, .day = 25, .hour = 9}},
      {{.year = 2020, .month = 9, .day = 30, .hour = 7, .minute = 10},
       {.year = 2020, .month = 9, .day = 30, .hour = 9}},
      {{.year = 2020, .month = 9, .day = 30, .hour = 20, .minute = 59},
       {.year = 2020, .month = 9, .day = 30, .hour = 20, .minute = 59}},
  };
  for (const char* zone : {"UTC", "CET-1CEST,M3.5.0,M10.5.0/3"}) {  // there the clocks change on 25 October
    setenv("TZ", zone, true);
    tzset();
    for (const Case& given : cases) {
      const double now = app().clock.wallSeconds();
      const auto moved = QVLocalNotifications->register_(kByDay, secondsOfLocal(given.wanted) - now);
      EXPECT_TRUE(moved.scheduled);
      EXPECT_EQ(dateText("%F %T", localTime(now + moved.occurrences[0].secondsFromNow)), dateText("%F %T", given.moved))
          << zone;
    }
  }
  setenv("TZ", "UTC", true);
  tzset();
}

TEST_F(QVLocalNotificationsTest, ThePlayerCanSwitchThemOff) {
  start({.descriptions = {{"Gifts", {.alert = "Lives!"}}, {"Own", {.custom = {{"pretty", "Mine"}}}}}});
  const NotificationDescription& gifts = QVLocalNotifications->configured("Gifts");
  EXPECT_TRUE(QVLocalNotifications->registerIfEnabled(gifts, kHour).scheduled);
  EXPECT_EQ(app().notifier.pending()[0].content.custom["pretty"], Value("Gifts"));
  EXPECT_EQ(QVLocalNotifications->configured("Own").custom["pretty"], Value("Mine"));

  app().notifier.badge = 3;
  QVLocalNotifications->setEnableLocalNotifications(false);
  EXPECT_THAT(pendingHours(), IsEmpty());
  EXPECT_TRUE(QVLocalNotifications->registerIfEnabled(gifts, kHour).disabled);
  EXPECT_THAT(pendingHours(), IsEmpty());
  QVLocalNotifications->clearBadge();
  EXPECT_EQ(app().notifier.badge, 3);

  restart();
  start();
  EXPECT_FALSE(QVLocalNotifications->getEnableLocalNotifications());
  app().notifier.badge = 3;
  QVLocalNotifications->setEnableLocalNotifications(true);
  QVLocalNotifications->clearBadge();
  EXPECT_EQ(app().notifier.badge, 0);
}

TEST_F(QVLocalNotificationsTest, TheyMayStartSwitchedOff) {
  start({.startsDisabled = true});
  EXPECT_FALSE(QVLocalNotifications->getEnableLocalNotifications());
}

// --- who shows them ---

TEST_F(QVLocalNotificationsTest, EveryMachineHasItsOwnService) {
  struct Case {
    const char* machine;
    const char* systemVersion;
    std::vector<std::string> plugIns;
    std::string used;  ///< empty is the system itself
  };
  const std::string makers = "QVNNativeLocalNotifications", engines = "plugin.notifications";
  const Case cases[] = {
      {"iphone", "8.1", {makers, engines}, makers},
      {"android", "5.0", {makers, engines}, makers},
      {"android", "4.4", {makers, engines}, engines},
      {"android", "4.4", {makers}, ""},
      {"iphone", "8.1", {}, ""},
  };
  for (const Case& given : cases) {
    restartAs(given.machine);
    app().facts.systemVersion = given.systemVersion;
    std::vector<std::string> calls;
    for (const std::string& name : given.plugIns) {
      app().plugIns.add(name, {{"scheduleNotification",
                                [&calls, name](double seconds, Record options) {
                                  calls.push_back(name + " " + numberText(seconds) + " " + options["alert"].get("") +
                                                  options["sound"].get(""));
                                  return 7;
                                }},
                               {"cancelNotification", [&calls, name] { calls.push_back(name + " cancel"); }}});
    }
    start();
    QVLocalNotifications->unregisterAll();
    calls.clear();
    QVLocalNotifications->register_({.alert = "Hello", .sound = "default"}, 90);
    const bool isAndroid = given.machine == std::string("android");
    if (given.used.empty()) {
      EXPECT_THAT(calls, IsEmpty());
      ASSERT_EQ(app().notifier.pending().size(), 1u);
      EXPECT_EQ(app().notifier.pending()[0].content.sound, isAndroid ? "" : "default");
    } else {
      EXPECT_THAT(calls, ElementsAre(given.used + (isAndroid ? " 90 Hello" : " 90 Hellodefault")));
      EXPECT_THAT(app().notifier.pending(), IsEmpty());
    }
  }
}

TEST_F(QVLocalNotificationsTest, TheQuestionForPermissionLeavesNothingBehind) {
  restartAs("iphone");
  start();
  app().notifier.schedule(kHour, {.alert = "from the last run"});
  (void)*QVLocalNotifications;
  EXPECT_THAT(pendingHours(), ElementsAre(1));
}

TEST_F(QVLocalNotificationsTest, DatesAreInUTC) {
  start();
  CalendarTime date = QVLocalNotifications->getUTCDate();
  ++date.day;
  QVLocalNotifications->registerUTC({.alert = "Tomorrow", .custom = {{"secret", 1}}}, date);
  EXPECT_THAT(pendingHours(), ElementsAre(24));
  EXPECT_TRUE(app().notifier.pending()[0].content.custom.isEmpty());
}

}  // namespace
