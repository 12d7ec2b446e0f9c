#pragma once

#include <cstdint>

/// The program's two clocks. They never derive from each other.
class Clock {
 public:
  explicit Clock(bool isFake);

  /// Milliseconds since the program started, read once at the start of a frame: it stands still while callbacks run.
  /// Timers, transitions and the frame event go by it.
  double now() const { return frameTime; }
  /// Seconds of the calendar since 1970 UTC, with fractions.
  double wall() const;
  /// The whole seconds of `wall`.
  double wallSeconds() const;

  /// The number of the current frame.
  std::uint64_t frame() const { return frames; }

  /// Starts a frame. A real gap above `kLongestGap` counts as that much, so that fades are not swallowed.
  void beginFrame(double milliseconds) {
    frameTime += milliseconds;
    ++frames;
  }
  /// Milliseconds that have really passed since the last call.
  double measure();
  /// Moves the wall clock of a fake world.
  void moveWall(double seconds) { fakeWall += seconds; }
  void setWall(double seconds) { fakeWall = seconds; }

  static constexpr double kLongestGap = 200;
  static constexpr double kFakeStart = 1'600'000'000;  // 2020-09-13 12:26:40 UTC

 private:
  bool isFake;
  double frameTime = 0;
  std::uint64_t frames = 0;
  double fakeWall = kFakeStart;
  double lastMeasure;
};
