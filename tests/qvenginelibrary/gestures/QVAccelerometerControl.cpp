#include "QVAccelerometerControl.h"

#include "LibraryModules.h"
#include "NativeInterface.h"
#include "TestApplication.h"

class AccelerometerControls : public TestApplication {
 protected:
  AccelerometerControls() { addLibraryModules(); }

  /// Holds the device like this and waits for a reading.
  static void tilt(Point gravity, Point instant = {}) {
    app().native.motion->feed(gravity, instant);
    app().advance(110);
  }
  static QVAccelerometerControl::Params board() { return {.xMin = 0, .xMax = 100, .yMin = 0, .yMax = 200}; }
};

TEST_F(AccelerometerControls, TurnTiltIntoAPlace) {
  const auto control = make<QVAccelerometerControl>(board());
  int heard = 0;
  app().events.addListener(kAccelerometerControlEvent, [&](const AccelerometerControlEvent& event) {
    ++heard;
    EXPECT_EQ(event.x, control->x);
    EXPECT_EQ(event.yGravity, control->yGravity);
  });
  tilt({0.25, 0.25});
  EXPECT_EQ(control->x, 50) << "not active yet";
  control->activate();
  tilt({0.25, 0.25}, {2, 1});
  EXPECT_EQ(control->x, 75);
  EXPECT_EQ(control->y, 50);
  tilt({0.25, 0.25}, {1, 1});
  EXPECT_EQ(control->xGravityTotal, 3);
  EXPECT_EQ(control->yGravityTotal, -2);
  tilt({0.4, -0.7});
  EXPECT_EQ(control->xGravity, 0.4);
  EXPECT_EQ(control->y, 200) << "and no further";

  control->calibrate();
  tilt({0.4, -0.7});
  EXPECT_EQ(control->x, 50);
  EXPECT_EQ(control->y, 100);
  control->deactivate();
  const int before = std::exchange(heard, 0);
  EXPECT_GE(before, 4);
  tilt({0, 0});
  EXPECT_EQ(heard, 0);
}

TEST_F(AccelerometerControls, FollowTheOrientationsTheySupport) {
  auto params = board();
  params.suportedOrientations = {Orientation::kPortrait, Orientation::kLandscapeLeft};
  const auto control = make<QVAccelerometerControl>(params);
  control->activate();
  tilt({-0.9, 0.25});
  EXPECT_EQ(control->x, 0) << "landscapeRight is not supported";
  tilt({0.9, 0.25});
  EXPECT_EQ(control->x, 75) << "landscapeLeft is";
  control->deactivate();
  tilt({0, -1});
  control->activate();
  tilt({0.25, -0.1});
  EXPECT_EQ(control->x, 75) << "it was turned back meanwhile";

  params.suportedOrientations.clear();
  EXPECT_THROW(make<QVAccelerometerControl>(params), Error);
}
