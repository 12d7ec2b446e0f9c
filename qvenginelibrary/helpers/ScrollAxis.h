#pragma once

#include <cmath>

#include "DisplayObject.h"
#include "QVUtil.h"
#include "Touches.h"

/// What counts along the one axis that something scrolls: of a place, a finger and a box.
///
///     const ScrollAxis axis = kScrollDown;
///     (*rows).*axis.place += event.*axis.finger - lastFinger;
struct ScrollAxis {
  double DisplayObject::*place;
  double TouchEvent::*finger;
  double Point::*coordinate;
  double Bounds::*start;  ///< left or top
  double Bounds::*end;    ///< right or bottom
};

inline constexpr ScrollAxis kScrollAcross{&DisplayObject::x, &TouchEvent::x, &Point::x, &Bounds::xMin, &Bounds::xMax};
inline constexpr ScrollAxis kScrollDown{&DisplayObject::y, &TouchEvent::y, &Point::y, &Bounds::yMin, &Bounds::yMax};
constexpr ScrollAxis scrollAxis(Axis axis) { return axis == Axis::kX ? kScrollAcross : kScrollDown; }

/// How fast content still is after it was thrown. Each frame leaves some of it, until it is too slow to be seen.
struct ScrollInertia {
  double slowest;  ///< in the unit of `speed`
  double speed = 0;

  static constexpr double kFriction = 0.9;
  bool isOver() const { return std::abs(speed) < slowest; }
  void slowDown() { speed *= kFriction; }
};
