/*
 * Turns the touches of a group into application-wide events that follow one finger at a time. The
 * first press takes the focus and is posted, later presses only join a list whose last entry is
 * the followed finger, and the last release gives the focus back. Moves of the other fingers are
 * swallowed.
 */
#include "QVTouchControl.h"

#include "Application.h"

TouchControl::~TouchControl() { releaseFocus(); }

void TouchControl::activate() {
  if (group) group->addListener("touch", *this, &TouchControl::onTouch);
}

void TouchControl::deactivate() {
  if (group) group->removeListener("touch", *this, &TouchControl::onTouch);
  releaseFocus();
  fingers.clear();
  post(TouchEvent(TouchPhase::kEnded, lastPlace.value_or(Point{})));
}

bool TouchControl::onTouch(const TouchEvent& event) {
  const Point place{event.x, event.y};
  const bool isOfActiveFinger = !fingers.empty() && fingers.back().id == event.id;
  if (event.phase == TouchPhase::kBegan) {
    const bool isFirst = fingers.empty();
    fingers.push_back({event.id, place});
    lastPlace = place;
    if (isFirst) {
      if (group) app().touches.setFocus(*group.get());
      post(event);
    }
  } else if (event.phase == TouchPhase::kEnded || event.phase == TouchPhase::kCancelled) {
    std::erase_if(fingers, [&](const Finger& finger) { return finger.id == event.id; });
    if (fingers.empty()) {
      releaseFocus();
      lastPlace = place;
      post(event);
    } else if (isOfActiveFinger) {
      // The finger pressed before this one takes over, from where it was pressed, as its moves
      // since then were not kept.
      lastPlace = fingers.back().pressedAt;
    }
  } else if (isOfActiveFinger) {
    lastPlace = place;
    post(event);
  }
  return true;  // it goes no further
}

/// Others may hold fingers of their own.
void TouchControl::releaseFocus() {
  if (group) app().touches.releaseFocusOf(*group.get());
}

void TouchControl::post(TouchEvent event) {
  event.name = "touchControl";
  app().events.dispatch(event);
}
