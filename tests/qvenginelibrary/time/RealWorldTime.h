#pragma once

#include <string>
#include <vector>

#include "LibraryModules.h"
#include "QVNotification.h"
#include "TestApplication.h"

inline constexpr double kHour = 3600, kMilliseconds = 1000;

/// A program that is closed and opened again while the calendar goes on, and hears the notifications "egg" and "tea".
struct RealWorldTime : TestApplication {
  RealWorldTime() { startLibrary(); }
  void startLibrary() {
    addLibraryModules();
    for (const char* signal : {"egg", "tea"}) {
      QVNotification->register_(Signal(std::string(signal)), [this, signal] { heard.push_back(signal); });
    }
  }
  double now() { return app().clock.wall(); }
  /// The program is closed for some seconds.
  void closeFor(double seconds) {
    const double until = now() + seconds;
    restart();
    app().clock.setWall(until);
    startLibrary();
  }
  std::vector<std::string> take() { return std::exchange(heard, {}); }
  std::vector<std::string> heard;
};
