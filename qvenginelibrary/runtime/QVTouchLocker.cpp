/*
 * Builds rectangles that are invisible yet take touches, and puts them on top of a group as its
 * lock. Screen-wide and group-sized locks share one bounds calculation, which rounds the corner
 * and widens by the margin on each side. A flag on the rectangle tells a group's own lock from one
 * handed to a caller, so unlocking removes only the former.
 */
#include "QVTouchLocker.h"

#include <cmath>

#include "QVScreenDimensions.h"

namespace {

class TouchLocker final : public Rect {
 public:
  TouchLocker(const Bounds& place, bool isOfGroup)
      : Rect(place.centre().x, place.centre().y, place.width(), place.height()), isLockOfGroup(isOfGroup) {
    isVisible = false;
    isHitTestable = true;
    keepTouches(*this);
  }
  const char* kindName() const override { return "touch locker"; }

  const bool isLockOfGroup;  ///< or made for somebody who inserts and removes it himself
};

// Rounds to the nearest whole number, with halves going up: 10.5 gives 11, -0.5 gives 0.
double snapped(double edge) { return std::floor(edge + 0.50001); }

Bounds lockerBounds(double margin, double width, double height, double left, double top) {
  // Left 10.4, width 100 and margin 5 give x from 5 to 115.
  const double x = snapped(left) - margin, y = snapped(top) - margin;
  return {x, y, x + width + 2 * margin, y + height + 2 * margin};
}

Bounds globalBounds(double margin) { return lockerBounds(margin, screenWidth, screenHeight, screenLeft, screenTop); }

Bounds localBounds(const Group& group, double margin) {
  const Bounds covered = group.contentBounds();
  const Point corner = group.contentToLocal({covered.xMin, covered.yMin});
  return lockerBounds(margin, covered.width(), covered.height(), corner.x, corner.y);
}

}  // namespace

void keepTouches(DisplayObject& object) {
  for (const char* event : {"touch", "tap"}) object.addListener(event, [] { return true; });
}

void lockGlobalTouch(Group& group, double margin) {
  unlockTouch(group);
  group.insert(make<TouchLocker>(globalBounds(margin), true));
}
void lockLocalTouch(Group& group, double margin) {
  unlockTouch(group);  // first: the group's bounds count it in
  group.insert(make<TouchLocker>(localBounds(group, margin), true));
}

void unlockTouch(Group& group) {
  // Children count from 1, and the search runs from the last one down. It returns right after
  // destroying, so the loop does not go on over changed children.
  for (std::size_t i = group.numChildren(); i > 0; --i) {
    const auto* locker = dynamic_cast<TouchLocker*>(group.child(i));
    if (locker && locker->isLockOfGroup) return group.child(i)->destroy();
  }
}

Ref<Rect> newTouchLocker(double margin, double width, double height, double left, double top) {
  return make<TouchLocker>(lockerBounds(margin, width, height, left, top), false);
}
Ref<Rect> newGlobalLocker(double margin) { return make<TouchLocker>(globalBounds(margin), false); }
Ref<Rect> newLocalLocker(const Group& group, double margin) {
  return make<TouchLocker>(localBounds(group, margin), false);
}
