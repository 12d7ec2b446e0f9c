#pragma once

#include <vector>

#include "Motion.h"
#include "QVScreenDimensions.h"

inline constexpr const char* kAccelerometerControlEvent = "accelerometerControl";

/// A reading and what a control makes of it.
struct AccelerometerControlEvent : AccelerometerEvent {
  explicit AccelerometerControlEvent(const AccelerometerEvent& reading) : AccelerometerEvent(reading) {
    name = kAccelerometerControlEvent;
  }
  double x = 0, y = 0;
  double xGravityTotal = 0, yGravityTotal = 0;
};

/// Turns the tilt of the device into a place in a rectangle, as a ball would roll there, and adds up its shaking.
///
///     control = make<QVAccelerometerControl>({.frequency = 30});
///     control->calibrate();   // how the player holds it now leaves the ball in the middle
///     control->activate();
///
/// The application hears each new place as "accelerometerControl".
class QVAccelerometerControl : public Counted {
 public:
  struct Params {
    double xMin = screenLeft, xMax = screenRight, yMin = screenTop, yMax = screenBottom;
    /// Factors on what is read. In landscape a negative `yAcceleration` lets the place follow the lower edge.
    double xAcceleration = 1, yAcceleration = 1;
    double xGravityOffset = 0, yGravityOffset = 0, xInstantOffset = 0, yInstantOffset = 0;
    double xGravityMin = -0.5, xGravityMax = 0.5, yGravityMin = -0.5, yGravityMax = 0.5;
    double xGravityScale = 2, yGravityScale = 2;  ///< 2 leads from edge to edge between -0.5 and 0.5
    double frequency = 10;                        ///< readings per second, for the whole program
    std::vector<Orientation> suportedOrientations = {Orientation::kPortrait, Orientation::kPortraitUpsideDown};
  };
  explicit QVAccelerometerControl(Params params);

  void activate();
  void deactivate();
  /// Goes back to the middle.
  void initialize();
  /// Takes the last reading as that of a device at rest.
  void calibrate();
  /// One that isn't supported changes nothing.
  void setOrientation(Orientation orientation);

  double x = 0, y = 0;
  double xGravity = 0, yGravity = 0;            ///< within their limits; y leads down the screen
  double xInstant = 0, yInstant = 0;            ///< the last shake
  double xGravityTotal = 0, yGravityTotal = 0;  ///< all of them together

 private:
  /// What is read along one axis of the device.
  struct Pull {
    double gravity = 0, instant = 0;
  };
  void onAccelerate(const AccelerometerEvent& event);
  void onChangeOrientation(const OrientationEvent& event) { setOrientation(event.type); }
  bool isSupported(Orientation orientation) const;

  Params params;
  Pull horizontal, vertical;  // as the last reading had them
  bool isSideways = false;    // the device's y leads across the screen
  double sign = 1;            // -1 when it is held the other way round
};
