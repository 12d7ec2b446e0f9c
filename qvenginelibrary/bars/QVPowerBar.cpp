/*
 * Runs a marker to and fro between two points on a background and tells the application's
 * listeners when it starts, pauses, resumes and stops. The runs form a chain: goOn sends the
 * marker to one end, and its arrival calls goOn again with one run fewer, until the count or a
 * final value ends it. The value is not stored but measured from where the marker stands.
 */
#include "QVPowerBar.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "QVMath.h"
#include "QVStyle.h"

PowerBarEvent::PowerBarEvent(QVPowerBar& bar, PowerBarPhase now)
    : Event("powerBar"), target(bar), phase(now), value(bar.getValue()) {}

QVPowerBar::QVPowerBar(const Params& params) : speed(params.speed), animationTimes(params.animationTimes) {
  const Ref<Image> background = insert(QVStyle->newImage(params.backgroundImage));
  marker = insert(QVStyle->newImage(params.markerImage));
  // The half sizes carry the sign of the orientation, so a negative one makes the marker start at
  // the right or the bottom.
  const double halfWidth = directionOf(params.orientation.x) * background->contentWidth() / 2,
               halfHeight = directionOf(params.orientation.y) * background->contentHeight() / 2;
  travel = {.initialX = background->x + params.markerInsetLeft - halfWidth,
            .initialY = background->y + params.markerInsetTop - halfHeight,
            .finalX = background->x - params.markerInsetRight + halfWidth,
            .finalY = background->y - params.markerInsetBottom + halfHeight};
  reset();
}

// --- the marker -----------------------------------------------------------------------------------------------------

void QVPowerBar::setValue(double value) {
  const Point place = getMarkerPositionForValue(value);
  marker->x = place.x;
  marker->y = place.y;
}

// On a way of 200, a marker 50 away from the finish gives 100 * (200 - 50) / 200 = 75.
double QVPowerBar::getValue() const {
  const Point start = travel.at(0), finish = travel.at(1);
  const double length = distanceBetweenTwoPoints(start, finish);
  if (length == 0) return 100;
  const double rest = distanceBetweenTwoPoints({marker->x, marker->y}, finish);
  return 100 * std::min(1.0, std::abs((length - rest) / length));
}

void QVPowerBar::animateMarker(double toX, double toY, Callback<> onComplete) {
  moveTo(*marker, {{kBarX, toX}, {kBarY, toY}}, {.speed = speed, .onComplete = std::move(onComplete)});
}

// --- its runs -------------------------------------------------------------------------------------------------------

void QVPowerBar::start(std::optional<int> finalCount, std::optional<double> finalValue) {
  const Ref<Counted> alive(this);
  goOn({.count = animationTimes, .isForward = true, .finalCount = finalCount, .finalValue = finalValue});
  tell(PowerBarPhase::kStart);
}

// With 10 animationTimes and a count of 3 the final count is 7: three runs, then the marker heads
// for the value.
void QVPowerBar::startWithValue(std::optional<double> value, int animationCount) {
  start(animationTimes - animationCount, value);
}

void QVPowerBar::goOn(Run run) {
  // Comes before the test for 0, so that a final count of 0 still leads to its value.
  if (run.count == run.finalCount && run.finalValue) {
    const Point last = getMarkerPositionForValue(*run.finalValue);
    return animateMarker(last.x, last.y, [this] { stop(); });
  }
  if (run.count == run.finalCount || run.count <= 0) return stop();
  const Point end = travel.at(run.isForward ? 1 : 0);
  --run.count;
  run.isForward = !run.isForward;
  animateMarker(end.x, end.y, [this, run] { goOn(run); });
}

void QVPowerBar::stop() {
  Bar::stop();
  // The move has to end first, since the event takes its value from the marker's place.
  tell(PowerBarPhase::kStop);
}

void QVPowerBar::pause() {
  Bar::pause();
  tell(PowerBarPhase::kPause);
}

void QVPowerBar::resume() {
  Bar::resume();
  tell(PowerBarPhase::kResume);
}

void QVPowerBar::tell(PowerBarPhase phase) {
  if (isDestroyed()) return;
  PowerBarEvent event(*this, phase);
  app().events.dispatch(event);
}
