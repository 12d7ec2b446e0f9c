#include "QVButton.h"

#include <cmath>

#include "Application.h"
#include "QVBackKeyListeners.h"

namespace {
constexpr Colour kDebugFill{0.7, 0, 0, 0.6};
}

ButtonTouch::ButtonTouch(Group& group, const ButtonConfig& configured) : button(group), config(configured) {
  setupInteraction();
}

void ButtonTouch::setupInteraction() {
  if (const Ref<Rect> old = touchArea.lock()) old->destroy();
  isHeld = false;
  touchID.reset();
  touchIsInBounds.reset();

  const auto area = button.insert(make<Rect>(0, 0, config.width, config.height));
  area->fill = kDebugFill;
  area->isVisible = QVButton->debug;
  area->isHitTestable = isActive;
  area->addListener("touch", button, [this](TouchEvent& event) { return touch(event); });
  touchArea = area;
}

void ButtonTouch::setActive(bool active) {
  isActive = active;
  if (touchArea) touchArea->isHitTestable = active;
}

void ButtonTouch::setTouchAreaPosition(double x, double y) {
  if (!touchArea) return;
  touchArea->x = x;
  touchArea->y = y;
}

bool ButtonTouch::isInBounds(double x, double y) const {
  if (!touchArea) return false;
  const Point place = button.contentToLocal({x, y});
  return std::abs(place.x - touchArea->x) <= config.width / 2 && std::abs(place.y - touchArea->y) <= config.height / 2;
}

void ButtonTouch::cancelTouch(TouchEvent event) {
  event.phase = TouchPhase::kCancelled;
  touch(event);
}

// --- a touch --------------------------------------------------------------------------------------------------------

bool ButtonTouch::touch(TouchEvent event) {
  if (event.id && isHeld && touchID != event.id) return false;
  const Ref<Group> alive(&button);
  event.target = &button;
  const bool isLast = event.phase == TouchPhase::kEnded || event.phase == TouchPhase::kCancelled;
  if (event.phase == TouchPhase::kBegan) {
    begin(event);
  } else if (!isLast) {
    if (!isHeld) {  // it began elsewhere
      if (!config.isSlidOnto) return false;
      TouchEvent beginning = event;
      beginning.phase = TouchPhase::kBegan;
      touch(beginning);
    }
    move(event);
  } else if (isHeld || !event.id) {
    end(event);
  } else {
    return false;
  }

  bool isKept = true;
  tell([&] { isKept = !config.action.onEvent || config.action.onEvent(event); }, event);
  if (isLast) letGo();
  return isKept;
}

void ButtonTouch::begin(TouchEvent& event) {
  const Ref<Rect> area = touchArea.lock();
  if (!area) return;
  app().touches.setFocus(*area, event.id);
  isHeld = true;
  touchID = event.id;
  QVBackKeyListeners->setLocked(*area, true);
  touchIsInBounds = isInBounds(event.x, event.y);
  if (!*touchIsInBounds) return;
  show(true, event);
  tell(config.action.onPress, event);
}

void ButtonTouch::move(TouchEvent& event) {
  if (!touchIsInBounds) return;
  const bool wasInBounds = *touchIsInBounds, isNowInBounds = isInBounds(event.x, event.y);
  if (isNowInBounds == wasInBounds) return tell(config.action.onDrag, event);
  touchIsInBounds = isNowInBounds;
  show(isNowInBounds, event);
  tell(isNowInBounds ? config.action.onCrossToInBounds : config.action.onCrossToOutBounds, event);
}

void ButtonTouch::end(TouchEvent& event) {
  const bool wasInBounds = touchIsInBounds.value_or(false);
  isHeld = false;
  touchID.reset();
  if (touchArea) app().touches.releaseFocusOf(*touchArea.get());
  if (event.phase == TouchPhase::kCancelled) {
    tell(config.action.onCancel, event);
  } else {
    tell(wasInBounds ? config.action.onReleaseInBounds : config.action.onReleaseOutBounds, event);
  }
  if (wasInBounds) show(false, event);
}

void ButtonTouch::letGo() {
  touchIsInBounds.reset();
  if (const Ref<Rect> area = touchArea.lock()) QVBackKeyListeners->setLocked(*area, false);
}

void ButtonTouch::show(bool isPressed, TouchEvent& event) {
  tell([&] { isPressed ? config.graphics.press(event) : config.graphics.release(event); }, event);
}

/// An error must not leave the button pressed and the back key locked. Once the button is gone, so may be whoever made
/// the functions.
void ButtonTouch::tell(const Callback<TouchEvent&>& action, TouchEvent& event) {
  if (!button.isDestroyed()) app().guard([&] { action(event); });
}
