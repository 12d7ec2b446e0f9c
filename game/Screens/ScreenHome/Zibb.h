#pragma once

#include <functional>

#include "Image.h"
#include "LivingGroup.h"

/// A creature that wanders about the screen, turns and bobs for as long as it is alive.
class Zibb : public LivingGroup {
 public:
  /// Tells how much room the creature has at a place. It goes where there is more.
  using Room = std::function<double(const Zibb& zibb, Point place)>;
  explicit Zibb(Room room);

  /// Puts it somewhere in the area, on a whole unit.
  void appearIn(const Bounds& area);

 protected:
  void onStart() override;

 private:
  Point roomiest(const std::function<Point()>& draw) const;
  void wander();
  void turn();
  void bobAfter(double delay);

  const Room room;
  const Ref<Image> image;
};
