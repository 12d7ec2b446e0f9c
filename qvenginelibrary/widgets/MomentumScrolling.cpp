/*
 * Moves a view with a finger, lets it glide on after a throw and returns it to its limits. touch()
 * begins, follows and ends a drag; update() moves a released view and measures the speed of a held
 * one. Both act on the chosen axis, or on the vertical one while none is chosen. snapBack()
 * enforces the limits for both.
 */
#include "MomentumScrolling.h"

#include <cmath>

#include "Clock.h"

namespace {

constexpr double kAxisDistance = 12;  // from here on a finger shows where it wants to go
constexpr double kSnapBackTime = 400;
constexpr double kSlowest = 0.01;

}  // namespace

std::optional<ScrollDirection> MomentumScrolling::Axis::limitPassed(double at) const {
  if (isDisabled) return {};
  // Content smaller than the view counts as past the start wherever it stands, so it is sent to
  // highest().
  if (at > highest() || scrollSize < viewSize) return towardsStart;
  if (at < lowest()) return towardsEnd;
  return {};
}

// --- under a finger -------------------------------------------------------------------------------------------------

void MomentumScrolling::touch(const TouchEvent& event) {
  if (event.phase == TouchPhase::kBegan) {
    begin(event);
  } else if (isHeld && event.phase == TouchPhase::kMoved) {
    drag(event);
  } else if (isHeld) {
    release(event);
  }
}

void MomentumScrolling::begin(const TouchEvent& event) {
  for (Axis* axis : {&horizontal, &vertical}) {
    axis->lastFinger = event.*axis->finger;
    if (axis->wayBack) axis->wayBack->cancel();
  }
  chosen = nullptr;
  lastStep = velocity = 0;
  isHeld = isMeasuring = true;
  isGliding = false;
}

void MomentumScrolling::drag(const TouchEvent& event) {
  if (!chosen) chooseAxis(event);
  Axis& axis = chosen ? *chosen : vertical;
  if (axis.isDisabled) return;

  const double step = event.*axis.finger - axis.lastFinger;
  axis.lastFinger = event.*axis.finger;
  double& place = this->*axis.place;
  if (axis.limitPassed(place)) {
    // Past a limit the view follows at half the finger's pace: a step of 10 moves it by 5.
    place += step / 2;
  } else {
    place += step;
    // A step of 0 takes its direction from the step before.
    const double movement = step != 0 ? step : lastStep;
    dragDirection.reset();
    if (movement != 0) dragDirection = movement < 0 ? axis.towardsEnd : axis.towardsStart;
  }
  lastStep = step;
  if (!widget_momentumScrolling->isBounceEnabled) snapBack(axis);
}

void MomentumScrolling::chooseAxis(const TouchEvent& event) {
  const double dx = std::abs(event.x - event.xStart), dy = std::abs(event.y - event.yStart);
  // Measured from where the touch started: 12 across and 5 down chooses nothing yet, 13 and 5
  // chooses horizontal.
  if (std::max(dx, dy) <= kAxisDistance) return;
  scrolling = true;
  Axis& wanted = dx > dy ? horizontal : vertical;
  // `chosen` stays empty for a disabled axis, so the next move tries again.
  if (wanted.isDisabled) return;
  chosen = &wanted;
  snapBack(dx > dy ? vertical : horizontal);
}

void MomentumScrolling::release(const TouchEvent& event) {
  const bool isThrown = event.time - heldSince <= widget_momentumScrolling->scrollStopThreshold;
  // The size comes from the measured velocity, the sign from the last step: 0.8 after a step of -3
  // becomes -0.8. It is computed before letGo(), which clears the velocity.
  const double speed = std::copysign(velocity, lastStep != 0 ? lastStep : velocity);
  letGo();
  if (isThrown) velocity = speed;
  lastGlide = event.time;
}

void MomentumScrolling::letGo() {
  isHeld = isMeasuring = false;
  isGliding = true;
  velocity = 0;
  lastGlide = app().clock.now();
  dragDirection.reset();
  snapBack(horizontal);
  snapBack(vertical);
}

// --- by itself ------------------------------------------------------------------------------------------------------

void MomentumScrolling::update(double now) {
  if (isGliding) glide(now);
  measureVelocity(now);
}

void MomentumScrolling::glide(double now) {
  const double elapsed = now - std::exchange(lastGlide, now);
  // There is no return here, so the last pass still checks the limit.
  if (std::abs(velocity) < kSlowest) {
    velocity = 0;
    isGliding = scrolling = false;
  }
  velocity = capped(velocity * friction);

  Axis& axis = chosen ? *chosen : vertical;
  if (axis.isDisabled) return;
  this->*axis.place += velocity * elapsed;
  const auto limit = snapBack(axis);
  if (!limit) return;
  // Ends the glide so that later frames do not push against the way back.
  isGliding = scrolling = false;
  ScrollEvent event;
  event.target = this;
  event.direction = limit;
  event.limitReached = true;
  onLimit(event);
}

/// The places are noted in every frame: the first speed of a drag counts from the frame before, too.
void MomentumScrolling::measureVelocity(double now) {
  const double elapsed = now - std::exchange(lastMeasure, now);
  for (Axis* axis : {&horizontal, &vertical}) {
    const double place = this->*axis->place;
    const double step = place - std::exchange(axis->lastPlace, place);
    // Without time between two frames there is no speed to compute, and the division would be by
    // 0.
    if (!isMeasuring || axis != chosen || elapsed <= 0) continue;
    if (step != 0) velocity = capped(step / elapsed);  // a finger that rests for a frame still throws
  }
}

void MomentumScrolling::stop() {
  isGliding = isMeasuring = scrolling = false;
  velocity = 0;
  for (const Axis* axis : {&horizontal, &vertical}) {
    if (axis->wayBack) axis->wayBack->cancel();
  }
}

/// Sends it back to the limit that it has passed, and says which.
std::optional<ScrollDirection> MomentumScrolling::snapBack(Axis& axis) {
  const auto passed = axis.limitPassed(this->*axis.place);
  if (!passed) return {};
  const double limit = passed == axis.towardsStart ? axis.highest() : axis.lowest();
  // An older way back would otherwise go on moving the same place alongside the new one.
  if (axis.wayBack) axis.wayBack->cancel();
  if (widget_momentumScrolling->isBounceEnabled) {
    TransitionParams params{.time = kSnapBackTime, .transition = Easing::kOutQuad};
    params.*axis.aim = limit;
    axis.wayBack = app().transitions.to(*this, params);
  } else {
    this->*axis.place = limit;
  }
  return passed;
}
