/*
 * Keeps the pending notifications in one list sorted by wall-clock time, so that those that are
 * due form its front. Both ways to schedule end in the same sorted insertion, and the update cuts
 * that front off and dispatches it, earliest first.
 */
#include "LocalNotifier.h"

#include <algorithm>

#include "Application.h"
#include "Clock.h"

LocalNotifier::Id LocalNotifier::schedule(double seconds, LocalNotification notification) {
  return add(app().clock.wall() + seconds, std::move(notification));
}

LocalNotifier::Id LocalNotifier::schedule(const CalendarTime& time, LocalNotification notification) {
  return add(secondsOfUniversal(time), std::move(notification));
}

LocalNotifier::Id LocalNotifier::add(double time, LocalNotification notification) {
  const auto later = std::ranges::find_if(waiting, [&](const Pending& other) { return other.time > time; });
  waiting.insert(later, {++lastId, time, std::move(notification)});
  return lastId;
}

void LocalNotifier::cancel(Id id) {
  std::erase_if(waiting, [&](const Pending& pending) { return pending.id == id; });
}

void LocalNotifier::cancelAll() { waiting.clear(); }

void LocalNotifier::forgetMissed() {
  std::erase_if(waiting, [now = app().clock.wall()](const Pending& pending) { return pending.time <= now; });
}

void LocalNotifier::update() {
  const double now = app().clock.wall();
  const auto later = std::ranges::find_if(waiting, [&](const Pending& pending) { return pending.time > now; });
  // Copied and erased before the first dispatch: a listener may schedule or cancel, which would
  // change the list under the loop. Cancelling one of these no longer stops it.
  const std::vector<Pending> due(waiting.begin(), later);
  waiting.erase(waiting.begin(), later);
  for (const Pending& pending : due) {
    NotificationEvent event("local");
    event.alert = pending.content.alert;
    event.custom = pending.content.custom;
    app().events.dispatch(event);
  }
}
