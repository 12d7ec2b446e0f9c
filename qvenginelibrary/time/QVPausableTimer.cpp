#include "QVPausableTimer.h"

#include <algorithm>
#include <ranges>

#include "Clock.h"

PausableTimerHandle::PausableTimerHandle(double interval, TimerCallback function, int times, PausableTimerParams params)
    : duration(std::max(0.0, interval)),
      callback(std::move(function)),
      onEnd(std::move(params.onEnd)),
      name(std::move(params.name)),
      userData(std::move(params.userData)),
      count(times),
      intervalStartTime(app().clock.now()),
      remainingTime(duration) {
  schedule(duration, count);
}

void PausableTimerHandle::schedule(double delay, int firings) {
  const auto fire = [handle = Ref<PausableTimerHandle>(this)](TimerEvent& event) { handle->tick(event); };
  engineTimer = QVPausableTimer->oldSchedule(delay * QVPausableTimer->speed, fire, firings);
}

void PausableTimerHandle::stopEngineTimer() {
  if (const Ref<Timer> scheduled = engineTimer.lock()) scheduled->cancel();
  engineTimer = {};
}

void PausableTimerHandle::tick(TimerEvent& event) {
  if (std::exchange(completesInterval, false)) engineTimer = {};  // it was scheduled for this tick alone

  const double speed = QVPausableTimer->speed;
  const double running = speed > 0 ? (event.time - intervalStartTime) / speed : remainingTime;
  event.elapsed = duration - remainingTime + running;
  // The next interval begins before the call, which may pause it.
  remainingTime = duration;
  intervalStartTime = event.time;
  event.name = name;
  event.userData = userData;
  event.source = Ref<Timer>(this);
  event.count = ++counter;

  const Ref<Counted> alive = owner.lock();
  TimerCallback called = std::exchange(callback, {});
  app().guard([&] { called(event); });
  if (!shouldRemove) callback = std::move(called);

  if (count != 0 && counter >= count) {
    cancel();
    onEnd(event);
  } else if (!shouldRemove && !paused && !engineTimer.wasSet()) {
    schedule(duration, count == 0 ? 0 : count - counter);
  }
}

void PausableTimerHandle::pause() {
  if (paused || shouldRemove) return;
  const Ref<PausableTimerHandle> alive(this);
  paused = true;
  stopEngineTimer();
  remainingTime -= (app().clock.now() - intervalStartTime) / QVPausableTimer->speed;
  remainingTime = std::max(0.0, remainingTime);
}

void PausableTimerHandle::resume() {
  if (!paused || shouldRemove) return;
  paused = false;
  completesInterval = true;
  intervalStartTime = app().clock.now();
  schedule(remainingTime, 1);
}

void PausableTimerHandle::cancel() {
  if (shouldRemove) return;
  const Ref<PausableTimerHandle> alive(this);
  shouldRemove = true;
  stopEngineTimer();
  callback = {};
}

PausableTimer::PausableTimer()
    : oldSchedule(app().timers.schedule.replace([this](double delay, TimerCallback callback, int firings) {
        return newTimer(delay, std::move(callback), firings);
      })) {}
PausableTimer::~PausableTimer() { app().timers.schedule.replace(oldSchedule); }

Ref<PausableTimerHandle> PausableTimer::newTimer(double duration, TimerCallback callback, int count,
                                                 PausableTimerParams params) {
  auto timer = make<PausableTimerHandle>(duration, std::move(callback), count, std::move(params));
  timers.add(*timer);
  return timer;
}

void PausableTimer::pauseAllTimers() {
  pausedTogether = timers.all();
  for (const auto& timer : std::views::reverse(pausedTogether)) timer->pause();
}
void PausableTimer::resumeAllTimers() {
  for (const auto& timer : std::views::reverse(timers.all())) timer->resume();
  pausedTogether.clear();
}
void PausableTimer::cancelAllTimers() {
  for (const auto& timer : std::views::reverse(timers.all())) timer->cancel();
  timers.clear();
  pausedTogether.clear();
}
