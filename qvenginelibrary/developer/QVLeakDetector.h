#pragma once

#include <functional>

#include "QVTimer.h"
#include "WeakList.h"

struct LeakDetectorConfig {
  double delay = 500;                     ///< milliseconds between two reports
  std::function<void(Counted&)> print{};  ///< shows an object; absent is the console
};

/// Finds objects that outlive their use: it prints again and again which of the tracked ones still live.
class LeakDetector : public Counted, public TimerControls {
 public:
  void start(const LeakDetectorConfig& config = {});
  void stop();
  void track(Counted& object);
  void untrack(Counted& object) { tracker.remove(object); }
  void untrackAll() { tracker.clear(); }

 private:
  void report(const std::function<void(Counted&)>& print);

  WeakList<Counted> tracker;
  bool started = false;
};
