/*
 * Reads the machine's clocks and caps the real gap between two frames.
 */
#include "Clock.h"

#include <chrono>
#include <cmath>

namespace {
double steadyMilliseconds() {
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
}  // namespace

Clock::Clock(bool isFake) : isFake(isFake), lastMeasure(steadyMilliseconds()) {}

double Clock::wall() const {
  if (isFake) return fakeWall;
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

double Clock::wallSeconds() const { return std::floor(wall()); }

// The next gap starts at this reading, so what exceeds the cap is dropped: after 350 ms it returns
// 200, and the other 150 are not made up later.
double Clock::measure() {
  const double now = steadyMilliseconds();
  const double passed = now - lastMeasure;
  lastMeasure = now;
  return passed < kLongestGap ? passed : kLongestGap;
}
