#pragma once

#include <cmath>

#include "DisplayObject.h"
#include "QVUtil.h"
#include "Touches.h"

/// What counts along the one axis that a list scrolls: of a place, a finger and a box.
///
///     const ListAxis axis = kVerticalList;
///     (*rows).*axis.place += event.*axis.finger - lastFinger;
struct ListAxis {
  double DisplayObject::*place;
  double TouchEvent::*finger;
  double Point::*coordinate;
  double Bounds::*start;  ///< left or top
  double Bounds::*end;    ///< right or bottom
};

inline constexpr ListAxis kHorizontalList{&DisplayObject::x, &TouchEvent::x, &Point::x, &Bounds::xMin, &Bounds::xMax};
inline constexpr ListAxis kVerticalList{&DisplayObject::y, &TouchEvent::y, &Point::y, &Bounds::yMin, &Bounds::yMax};
constexpr ListAxis listAxis(Axis axis) { return axis == Axis::kX ? kHorizontalList : kVerticalList; }

/// How fast content still is after it was thrown. Each frame leaves some of it, until it is too slow to be seen.
struct ListInertia {
  double slowest;  ///< in the unit of `speed`
  double speed = 0;

  static constexpr double kFriction = 0.9;
  bool isOver() const { return std::abs(speed) < slowest; }
  void slowDown() { speed *= kFriction; }
};
