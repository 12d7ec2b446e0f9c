#pragma once

#include <memory>
#include <optional>

#include "EnumNames.h"
#include "Events.h"
#include "Geometry.h"

/// How the device is held, seen by whoever looks at its screen.
enum class Orientation {
  kPortrait,            ///< upright
  kPortraitUpsideDown,  ///< on its head
  kLandscapeLeft,       ///< its left edge is up
  kLandscapeRight,      ///< its right edge is up
};
inline constexpr const char* kOrientationNames[] = {"portrait", "portraitUpsideDown", "landscapeLeft",
                                                    "landscapeRight"};
constexpr Names<Orientation> namesOf(Orientation) { return kOrientationNames; }

/// A reading of the accelerometer, where 1 is the pull of the earth. Its axes belong to the device: x leads to the
/// right edge of one that is held upright, y to its upper edge.
struct AccelerometerEvent : Event {
  AccelerometerEvent(Point gravity, Point instant)
      : Event("accelerometer"), xGravity(gravity.x), yGravity(gravity.y), xInstant(instant.x), yInstant(instant.y) {}
  double xGravity, yGravity;  ///< where the earth pulls: (0, -1) held upright, (0, 0) lying on a table
  double xInstant, yInstant;  ///< how it is shaken beside that
};

struct OrientationEvent : Event {
  explicit OrientationEvent(Orientation now) : Event("orientation"), type(now) {}
  Orientation type;
};

/// Feels how the device is held. The application hears "accelerometer" as often as was asked for, and "orientation"
/// when that changes. Where there is no sensor, nothing is heard until somebody feeds it.
class Motion {
 public:
  explicit Motion(bool isFake);
  ~Motion();

  /// So many readings a second from now on, at most one a frame; 0 is none. There is one rate for the whole program.
  void setFrequency(double readingsPerSecond);
  Orientation orientation() const { return held; }

  /// Holds the device like this from now on. The next reading feels the shake.
  void feed(Point gravity, Point instant = {});

  // --- for the engine ---
  void update();

 private:
  class Sensor;
  void turn();
  void read();

  const bool isFake;
  std::unique_ptr<Sensor> sensor;  // opened when somebody asks for readings
  std::optional<Point> pull;
  Point shake;
  Orientation held = Orientation::kPortrait;
  double interval = 0, due = 0;  // milliseconds
};
