#pragma once

#include "Events.h"
#include "Group.h"

enum class FXMode { kAttract, kReflect, kKill, kPush, kSetVelocity };

/// A circle that acts on the particles in it. Those that push point where it is turned to.
class FXField : public Group {
 public:
  FXField(std::string name, FXMode acting, double size, const Colour& colour);

  const std::string name;
  FXMode mode;
  double radius;
  double strength = 1;
  double fxID = 0;  ///< of the types that it acts on
  double uniqueID = 0;
  bool enabled = true;
  ListenerId listener = ListenerId::kNone;
};

/// A particle enters or leaves a field. The event has the field's name.
struct FXEvent : Event {
  FXEvent(FXField& sender, const char* now, DisplayObject& moving, std::string type)
      : Event(sender.name),
        phase(now),
        field(sender),
        particle(moving),
        x(moving.x),
        y(moving.y),
        particleType(std::move(type)) {}
  std::string phase;  ///< "enter" or "leave"
  FXField& field;
  DisplayObject& particle;
  double x, y;
  std::string particleType;
};
