#pragma once

#include <limits>
#include <optional>

#include "QVTimer.h"

inline constexpr char kChronometerEvent[] = "chronometer";

/// A clock of seconds. It tells the whole program of every change by a `ChronometerEvent`, the first while it is made.
/// At its limit it goes on telling so until it is stopped. Time spent paused does not count; time between a `stop` and
/// the next `start` does, unless it is reset.
class QVChronometer : public Counted, public TimerControls {
 public:
  struct Params {
    double tick = 1000;      ///< milliseconds from event to event
    bool countdown = false;  ///< runs down to `minTime` instead of up to `maxTime`
    double initialTime = 0, minTime = 0, maxTime = std::numeric_limits<double>::infinity();  ///< seconds
  };

  explicit QVChronometer(const Params& params);
  QVChronometer() : QVChronometer(Params()) {}

  void start();
  void stop();
  void pause();
  void resume();
  void reset();

  /// Brings the time up to now.
  void update();
  void setTime(double seconds);
  void incrementTime(double seconds);
  void increaseTime(double seconds) { incrementTime(seconds); }
  void decreaseTime(double seconds) { incrementTime(-seconds); }
  /// What happens at every tick.
  void tickEvent();

  const Params params;
  double time = 0;         ///< between `minTime` and `maxTime`
  double elapsedTime = 0;  ///< counted since the last reset, in either direction
  int tickCount = 0;       ///< since the last reset
  bool stoped = true;
  bool paused = false;

 private:
  double referenceTime;  // from where the next update measures
};

/// Chronometers are told apart by `target`.
struct ChronometerEvent : Event {
  ChronometerEvent(QVChronometer& chronometer, bool isTimeUp);

  std::string phase;  ///< "timeChanged", or "timeUp" at the limit
  QVChronometer& target;
  double tick, time;
  int tickCount;
  std::optional<double> elapsedTime;  ///< only of "timeChanged"
};
