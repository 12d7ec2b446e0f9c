#include "QVLocalNotifications.h"

#include "Clock.h"
#include "LocalNotifier.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVNativeLocalNotifications.h"

namespace {

constexpr char kEnabledKey[] = "kQVLocalNotificationsEnabled";
constexpr char kEnginePlugIn[] = "plugin.notifications";
constexpr char kSystemSound[] = "default";
constexpr double kProbeDelay = 60;

LocalNotifications::Occurrence findTime(double delay,
                                        const std::optional<NotificationDescription::TimeWindow>& window) {
  const double now = app().clock.wallSeconds();
  CalendarTime time = localTime(now + delay);
  if (!window || (time.hour >= window->from && time.hour < window->to)) return {.secondsFromNow = delay};
  if (time.hour > window->from) ++time.day;
  time.hour = window->from;
  time.minute = time.second = 0;
  return {.scheduled = !window->dontReschedule, .rescheduled = true, .secondsFromNow = secondsOfLocal(time) - now};
}

// What plug-ins are told.

Value plugInTime(double seconds) { return seconds; }

Value plugInTime(const CalendarTime& time) {
  return Record{{"year", time.year}, {"month", time.month}, {"day", time.day},
                {"hour", time.hour}, {"min", time.minute},  {"sec", time.second}};
}

Record plugInOptions(const NotificationDescription& description) {
  Record options{{"alert", description.alert}, {"badge", description.badge}};
  if (!description.sound.empty()) options.set("sound", description.sound);
  if (!description.custom.isEmpty()) options.set("custom", description.custom);
  return options;
}

}  // namespace

LocalNotifications::LocalNotifications()
    : configuration(gameConfiguration<QVLocalNotificationsConfig>("QVLocalNotificationsConfig")
                        .value_or(QVLocalNotificationsConfig())),
      isEnabled(kEnabledKey, !configuration.startsDisabled) {
  for (auto& [name, description] : configuration.descriptions) {
    if (description.custom["pretty"].isAbsent()) description.custom.set("pretty", name);
  }
  if (!QVNativeLocalNotifications->isAvailable()) plugIn.emplace(kEnginePlugIn);
  if (isEnabled) askForPermission();
}

const NotificationDescription& LocalNotifications::configured(const std::string& name) const {
  const auto found = configuration.descriptions.find(name);
  check(found != configuration.descriptions.end(), "ERROR : QVLocalNotifications : no notification '" + name + "'");
  return found->second;
}

// --- scheduling ----------------------------------------------------------------------------------------------------

LocalNotifications::Registration LocalNotifications::register_(const NotificationDescription& description,
                                                               double secondsFromNow, int repeatTimes,
                                                               double repeatAfterSeconds) {
  Registration registration{.scheduled = true};
  for (int i = 0; i <= repeatTimes; ++i) {
    const Occurrence occurrence = findTime(secondsFromNow + repeatAfterSeconds * i, description.timeWindow);
    registration.scheduled = registration.scheduled && occurrence.scheduled;
    registration.occurrences.push_back(occurrence);
  }
  if (!registration.scheduled) return registration;

  NotificationDescription shown = description;
  if (platform->android && shown.sound == kSystemSound) shown.sound.clear();  // there, none means the system's
  for (const Occurrence& occurrence : registration.occurrences) schedule(occurrence.secondsFromNow, shown);
  return registration;
}

LocalNotifications::Registration LocalNotifications::registerIfEnabled(const NotificationDescription& description,
                                                                       double secondsFromNow, int repeatTimes,
                                                                       double repeatAfterSeconds) {
  if (!isEnabled) return {.disabled = true};
  return register_(description, secondsFromNow, repeatTimes, repeatAfterSeconds);
}

void LocalNotifications::registerUTC(const NotificationDescription& description, const CalendarTime& utcDate) {
  schedule(utcDate, {.alert = description.alert, .badge = description.badge, .sound = description.sound});
}

CalendarTime LocalNotifications::getUTCDate() const { return universalTime(app().clock.wall()); }

Value LocalNotifications::schedule(const Time& time, const NotificationDescription& description) {
  if (plugIn && !*plugIn) {  // there is no plug-in at all: the system itself does it
    const LocalNotification notification{.alert = description.alert,
                                         .badge = description.badge,
                                         .sound = description.sound,
                                         .custom = description.custom};
    return std::visit([&](const auto& moment) { return app().notifier.schedule(moment, notification); }, time);
  }
  const Value when = std::visit([](const auto& moment) { return plugInTime(moment); }, time);
  const Record options = plugInOptions(description);
  return plugIn ? plugIn->call("scheduleNotification", when, options)
                : QVNativeLocalNotifications->scheduleNotification(when, options);
}

void LocalNotifications::unregisterAll() { cancel({}); }

void LocalNotifications::cancel(const Value& notification) {
  if (!plugIn) return QVNativeLocalNotifications->cancelNotification();
  if (*plugIn) {
    plugIn->call("cancelNotification", notification);
  } else if (const auto id = notification.as<LocalNotifier::Id>()) {
    app().notifier.cancel(*id);
  } else {
    app().notifier.cancelAll();
  }
}

// --- the player's consent ------------------------------------------------------------------------------------------

/// iOS asks the player when the first notification is scheduled. This one is never shown.
void LocalNotifications::askForPermission() {
  if (!platform->ios) return;
  const Value probe = schedule(kProbeDelay, {.badge = 0});
  if (!probe.isAbsent()) cancel(probe);
}

void LocalNotifications::setEnableLocalNotifications(bool enabled, bool force) {
  if (!isEnabled.set(enabled, force)) return;
  if (enabled) {
    askForPermission();
  } else {
    unregisterAll();
  }
}

void LocalNotifications::clearBadge() {
  if (isEnabled) app().notifier.badge = 0;
}
