#pragma once

#include <functional>

#include "Application.h"

/// Watches over something of the system that covers the program and takes all touches, such as a dialogue or a video.
/// One that ends without a word would be waited for forever. But a touch that reaches the program, or its activity
/// indicator, so long after it opened tells that it has gone. Who comes back from another program is given a moment:
/// the answer may still be on its way.
class CoverWatch : public Counted {
 public:
  static constexpr double kPatience = 30000, kMomentAfterReturn = 3000;

  /// Calls the function once, unless the watch is stopped or started anew before.
  void start(std::function<void()> onGone);
  void stop();

 private:
  void feelTouch();
  void noteReturn(const SystemEvent& event);

  std::function<void()> gone;
  double opened = 0, returned = 0;  // milliseconds of the program's clock
  double openedWall = 0;            // seconds of the calendar
};
