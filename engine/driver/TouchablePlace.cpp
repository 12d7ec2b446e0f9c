#include "TouchablePlace.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <vector>

#include "Application.h"
#include "Group.h"
#include "Screen.h"
#include "Touches.h"

namespace {

constexpr int kTries = 9, kFewTries = 3;  // in each direction; with an odd number one lies in the middle

/// The topmost first.
void findNamed(const Group& group, const std::string& name, std::vector<const DisplayObject*>& found) {
  for (std::size_t position = group.numChildren(); position > 0; --position) {
    const DisplayObject* child = group.child(position);
    if (const auto* inner = dynamic_cast<const Group*>(child)) findNamed(*inner, name, found);
    if (child->label() == name) found.push_back(child);
  }
}

/// Whether nothing else takes a touch there first. What doesn't listen lets it through.
bool isReachedAt(Point place, const DisplayObject& wanted) {
  for (const DisplayObject* hit : app().touches.objectsAt(place)) {
    if (hit->isWithin(wanted)) return true;
    for (const DisplayObject* object = hit; object && !wanted.isWithin(*object); object = object->parent()) {
      if (object->hasListeners("touch") || object->hasListeners("tap")) return false;
    }
  }
  return false;
}

/// Of so many places in each direction, spread over the box.
std::vector<Point> reachedOf(int tries, const Bounds& box, const DisplayObject& wanted) {
  std::vector<Point> reached;
  for (int i = 0; i < tries * tries; ++i) {
    const Point place{box.xMin + box.width() * (i % tries + 0.5) / tries,
                      box.yMin + box.height() * (i / tries + 0.5) / tries};
    if (isReachedAt(place, wanted)) reached.push_back(place);
  }
  return reached;
}

std::optional<Point> middleOfReached(const DisplayObject& wanted) {
  const Bounds whole = wanted.contentBounds(), screen = app().screen.visibleBounds();
  const Bounds box{std::max(whole.xMin, screen.xMin), std::max(whole.yMin, screen.yMin),
                   std::min(whole.xMax, screen.xMax), std::min(whole.yMax, screen.yMax)};
  if (!(box.width() > 0 && box.height() > 0)) return {};

  // Mostly nothing covers it.
  if (reachedOf(kFewTries, box, wanted).size() == kFewTries * kFewTries) return box.centre();

  const std::vector<Point> reached = reachedOf(kTries, box, wanted);
  if (reached.empty()) return {};
  Point sum;
  for (const Point place : reached) sum = {sum.x + place.x, sum.y + place.y};
  // The middle itself may lie beneath something.
  const auto count = static_cast<double>(reached.size());
  const auto fromMiddle = [&](Point place) { return std::hypot(place.x - sum.x / count, place.y - sum.y / count); };
  return std::ranges::min(reached, {}, fromMiddle);
}

void collectNames(const Group& group, std::string_view beginning, std::vector<std::string>& found) {
  for (std::size_t position = 1; position <= group.numChildren(); ++position) {
    const DisplayObject& child = *group.child(position);
    if (child.label().starts_with(beginning)) found.push_back(child.label());
    if (const auto* const inner = dynamic_cast<const Group*>(&child)) collectNames(*inner, beginning, found);
  }
}

}  // namespace

std::vector<std::string> namesOnStage(std::string_view beginning) {
  std::vector<std::string> found;
  collectNames(app().stage, beginning, found);
  return found;
}

Point placeToTouch(const std::string& name) {
  const std::size_t end = name.find('#');
  std::vector<const DisplayObject*> found;
  findNamed(app().stage, name.substr(0, end), found);
  check(!found.empty(), "there is no " + name + " on the stage");
  std::vector<Point> places;  // the topmost first
  for (const DisplayObject* object : found) {
    if (const std::optional<Point> place = middleOfReached(*object)) places.push_back(*place);
  }
  const std::size_t number = end == name.npos ? places.size() : std::strtoul(name.c_str() + end + 1, nullptr, 10);
  check(number >= 1 && number <= places.size(), name + " is hidden, covered or beside the screen");
  return places[places.size() - number];
}
