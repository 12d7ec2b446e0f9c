#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "OpenLine.h"
#include "ParticleType.h"

/// A step of length 1; 0 degrees is up, and they grow clockwise.
Point towards(double degrees);

/// A chain of lines on which particles start instead of in one point.
struct EmissionShape {
  struct Segment {
    Point start;  ///< in the emitter's space
    double width, angle;
  };
  std::vector<Segment> segments{};
  bool useEmitterRotation = false, cornersOnly = false;
  Ref<Group> drawing{};
};

/// Where particles come from: a group that its maker places, turns, fades and moves. While it is visible, a triangle
/// shows where it points.
class Emitter : public Group {
 public:
  Emitter(std::string name, const Colour& markerColour);

  const std::string name;
  bool loop = false, autoDestroy = false;
  bool active = false, oneShot = false;
  double startTime = 0;
  double scale = 1;

  /// A type of particles that comes from here.
  struct Attached {
    Ref<ParticleType> type;
    double emissionRate, delay, duration;  ///< particles for a millisecond
    double startTime = 0, endTime = 0;
    double particlesToEmit = 0;
    bool active = false;
  };
  std::vector<Attached> attached;
  Attached* find(const std::string& type);

  /// Places it where its target is now.
  void followTarget();
  /// Once, when its time has come.
  void playSound(double now);

  ListenerId listener = ListenerId::kNone;

  Ref<Sound> sound;
  int soundOptionChannel = 1, soundLoops = 0;
  double soundDelay = 0;
  bool soundAutoStop = false;
  int soundChannel = 0;  ///< on which it plays; 0 is none

  Weak<DisplayObject> followObject;
  bool followRotation = false;
  double followRotationOffset = 0, followXOff = 0, followYOff = 0;

  Ref<OpenLine> arrow;
  std::optional<EmissionShape> shape;
};
