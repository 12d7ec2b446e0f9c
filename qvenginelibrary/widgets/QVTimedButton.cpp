#include "QVTimedButton.h"

using enum TimedButtonState;
using enum TimedButtonInput;

const QVTimedButton::Definition QVTimedButton::kMachine = {
    .initialState = kStateEnabled,
    .states = {
        {kStateEnabled, {.onEnter = &QVTimedButton::showEnabled, .transitionTable = {{kInputDelay, kStateDisabled}}}},
        {kStateDisabled,
         {.onEnter = &QVTimedButton::showDisabled, .transitionTable = {{kInputRestore, kStateEnabled}}}},
    }};

namespace {

/// Where a sweep begins that ends its way past an edge with the whole picture.
double startOf(double offset, double direction, double length) {
  return direction > 0 ? offset - length : direction < 0 ? offset + length : offset;
}

}  // namespace

QVTimedButton::QVTimedButton(const Params& params)
    : StateMachine(*this, kMachine),
      button(insert(QVStyle->newStateButton({.states = {params.enabledButtonParams, params.disabledButtonParams}}))),
      fillGroup(insert(make<Group>())),
      fillImage(fillGroup->insert(QVStyle->newImage(params.fillImage))),
      initialX(startOf(params.fillInitialOffsetX, params.orientation.x, fillImage->width())),
      initialY(startOf(params.fillInitialOffsetY, params.orientation.y, fillImage->height())),
      finalX(params.fillFinalOffsetX),
      finalY(params.fillFinalOffsetY),
      delayTime(params.delayTime) {
  fillGroup->x = params.fillOffsetX;
  fillGroup->y = params.fillOffsetY;
  fillGroup->isHitTestable = false;  // the button beneath takes the touches
  if (!params.fillMask.empty()) fillGroup->mask.picture = MaskPicture::load(params.fillMask);
  resetState();
}

void QVTimedButton::showEnabled() {
  cancelTransition(sweep);
  button->setState(1);
  fillGroup->isVisible = false;
}

void QVTimedButton::showDisabled() {
  button->setState(2);
  fillGroup->isVisible = true;
  sweep = makeDelayAnimation([this] { restore(); });
}

Key QVTimedButton::makeDelayAnimation(Callback<> onComplete) {
  fillImage->x = initialX;
  fillImage->y = initialY;
  return transitionTo(*fillImage, {.x = finalX, .y = finalY, .time = delayTime, .onComplete = std::move(onComplete)});
}
