#include "QVAccelerometerControl.h"

#include <algorithm>
#include <utility>

#include "Application.h"
#include "NativeInterface.h"

namespace {

double placeBetween(double lowest, double highest, double pull) {
  return std::clamp((highest + lowest + pull * (highest - lowest)) / 2, lowest, highest);
}

}  // namespace

QVAccelerometerControl::QVAccelerometerControl(Params chosen) : params(std::move(chosen)) {
  check(!params.suportedOrientations.empty(),
        "ERROR : GameControl : addAccelerometerControl - Suported orientations is empty!");
  const Orientation held = app().native.motion->orientation();
  setOrientation(isSupported(held) ? held : params.suportedOrientations.front());
  initialize();
  app().native.motion->setFrequency(params.frequency);
}

void QVAccelerometerControl::activate() {
  setOrientation(app().native.motion->orientation());  // it may have been turned meanwhile
  app().events.addListener("accelerometer", *this, &QVAccelerometerControl::onAccelerate);
  app().events.addListener("orientation", *this, &QVAccelerometerControl::onChangeOrientation);
}

void QVAccelerometerControl::deactivate() {
  app().events.removeListener("accelerometer", *this, &QVAccelerometerControl::onAccelerate);
  app().events.removeListener("orientation", *this, &QVAccelerometerControl::onChangeOrientation);
}

void QVAccelerometerControl::initialize() {
  x = (params.xMin + params.xMax) / 2;
  y = (params.yMin + params.yMax) / 2;
}

void QVAccelerometerControl::calibrate() {
  params.xGravityOffset = -horizontal.gravity;
  params.yGravityOffset = -vertical.gravity;
  params.xInstantOffset = -horizontal.instant;
  params.yInstantOffset = -vertical.instant;
}

bool QVAccelerometerControl::isSupported(Orientation orientation) const {
  return std::ranges::find(params.suportedOrientations, orientation) != params.suportedOrientations.end();
}

void QVAccelerometerControl::setOrientation(Orientation orientation) {
  if (!isSupported(orientation)) return;
  isSideways = orientation == Orientation::kLandscapeLeft || orientation == Orientation::kLandscapeRight;
  sign = orientation == Orientation::kPortrait || orientation == Orientation::kLandscapeLeft ? 1 : -1;
}

void QVAccelerometerControl::onAccelerate(const AccelerometerEvent& event) {
  horizontal = {event.xGravity, event.xInstant};
  vertical = {event.yGravity, event.yInstant};
  if (isSideways) std::swap(horizontal, vertical);

  const double right = sign * params.xAcceleration, down = -sign * params.yAcceleration;
  xGravity = std::clamp(right * (horizontal.gravity + params.xGravityOffset), params.xGravityMin, params.xGravityMax);
  yGravity = std::clamp(down * (vertical.gravity + params.yGravityOffset), params.yGravityMin, params.yGravityMax);
  xInstant = right * (horizontal.instant + params.xInstantOffset);
  yInstant = down * (vertical.instant + params.yInstantOffset);
  xGravityTotal += xInstant;
  yGravityTotal += yInstant;
  x = placeBetween(params.xMin, params.xMax, params.xGravityScale * xGravity);
  y = placeBetween(params.yMin, params.yMax, params.yGravityScale * yGravity);

  AccelerometerControlEvent moved(event);
  moved.xGravity = xGravity;
  moved.yGravity = yGravity;
  moved.xInstant = xInstant;
  moved.yInstant = yInstant;
  moved.xGravityTotal = xGravityTotal;
  moved.yGravityTotal = yGravityTotal;
  moved.x = x;
  moved.y = y;
  app().events.dispatch(moved);
}
