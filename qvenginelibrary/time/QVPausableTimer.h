#pragma once

#include <string>

#include "Handle.h"
#include "Timers.h"
#include "WeakList.h"

struct PausableTimerParams {
  std::string name{};  ///< `name` and `userData` are found in the event of every tick
  Value userData{};
  TimerCallback onEnd{};  ///< after the last tick
};

/// A delayed or repeated call that can be held. A pause neither loses nor adds a tick: the interval that was running is
/// completed after it. Whoever pauses a timer keeps it; one that runs is kept by the engine.
class PausableTimerHandle final : public Timer {
 public:
  /// Made by `delayedCall`, or by `QVPausableTimer->newTimer`.
  PausableTimerHandle(double interval, TimerCallback function, int times, PausableTimerParams params);

  void pause() override;
  void resume() override;
  void cancel() override;
  bool hasEnded() const { return shouldRemove; }
  bool isPaused() const { return paused; }

  const double duration;  ///< milliseconds from tick to tick, at normal speed
  Weak<Counted> owner;    ///< kept alive while one of its functions runs

 private:
  void schedule(double delay, int firings);
  void stopEngineTimer();
  void tick(TimerEvent& event);

  TimerCallback callback, onEnd;
  const std::string name;
  const Value userData;
  const int count;  // 0 is without end
  int counter = 0;
  double intervalStartTime, remainingTime;
  bool completesInterval = false;  // what a pause has left of it
  bool paused = false;
  bool shouldRemove = false;
  Weak<Timer> engineTimer;  // it keeps this handle
};

/// All pausable timers together. Once it is loaded, the engine's own timers are pausable too.
class PausableTimer : public Counted {
 public:
  PausableTimer();
  ~PausableTimer() override;

  static constexpr double NORMAL = 1, FAST = 0.5, SLOW = 2;
  /// A factor on all delays. It counts for timers that are started, paused or resumed from now on.
  double speed = NORMAL;

  /// Calls the function after `duration` milliseconds, `count` times; 0 is without end.
  Ref<PausableTimerHandle> newTimer(double duration, TimerCallback callback, int count = 1,
                                    PausableTimerParams params = {});
  // A truth value is no number of calls.
  Ref<PausableTimerHandle> newTimer(double duration, TimerCallback callback, bool, PausableTimerParams = {}) = delete;
  /// Those that nobody else keeps are kept here until they are resumed together.
  void pauseAllTimers();
  void resumeAllTimers();
  void cancelAllTimers();

 private:
  friend PausableTimerHandle;
  decltype(Timers::schedule)::Operation oldSchedule;
  WeakList<PausableTimerHandle> timers;
  std::vector<Ref<PausableTimerHandle>> pausedTogether;
};

inline constexpr Handle<PausableTimer> QVPausableTimer{"qvenginelibrary.QVPausableTimer"};
