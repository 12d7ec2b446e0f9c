#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Callback.h"
#include "EntryPoint.h"
#include "Value.h"

class Timer;

/// What a timer's function may look at, and write to.
struct TimerEvent {
  double time = 0;     ///< the clock's
  int count = 0;       ///< firings so far, this one included
  double elapsed = 0;  ///< milliseconds since the firing before, without pauses; more than the delay when it was late
  Ref<Timer> source;
  std::string name;
  Value userData;
};

using TimerCallback = Callback<TimerEvent&>;

/// A delayed or repeated call that was scheduled. Whoever scheduled it need not keep it; whoever pauses it must.
class Timer : public Counted {
 public:
  virtual void cancel() = 0;
  virtual void pause() = 0;
  virtual void resume() = 0;
};

/// Calls functions later. A timer never fires inside the call or the frame that made it; due timers fire in the order
/// of their due time, then of their creation.
class Timers {
 public:
  Timers();
  ~Timers();

  /// After `delay` milliseconds, `firings` times; 0 means without end.
  EntryPoint<Ref<Timer>(double delay, TimerCallback callback, int firings)> schedule;

  std::size_t pendingCount() const { return waiting.size(); }

  // --- for the engine ---
  /// Fires what is due now.
  void update();
  /// Cancels all.
  void endAll();

 private:
  class Scheduled;
  struct Due {
    double time;
    std::uint64_t order;
    std::uint64_t madeIn;  ///< the frame in which the timer began to wait
    int ticket;
    Ref<Scheduled> timer;
    bool operator<(const Due& other) const {  // the earliest stands on top of the heap
      return time != other.time ? time > other.time : order > other.order;
    }
  };
  Ref<Timer> scheduleHere(double delay, TimerCallback callback, int firings);
  void wait(Ref<Scheduled> timer);

  std::vector<Due> waiting;
  std::vector<Due> firing;
  std::uint64_t created = 0;
  std::size_t cancelled = 0;
};
