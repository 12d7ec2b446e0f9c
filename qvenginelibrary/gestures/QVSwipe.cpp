/*
 * Turns the touches of an object into "swipe" events dispatched on that same object. A detector
 * per watched object is both listener and state: a touch that begins takes the focus and starts
 * the clock, a move may swipe by distance, a lift may swipe by speed. Whichever comes first sets a
 * flag that silences the detector until another touch begins. Detectors hold their objects weakly,
 * so the list is swept of finished ones whenever a listener is added.
 */
#include "QVSwipe.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "DisplayObject.h"

/// Watches the fingers on one object.
class SwipeDetectors::Detector : public Counted {
 public:
  Detector(DisplayObject& watched, const SwipeParams& chosen) : object(&watched), params(chosen) {
    watched.addListener("touch", *this, &Detector::swipeEventListener);
  }

  bool isOf(const DisplayObject& other) const { return object == &other; }
  bool isOver() const { return !object || object->isDestroyed(); }
  void leave() {
    if (object) object->removeListener("touch", *this, &Detector::swipeEventListener);
    object = {};
  }

 private:
  void swipeEventListener(const TouchEvent& event) {
    if (event.phase == TouchPhase::kBegan) {
      if (event.id) app().touches.setFocus(*object.get(), event.id);
      startTime = event.time;
      hasSwiped = false;
    } else if (hasSwiped) {
      // The swipe has already given the focus back, so even the lift has nothing left to do.
      return;
    } else if (event.phase == TouchPhase::kMoved) {
      // A finger may slide onto the object without having begun there; its time then runs from the
      // first move.
      if (!startTime) startTime = event.time;
      swipeIf(std::abs(event.x - event.xStart) > params.xLimit, std::abs(event.y - event.yStart) > params.yLimit,
              event);
    } else if (event.phase == TouchPhase::kEnded) {
      // Comes before the check of the start time, so that the focus is given back even when no
      // speed can be told.
      release(event);
      if (!startTime) return;
      const double seconds = (event.time - *startTime) / 1000;
      startTime = {};
      swipeIf(isFast(event.x - event.xStart, seconds), isFast(event.y - event.yStart, seconds), event);
    }
  }

  /// No time at all is fast, but only of what has moved.
  bool isFast(double way, double seconds) const {
    // Multiplying instead of dividing keeps zero seconds harmless. At a sensitivity of 100, a lift
    // after 0.2 seconds needs 20 units.
    return way != 0 && std::abs(way) >= params.speedSensitivity * seconds;
  }

  void swipeIf(bool isAcross, bool isDown, const TouchEvent& event) {
    if (isAcross) swipe(event, event.x < event.xStart ? SwipeDirection::kLeft : SwipeDirection::kRight);
    if (isDown) swipe(event, event.y < event.yStart ? SwipeDirection::kUp : SwipeDirection::kDown);
  }

  void swipe(const TouchEvent& event, SwipeDirection direction) {
    if (!object) return;  // the first swipe had it removed
    // Focus and flag are settled before the listeners run, since one of them may have this
    // detector leave its object.
    release(event);
    hasSwiped = true;
    SwipeEvent swiped(event, direction);
    object.lock()->dispatch(swiped);
  }

  void release(const TouchEvent& event) const {
    if (event.id) app().touches.releaseFocus(event.id);
  }

  Weak<DisplayObject> object;
  const SwipeParams params;
  std::optional<double> startTime;  // of the finger that came last
  bool hasSwiped = false;
};

SwipeDetectors::SwipeDetectors() = default;
SwipeDetectors::~SwipeDetectors() = default;

void SwipeDetectors::addSwipeEventListener(DisplayObject& object, const SwipeParams& params) {
  std::erase_if(detectors, [](const Ref<Detector>& detector) { return detector->isOver(); });
  const bool hasOne =
      std::ranges::any_of(detectors, [&](const Ref<Detector>& detector) { return detector->isOf(object); });
  if (!hasOne && !object.isDestroyed()) detectors.push_back(make<Detector>(object, params));
}

void SwipeDetectors::removeSwipeEventListener(DisplayObject& object) {
  const auto found =
      std::ranges::find_if(detectors, [&](const Ref<Detector>& detector) { return detector->isOf(object); });
  if (found == detectors.end()) return;
  (*found)->leave();
  // Erasing gives up only the list's own hold; the listener had to be taken off the object before.
  detectors.erase(found);
}
