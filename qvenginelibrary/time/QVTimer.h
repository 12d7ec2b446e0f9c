#pragma once

#include "NamedHandles.h"
#include "QVPausableTimer.h"

/// The delayed calls of the whole program. Once it is loaded, the engine's own timers are among them.
class DelayedCalls : public Counted {
 public:
  DelayedCalls();
  ~DelayedCalls() override;

  Ref<PausableTimerHandle> delayedCall(double delay, TimerCallback callback, int repeats = 1, bool add = true);
  Ref<PausableTimerHandle> delayedCall(double delay, TimerCallback callback, bool add) {
    return delayedCall(delay, std::move(callback), 1, add);
  }
  // These call the timer's own operations; there need not be a timer.
  void pause(const Ref<PausableTimerHandle>& timer) const;
  void resume(const Ref<PausableTimerHandle>& timer) const;
  void cancel(const Ref<PausableTimerHandle>& timer) const;
  /// Cancels all delayed calls that were not kept out of it, the oldest first.
  void cancelAll();

 private:
  decltype(Timers::schedule)::Operation oldSchedule;
  WeakList<PausableTimerHandle> timerArray;
};

inline constexpr Handle<DelayedCalls> QVTimer{"qvenginelibrary.QVTimer"};

/// Calls a function after `delay` milliseconds, `repeats` times; 0 is without end. With `add` false, `cancelAll` leaves
/// it alone. The call belongs to nobody: in an object, use `startTimer`.
inline Ref<PausableTimerHandle> delayedCall(double delay, TimerCallback callback, int repeats = 1, bool add = true) {
  return QVTimer->delayedCall(delay, std::move(callback), repeats, add);
}
inline Ref<PausableTimerHandle> delayedCall(double delay, TimerCallback callback, bool add) {
  return QVTimer->delayedCall(delay, std::move(callback), add);
}
/// Calls the `timerEnd` of an object after a delay, and keeps the object until then. What may follow is the same.
template <class Listener, class... Options>
requires requires(Listener& listener, TimerEvent& event) { listener.timerEnd(event); }
Ref<PausableTimerHandle> delayedCall(double delay, Ref<Listener> listener, Options... options) {
  return delayedCall(
      delay, [listener](TimerEvent& event) { listener->timerEnd(event); }, options...);
}

/// Gives an object timers of its own, by name. They end with the object.
///
///     startTimer("impatience", 10000, [this] { shake(); });
///     stopTimer("impatience");
class TimerControls {
 public:
  /// A timer of the same name is cancelled, be it running or paused. `repeats` 0 is without end.
  void startTimer(const Key& id, double delay, TimerCallback callback, int repeats = 1);
  /// One without a name, for the operations on all of them.
  void startTimer(double delay, TimerCallback callback, int repeats = 1);
  // With `add` false, `QVTimer->cancelAll` leaves it alone.
  void startTimer(const Key& id, double delay, TimerCallback callback, bool add);
  void startTimer(double delay, TimerCallback callback, bool add);
  void pauseTimer(const Key& id);
  void resumeTimer(const Key& id);
  void stopTimer(const Key& id);
  void pauseAllTimers();
  void resumeAllTimers();
  void stopAllTimers();

 protected:
  TimerControls();
  virtual ~TimerControls();

 private:
  NamedHandles<TimerControls, PausableTimerHandle> namedTimers{*this};
};
