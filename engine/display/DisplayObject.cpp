/*
 * Places objects in their chain of groups, finds them by touch and takes them off the display.
 * Transforms and bounds are worked out afresh from the group pointers on each call.
 */
#include "DisplayObject.h"

#include <limits>

#include "Application.h"
#include "Group.h"
#include "Physics.h"

namespace {
constexpr double kGone = std::numeric_limits<double>::quiet_NaN();
}

DisplayObject::DisplayObject() = default;
DisplayObject::~DisplayObject() = default;

Transform DisplayObject::transform() const { return Transform::placed({x, y}, xScale, yScale, rotation); }

Transform DisplayObject::contentTransform() const {
  Transform whole = transform();
  // Each outer transform goes on the left, so the object's own applies first and the outermost
  // group's last.
  for (const DisplayObject* outer = group; outer; outer = outer->group) whole = outer->transform() * whole;
  return whole;
}

std::optional<Bounds> DisplayObject::boundsIn(const Transform& fromGroup) const {
  return (fromGroup * transform()).apply(localBounds());
}

Bounds DisplayObject::contentBounds() const {
  if (destroyed) return {kGone, kGone, kGone, kGone};
  const Transform outer = group ? group->contentTransform() : Transform{};
  const Point place = outer.apply(Point{x, y});
  // What fills no box gets one without size at its anchor point.
  return boundsIn(outer).value_or(Bounds{place.x, place.y, place.x, place.y});
}

bool DisplayObject::isWithin(const DisplayObject& outer) const {
  const DisplayObject* object = this;
  while (object && object != &outer) object = object->group;
  return object != nullptr;
}

bool DisplayObject::isOnStage() const { return isWithin(app().stage); }

void DisplayObject::toFront() {
  if (group) group->insertAt(group->numChildren() + 1, Ref<DisplayObject>(this));
}

Ref<DisplayObject> DisplayObject::detach() {
  // The group may hold the last reference, so this one has to exist before the release.
  Ref<DisplayObject> alive(this);
  if (group) group->release(*this);
  return alive;
}

void DisplayObject::destroy() {
  if (destroyed) return;
  const Ref<DisplayObject> alive(this);
  // Set before the hook runs, so that a nested call returns at once. Parts, listeners and body go
  // while the object is still in its group.
  destroyed = true;
  app().guard([this] { onDestroy(); });
  destroyParts();
  removeAllListeners();
  if (body) std::exchange(body, nullptr)->remove();
  detach();
  x = y = kGone;
}

void DisplayObject::findAt(Point inGroup, std::vector<DisplayObject*>& found) {
  if (!canBeTouched()) return;
  // The point is tested in the object's own space, so a turned box is hit along its real edges.
  const std::optional<Point> inside = transform().pointInside(inGroup);
  if (inside && localBounds().contains(*inside)) found.push_back(this);
}
