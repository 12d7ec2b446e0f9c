/*
 * Feeds made-up sensor readings to the application's Motion and counts the events that reach the
 * program. Time passes only through advance(), so the tests can check how many readings come in a
 * given span, that a shake is reported once, and that the orientation changes only on a clear
 * pull.
 */
#include "Motion.h"

#include "NativeInterface.h"
#include "TestApplication.h"

class Motions : public TestApplication {
 protected:
  Motions() {
    application->events.addListener("accelerometer", [this](const AccelerometerEvent& event) {
      ++readings;
      lastShake = event.xInstant;
    });
    application->events.addListener(
        "orientation", [this](const OrientationEvent& event) { turns += std::string(nameOf(event.type)) + " "; });
  }
  Motion& motion() { return *application->native.motion; }

  int readings = 0;
  double lastShake = 0;
  std::string turns;
};

TEST_F(Motions, ReadingsComeAsOftenAsWasAskedFor) {
  motion().setFrequency(10);
  advance(1000);
  EXPECT_EQ(readings, 0) << "nobody has felt anything yet";
  motion().feed({0.2, -0.5}, {3, 0});
  advance(20);
  EXPECT_EQ(readings, 1);
  EXPECT_EQ(lastShake, 3);
  advance(980);
  EXPECT_NEAR(readings, 10, 1);
  EXPECT_EQ(lastShake, 0) << "a shake is felt once";
  readings = 0;
  motion().setFrequency(1e9);
  // Ten frames of 10 milliseconds give ten readings, however high the frequency.
  advance(100, 10);
  EXPECT_EQ(readings, 10) << "once a frame";
  // Zero turns the readings off.
  motion().setFrequency(0);
  advance(100);
  EXPECT_EQ(readings, 10);
}

TEST_F(Motions, TheLowestEdgeTellsTheOrientation) {
  EXPECT_EQ(motion().orientation(), Orientation::kPortrait);
  // A pull on a corner or one that is almost flat is no clear answer, so the orientation before it
  // stays. The six pulls therefore cause only four changes.
  const struct {
    Point pull;
    Orientation expected;
  } kCases[] = {{{1, 0}, Orientation::kLandscapeLeft},       {{0.7, -0.7}, Orientation::kLandscapeLeft},  // on a corner
                {{0.05, -0.3}, Orientation::kLandscapeLeft},                                              // almost flat
                {{0.3, -0.9}, Orientation::kPortrait},       {{-0.9, 0.1}, Orientation::kLandscapeRight},
                {{0, 0.6}, Orientation::kPortraitUpsideDown}};
  for (const auto& [pull, expected] : kCases) {
    motion().feed(pull);
    advance(20);
    EXPECT_EQ(motion().orientation(), expected) << pull.x << " " << pull.y;
  }
  EXPECT_EQ(turns, "landscapeLeft portrait landscapeRight portraitUpsideDown ");
}

TEST_F(Motions, ADeviceWithoutASensorIsSilent) {
  Motion real(false);
  real.setFrequency(60);
  advance(100);
  real.update();
  EXPECT_EQ(readings, 0);
}
