#include "QVTimer.h"

DelayedCalls::DelayedCalls() {
  app().modules.load(QVPausableTimer.moduleName());  // it takes the engine's own timers first
  oldSchedule = app().timers.schedule.replace([this](double delay, TimerCallback callback, int firings) {
    return delayedCall(delay, std::move(callback), firings);
  });
}
DelayedCalls::~DelayedCalls() { app().timers.schedule.replace(oldSchedule); }

Ref<PausableTimerHandle> DelayedCalls::delayedCall(double delay, TimerCallback callback, int repeats, bool add) {
  auto timer = QVPausableTimer->newTimer(delay, std::move(callback), repeats);
  if (add) timerArray.add(*timer);
  return timer;
}

void DelayedCalls::pause(const Ref<PausableTimerHandle>& timer) const {
  if (timer) timer->pause();
}
void DelayedCalls::resume(const Ref<PausableTimerHandle>& timer) const {
  if (timer) timer->resume();
}
void DelayedCalls::cancel(const Ref<PausableTimerHandle>& timer) const {
  if (timer) timer->cancel();
}

void DelayedCalls::cancelAll() {
  const auto cancelled = timerArray.all();
  timerArray.clear();
  for (const auto& timer : cancelled) timer->cancel();
}

TimerControls::TimerControls() = default;
TimerControls::~TimerControls() { stopAllTimers(); }

void TimerControls::startTimer(const Key& id, double delay, TimerCallback callback, int repeats) {
  namedTimers.add(delayedCall(delay, std::move(callback), repeats), id);
}
void TimerControls::startTimer(double delay, TimerCallback callback, int repeats) {
  namedTimers.add(delayedCall(delay, std::move(callback), repeats));
}
void TimerControls::startTimer(const Key& id, double delay, TimerCallback callback, bool add) {
  namedTimers.add(delayedCall(delay, std::move(callback), add), id);
}
void TimerControls::startTimer(double delay, TimerCallback callback, bool add) {
  namedTimers.add(delayedCall(delay, std::move(callback), add));
}

void TimerControls::pauseTimer(const Key& id) { namedTimers.pause(id); }
void TimerControls::resumeTimer(const Key& id) { namedTimers.resume(id); }
void TimerControls::stopTimer(const Key& id) { namedTimers.cancel(id); }
void TimerControls::pauseAllTimers() { namedTimers.pauseAll(); }
void TimerControls::resumeAllTimers() { namedTimers.resumeAll(); }
void TimerControls::stopAllTimers() { namedTimers.cancelAll(); }
