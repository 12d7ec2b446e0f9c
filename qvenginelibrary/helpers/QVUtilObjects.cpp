// Display objects and the touches they get.
#include <algorithm>
#include <cmath>

#include "Console.h"
#include "EnumNames.h"
#include "QVScreenDimensions.h"
#include "QVUtil.h"

namespace {

constexpr Point kAnchorForReferencePoint[] = {{0.5, 0.5}, {0.5, 0}, {0.5, 1}, {0, 0.5}, {1, 0.5},
                                              {0, 0},     {1, 0},   {0, 1},   {1, 1}};
constexpr double kScrollDistance = 8;

}  // namespace

bool isDisplayObject(const Value& value) {
  const auto* object = value.peek<DisplayObject>();
  return object && !object->isDestroyed();
}

Point convertReferencePointConstantsToAnchor(ReferencePoint point) { return entryFor(point, kAnchorForReferencePoint); }

void distributeAlongAxis(const DistributeParams& params) {
  const bool isAcross = params.coordinate == Axis::kX;
  const auto measure = params.measure ? params.measure : isAcross ? &DisplayObject::width : &DisplayObject::height;
  double sizes = 0;
  for (const Ref<DisplayObject>& object : params.objects) sizes += ((*object).*measure)();
  const double gaps =
      static_cast<double>(params.objects.size()) - 1 + params.leftSpaceSizeFactor + params.rightSpaceSizeFactor;
  const double gap = gaps > 0 ? (params.segmentSize - sizes) / gaps : 0;
  const double whole = gaps > 0 ? params.segmentSize : sizes;
  double before = gap * params.leftSpaceSizeFactor;
  for (const Ref<DisplayObject>& object : params.objects) {
    const double size = ((*object).*measure)();
    (isAcross ? object->x : object->y) = before + (size - whole) / 2;
    before += size + gap;
  }
}

std::vector<BodyPart> setCollisionFilterForShapes(const CollisionFilter& filter, std::vector<BodyPart> parts) {
  for (BodyPart& part : parts) part.filter = filter;
  return parts;
}

// --- touches -------------------------------------------------------------------------------------------------------

bool isOutOfBoundsForScroll(const TouchEvent& event) {
  return event.phase == TouchPhase::kMoved &&
         std::max(std::abs(event.x - event.xStart), std::abs(event.y - event.yStart)) >= kScrollDistance;
}

Value delegateTouchToNewTarget(const TouchEvent& event, DisplayObject& newTarget) {
  const Ref<DisplayObject> alive(&newTarget);
  Value answer;
  if (event.target) {
    TouchEvent cancelled = event;
    cancelled.phase = TouchPhase::kCancelled;
    cancelled.y += 2 * screenHeight;  // a button takes one that ends on it for a press
    answer = dispatchTouch(*event.target, cancelled);
  }
  TouchEvent delegated = event;
  dispatchTouch(newTarget, delegated);
  return answer;
}

std::function<Value(TouchEvent&)> newTouchEventListenerForScrollListObjects(
    DisplayObject& targetForDelegatedTouch, std::function<Value(TouchEvent&)> listener) {
  return [list = Weak<DisplayObject>(&targetForDelegatedTouch), listener = std::move(listener)](TouchEvent& event) {
    const bool isScrolling = list && isOutOfBoundsForScroll(event);
    return isScrolling ? delegateTouchToNewTarget(event, *list.get()) : listener(event);
  };
}

void depressButton(const std::vector<Ref<DisplayObject>>& buttons, TouchPhase phase) {
  app().console.print("WARNING : QVUtil : depressButton - depressButton is deprecated, use button:loseFocus() instead");
  for (const Ref<DisplayObject>& button : buttons) {
    TouchEvent farBelow(phase, {0, button->contentBounds().yMax + screenHeight});
    dispatchTouch(*button, farBelow);
    app().touches.releaseFocusOf(*button);
  }
}

void depressButton(DisplayObject& button, TouchPhase phase) {
  depressButton(std::vector{Ref<DisplayObject>(&button)}, phase);
}
