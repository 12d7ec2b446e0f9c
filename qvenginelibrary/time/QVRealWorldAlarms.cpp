#include "QVRealWorldAlarms.h"

#include <algorithm>
#include <limits>

#include "Clock.h"
#include "QVTableToDisk.h"

namespace {

constexpr char kAlarm[] = "kAlarm";
constexpr double kEndOfTime = std::numeric_limits<double>::infinity();

double now() { return app().clock.wall(); }

Value toValue(const AlarmNotification& notification) {
  if (const auto* name = std::get_if<std::string>(&notification)) return *name;
  const auto& path = std::get<std::vector<std::string>>(notification);
  return Record::list({path.begin(), path.end()});
}

std::optional<AlarmNotification> toNotification(const Value& stored) {
  if (const auto name = stored.as<std::string>()) return *name;
  const auto list = stored.as<Record>();
  if (!list) return std::nullopt;
  std::vector<std::string> path;
  for (const Value& name : list->items()) path.push_back(name.get(""));
  return path;
}

}  // namespace

void QVRealWorldAlarms::Alarm::send() const {
  if (const auto* name = std::get_if<std::string>(&notification)) {
    QVNotification->notify(Signal(*name), time);
  } else {
    const auto& path = std::get<std::vector<std::string>>(notification);
    QVNotification->notify(SignalPath({path.begin(), path.end()}), time);
  }
}

QVRealWorldAlarms::QVRealWorldAlarms(Params params)
    : GameObject(params.gameObjectNotifications), params(std::move(params)) {}

void QVRealWorldAlarms::onStart() {
  skippedTime.reset();
  load();
}

void QVRealWorldAlarms::onStop() {
  save();
  skippedTime.reset();
}

// --- the timer -----------------------------------------------------------------------------------------------------

/// Waits for the first alarm after a moment. One whose timer is overdue is not passed over.
void QVRealWorldAlarms::arm(double from) {
  const double awaited = skippedTime.value_or(kEndOfTime);
  const auto next = std::ranges::find_if(
      schedule, [&](const Alarm& alarm) { return from < awaited ? alarm.time > from : alarm.time >= awaited; });
  if (next == schedule.end()) return;
  skippedTime = next->time;
  startTimer(kAlarm, std::max(0.0, next->time - now()) * 1000, [this, time = next->time] { ring(time); });
  if (gameObject_state() == GameObjectState::kStatePaused) pauseTimer(kAlarm);
}

void QVRealWorldAlarms::ring(double armedFor) {
  skippedTime.reset();
  const double upTo = now();
  std::vector<Alarm> due;
  std::ranges::copy_if(schedule, std::back_inserter(due),
                       [&](const Alarm& alarm) { return alarm.time >= armedFor && alarm.time <= upTo; });
  arm(due.empty() ? upTo : due.back().time);  // first, so that a listener can pause or stop it
  for (const Alarm& alarm : due) app().guard([&] { alarm.send(); });
}

// --- the schedule --------------------------------------------------------------------------------------------------

void QVRealWorldAlarms::newAlarm(const AlarmNotification& notification, double deltaTime) {
  newAbsoluteAlarm(notification, now() + deltaTime / 1000);
}

void QVRealWorldAlarms::newAbsoluteAlarm(const AlarmNotification& notification, double absoluteTime) {
  schedule.insert(std::ranges::upper_bound(schedule, absoluteTime, {}, &Alarm::time), {notification, absoluteTime});
  arm(now());
  save();
}

void QVRealWorldAlarms::cleanAlarmsOfUpTo(const AlarmNotification& notification, double upTo) {
  std::erase_if(schedule, [&](const Alarm& alarm) { return alarm.time < upTo && alarm.notification == notification; });
  arm(now());
  save();
}

void QVRealWorldAlarms::cleanAlarmsOf(const AlarmNotification& notification) { cleanAlarmsOfUpTo(notification, now()); }
void QVRealWorldAlarms::cancelAllAlarmsOf(const AlarmNotification& notification) {
  cleanAlarmsOfUpTo(notification, kEndOfTime);
}

void QVRealWorldAlarms::cancelAllAlarms() {
  schedule.clear();
  stopTimer(kAlarm);
  save();
}

void QVRealWorldAlarms::notifyPastAlarmsOf(const AlarmNotification& notification) const {
  const std::vector<Alarm> all = schedule;
  for (const Alarm& alarm : all) {
    if (alarm.time <= now() && alarm.notification == notification) alarm.send();
  }
}

void QVRealWorldAlarms::save() const {
  Record list;
  for (const Alarm& alarm : schedule) {
    list.append(Record{{"notification", toValue(alarm.notification)}, {"time", alarm.time}});
  }
  QVTableToDisk->write(list, params.filename);
}

void QVRealWorldAlarms::load() {
  schedule.clear();
  const Record list = QVTableToDisk->read(params.filename).value_or(Record());
  for (const Value& stored : list.items()) {
    const auto notification = toNotification(stored["notification"]);
    const auto time = stored["time"].as<double>();
    if (notification && time) schedule.push_back({*notification, *time});
  }
  std::ranges::stable_sort(schedule, {}, &Alarm::time);
  arm(now());
}
