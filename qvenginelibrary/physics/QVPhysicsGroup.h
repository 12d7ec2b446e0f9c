#pragma once

#include "Group.h"

/// Holds objects with bodies. Moving it moves each of them as they are at that moment, and the group itself stays where
/// it is, so that a child's place is always the one that the bodies know.
///
///     auto pile = insert(make<QVPhysicsGroup>());
///     pile->x = 50;   // every child by 50; those inserted later keep the place that they come with
class QVPhysicsGroup : public Group {
 public:
  /// One of its coordinates, to be used like a number.
  class Coordinate {
   public:
    Coordinate(Group& moved, double DisplayObject::*coordinate) : group(moved), place(coordinate) {}
    Coordinate(const Coordinate&) = delete;

    operator double() const { return value; }
    Coordinate& operator=(double next) {
      for (std::size_t i = 1; i <= group.numChildren(); ++i) group.child(i)->*place += next - value;
      value = next;
      return *this;
    }
    Coordinate& operator+=(double way) { return *this = value + way; }
    Coordinate& operator-=(double way) { return *this = value - way; }

   private:
    Group& group;
    double DisplayObject::*const place;
    double value = 0;
  };

  Coordinate x{*this, &DisplayObject::x}, y{*this, &DisplayObject::y};
  void translate(double dx, double dy) { x += dx, y += dy; }
};
