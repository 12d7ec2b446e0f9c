#include "QVGestureRecognizer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Application.h"

using enum Gesture;

namespace {

bool isLast(const TouchEvent& event) {
  return event.phase == TouchPhase::kEnded || event.phase == TouchPhase::kCancelled;
}

}  // namespace

QVGestureRecognizer::QVGestureRecognizer(Params chosen)
    : params(std::move(chosen)), group(params.group), parentGroup(params.parentGroup) {
  check(group && parentGroup, "a gesture recogniser needs a group and a parent group");
}

QVGestureRecognizer::~QVGestureRecognizer() {
  if (isListening) stop();
}

void QVGestureRecognizer::start() {
  if (!parentGroup) return;
  isListening = true;
  app().touches.isMultitouch = true;
  parentGroup->addListener("touch", *this, &QVGestureRecognizer::touchEventListener);
  touches.clear();
}

void QVGestureRecognizer::stop(bool keepMultiTouchEnabled) {
  isListening = false;
  if (parentGroup) {
    parentGroup->removeListener("touch", *this, &QVGestureRecognizer::touchEventListener);
    if (!touchIDs.empty()) app().touches.releaseFocusOf(*parentGroup.get());
  }
  touchIDs.clear();
  touches.clear();
  startRecognizing = false;
  if (!keepMultiTouchEnabled) app().touches.isMultitouch = false;
}

/// Takes every touch: what lies beneath would hear its beginning and never its end.
bool QVGestureRecognizer::touchEventListener(const TouchEvent& event) {
  if (!event.id) return false;
  if (event.phase == TouchPhase::kBegan) {
    begin(event);
  } else if (isLast(event)) {
    end(event);
  } else if (startRecognizing) {
    record(event, swipeOf(event));
    analiseGestures();
  }
  return true;
}

void QVGestureRecognizer::begin(const TouchEvent& event) {
  const Point place = group ? group->contentToLocal({event.x, event.y}) : Point{};
  if (group && std::abs(place.x) < group->width() && std::abs(place.y) < group->height()) {
    startRecognizing = true;
    record(event, {});
  }
  touchIDs.insert(*event.id);
  app().touches.setFocus(*parentGroup.get());
  app().touches.setFocus(*parentGroup.get(), event.id);  // so that it hears of the finger's end when it is taken away
}

/// All touches go their own ways again once the last finger is up: before, one of them could end unheard.
void QVGestureRecognizer::end(const TouchEvent& event) {
  touchIDs.erase(*event.id);
  if (touchIDs.empty()) app().touches.releaseFocusOf(*parentGroup.get());
  if (!startRecognizing) return;
  const bool isTap = std::abs(event.x - event.xStart) <= params.deltaLimitForTap &&
                     std::abs(event.y - event.yStart) <= params.deltaLimitForTap;
  record(event, isTap ? std::optional(kGestureTap) : std::nullopt);
  analiseGestures();
}

void QVGestureRecognizer::record(const TouchEvent& event, std::optional<Gesture> gesture) {
  touches.insert_or_assign(*event.id, GestureTouch(event, gesture));
}

std::optional<Gesture> QVGestureRecognizer::swipeOf(const TouchEvent& event) const {
  const double right = event.x - event.xStart, down = event.y - event.yStart;
  const bool isFarAcross = right != 0 && std::abs(right) >= params.minHorizontalDeltaForSwipe;
  const bool isFarDown = down != 0 && std::abs(down) >= params.minVerticaDeltaForSwipe;
  const bool isLevel = std::abs(down) <= params.verticalLimitForHorizontalSwipe;
  const bool isUpright = std::abs(right) <= params.horizontalLimitForVerticalSwipe;
  // Where the limits leave a swipe both level and diagonal, one to the right is level and one to the left diagonal.
  if (isFarAcross && right > 0 && isLevel) return kGestureSwipeRight;
  if (isFarAcross && isFarDown) {
    if (right > 0) return down > 0 ? kGestureSwipeBottomRight : kGestureSwipeUpperRight;
    return down > 0 ? kGestureSwipeBottomLeft : kGestureSwipeUpperLeft;
  }
  if (isFarAcross && right < 0 && isLevel) return kGestureSwipeLeft;
  if (isFarDown && isUpright) return down > 0 ? kGestureSwipeDown : kGestureSwipeUp;
  return {};
}

void QVGestureRecognizer::analiseGestures() {
  const std::optional<Gesture> gesture = commonGesture();
  if (!gesture) return resetRecognitionIfNeeded();
  startRecognizing = false;
  const GestureTouches drawn = std::exchange(touches, {});
  params.callback(*gesture, drawn.size(), drawn);
}

std::optional<Gesture> QVGestureRecognizer::commonGesture() const {
  const std::optional<Gesture> first = touches.begin()->second.gesture;
  const bool isCommon = std::ranges::all_of(touches, [&](const auto& touch) { return touch.second.gesture == first; });
  return isCommon ? first : std::nullopt;
}

void QVGestureRecognizer::resetRecognitionIfNeeded() {
  if (!std::ranges::all_of(touches, [](const auto& touch) { return isLast(touch.second); })) return;
  startRecognizing = false;
  touches.clear();
}
