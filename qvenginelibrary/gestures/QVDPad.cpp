#include "QVDPad.h"

#include <algorithm>

#include "Application.h"
#include "QVMath.h"
#include "Shapes.h"

namespace {

constexpr const char* kHoldDelayTimer = "holdDelayTimerID";
constexpr const char* kHoldRefreshTimer = "holdRefreshTimerID";

struct Zone {
  const char* direction;
  Point first, second;  // its corners on the pad's edge, in halves of the pad; the third is the pad's middle
};
/// Where two of them meet, the earlier one counts.
constexpr Zone kZones[] = {{kDPadUp, {-1, -1}, {1, -1}},
                           {kDPadRight, {1, -1}, {1, 1}},
                           {kDPadDown, {-1, 1}, {1, 1}},
                           {kDPadLeft, {-1, -1}, {-1, 1}}};

template <class Params>
void placeAnchor(Group& group, const Params& params) {
  const Point anchor = params.referencePoint ? convertReferencePointConstantsToAnchor(*params.referencePoint)
                                             : Point{params.anchorX, params.anchorY};
  group.anchorChildren = true;
  group.anchorX = anchor.x;
  group.anchorY = anchor.y;
}

Ref<Image> frameOf(const DPadButtonParams& params, const std::string& name) {
  const Ref<Image> frame = imageFromImageSheet(newImageSheet(params.imageSheet), name);
  check(frame != nullptr, "ERROR : QVDPad : there is no frame '" + name + "' for a button");
  return frame;
}

}  // namespace

// --- button --------------------------------------------------------------------------------------------------------

DPadButton::DPadButton(const DPadButtonParams& params, const char* direction)
    : id(params.id.empty() ? direction : params.id),
      upImage(insert(frameOf(params, params.defaultImageName))),
      downImage(insert(frameOf(params, params.overImageName))) {
  placeAnchor(*this, params);
  x = params.xButtonOffset;
  y = params.yButtonOffset;
  setPressed(false);
}

void DPadButton::setPressed(bool isDown) {
  pressed = isDown;
  upImage->alpha = isDown ? 0 : 1;
  downImage->alpha = isDown ? 1 : 0;
}

// --- pad -----------------------------------------------------------------------------------------------------------

QVDPad::QVDPad(const Params& params) : holdDelayTime(params.holdDelayTime), holdRefreshTime(params.holdRefreshTime) {
  if (params.center) insert(QVStyle->newImage(*params.center));
  addButton(kDPadLeft, params.left);
  addButton(kDPadUp, params.up);
  addButton(kDPadRight, params.right);
  addButton(kDPadDown, params.down);
  placeAnchor(*this, params);
  x = params.x;
  y = params.y;
  const auto area = insert(make<Rect>(0, 0, width() + 2 * params.padding, height() + 2 * params.padding));
  area->isVisible = false;
  area->isHitTestable = true;
  addListener("touch", *this, &QVDPad::onButtonTouch);
}

void QVDPad::addButton(const char* direction, const std::optional<DPadButtonParams>& button) {
  if (button) directions[direction] = insert(make<DPadButton>(*button, direction));
}

void QVDPad::destroyParts() {
  liftFingers();
  LivingGroup::destroyParts();
}

Ref<DPadButton> QVDPad::buttonAt(double contentX, double contentY) const {
  const Point place = contentToLocal({contentX, contentY});
  const double right = width() / 2, down = height() / 2;
  for (const auto& [direction, first, second] : kZones) {
    if (!pPointInTriangle(place, {}, {first.x * right, first.y * down}, {second.x * right, second.y * down})) continue;
    const auto found = directions.find(direction);
    return found == directions.end() ? nullptr : found->second;
  }
  return {};
}

// --- fingers -------------------------------------------------------------------------------------------------------

/// Takes the touches of its buttons; what lies beneath hears the others.
bool QVDPad::onButtonTouch(const TouchEvent& event) {
  if (!event.id || gameObject_state() == GameObjectState::kStatePaused) return false;
  const Ref<DPadButton> held = buttonOf(*event.id);
  if (event.phase == TouchPhase::kEnded || event.phase == TouchPhase::kCancelled) {
    lift(*event.id);
    return held != nullptr;
  }
  const Ref<DPadButton> next = buttonAt(event.x, event.y);
  if (!next) return held != nullptr;
  const bool isTaken = event.phase == TouchPhase::kBegan && next->isPressed();  // the finger counts once it moves
  if (!isTaken) slide(event, next);
  return true;
}

void QVDPad::slide(const TouchEvent& event, const Ref<DPadButton>& next) {
  if (buttonOf(*event.id) == next) return tell(DPadPhase::kMoved, *next);
  lift(*event.id);
  const bool isPaused = gameObject_state() == GameObjectState::kStatePaused;
  if (isPaused || !app().touches.isDown(*event.id)) return;  // by whoever heard of that
  if (pressButton(next, *event.id)) tell(DPadPhase::kPressed, *next);
}

void QVDPad::lift(TouchId touchId) {
  const Ref<DPadButton> held = buttonOf(touchId);
  releaseButton(touchId);
  if (held && !held->isPressed()) tell(DPadPhase::kReleased, *held);
}

void QVDPad::liftFingers() {
  while (!focusedTouches.empty()) lift(focusedTouches.begin()->first);
}

Ref<DPadButton> QVDPad::buttonOf(TouchId touchId) const {
  const auto found = focusedTouches.find(touchId);
  return found == focusedTouches.end() ? nullptr : found->second;
}

void QVDPad::tell(DPadPhase phase, const DPadButton& button) {
  DPadEvent event(phase, *this, button.id);
  app().events.dispatch(event);
}

bool QVDPad::pressButton(const Ref<DPadButton>& button, TouchId touchId) {
  if (isDestroyed() || buttonOf(touchId) == button) return false;
  releaseButton(touchId);
  button->setPressed(true);
  app().touches.setFocus(*this, touchId);
  focusedTouches[touchId] = button;
  pressedButtons.push_back(button);
  resetHoldDelay();
  return true;
}

void QVDPad::releaseButton(TouchId touchId) {
  const auto finger = focusedTouches.extract(touchId);
  if (finger.empty()) return;
  const Ref<DPadButton>& button = finger.mapped();
  app().touches.releaseFocus(touchId);
  pressedButtons.erase(std::ranges::find(pressedButtons, button));
  if (std::ranges::find(pressedButtons, button) != pressedButtons.end()) return;  // another finger holds it
  button->setPressed(false);
  resetHoldDelay();
}

void QVDPad::releaseAllButtons() {
  while (!focusedTouches.empty()) releaseButton(focusedTouches.begin()->first);
}

// --- repetition ----------------------------------------------------------------------------------------------------

void QVDPad::resetHoldDelay() {
  stopHold();
  if (!holdDelayTime || pressedButtons.empty()) return;
  startTimer(kHoldDelayTimer, *holdDelayTime, [this] { startHoldRefresh(); });
}

void QVDPad::stopHold() {
  stopTimer(kHoldDelayTimer);
  stopTimer(kHoldRefreshTimer);
}

void QVDPad::startHoldRefresh() {
  startTimer(
      kHoldRefreshTimer, holdRefreshTime, [this] { refresh(); }, 0);
}

void QVDPad::refresh() {
  const Ref<DPadButton> current = pressedButtons.back();
  DPadEvent event(DPadPhase::kPressed, *current, current->id);
  app().events.dispatch(event);
}
