#pragma once

#include <functional>

#include "Events.h"

/// Watches over something of the system that covers the program and takes all touches, such as a dialogue or a video.
/// One that ends without a word would be waited for forever. But a touch that reaches the program, or its activity
/// indicator, so long after it opened tells that it has gone.
class CoverWatch : public Counted {
 public:
  static constexpr double kPatience = 30000;

  /// Calls the function once, unless the watch is stopped or started anew before.
  void start(std::function<void()> onGone);
  void stop();

 private:
  void feelTouch();

  std::function<void()> gone;
  double opened = 0, openedWall = 0;  // milliseconds of the program's clock, seconds of the calendar
};
