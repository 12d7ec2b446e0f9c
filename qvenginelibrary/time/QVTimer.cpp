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

void TimerControls::startTimer(const Key& id, double delay, TimerCallback callback, int repeats) {
  namedTimers.add(delayedCall(delay, std::move(callback), repeats), id);
}
void TimerControls::startTimer(double delay, TimerCallback callback, int repeats) {
  namedTimers.add(delayedCall(delay, std::move(callback), repeats));
}
