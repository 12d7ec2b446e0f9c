// The curves of all motion.
#include "Easing.h"

#include <gtest/gtest.h>

namespace {

constexpr double kClose = 1e-6;

const struct {
  const char* name;
  const Easing& easing;
} kCurves[] = {
    {"in quad", Easing::kInQuad},       {"out quad", Easing::kOutQuad},       {"in-out quad", Easing::kInOutQuad},
    {"in cubic", Easing::kInCubic},     {"out cubic", Easing::kOutCubic},     {"in-out cubic", Easing::kInOutCubic},
    {"in quart", Easing::kInQuart},     {"out quart", Easing::kOutQuart},     {"in-out quart", Easing::kInOutQuart},
    {"in quint", Easing::kInQuint},     {"out quint", Easing::kOutQuint},     {"in-out quint", Easing::kInOutQuint},
    {"in expo", Easing::kInExpo},       {"out expo", Easing::kOutExpo},       {"in-out expo", Easing::kInOutExpo},
    {"in sine", Easing::kInSine},       {"out sine", Easing::kOutSine},       {"in-out sine", Easing::kInOutSine},
    {"in circ", Easing::kInCirc},       {"out circ", Easing::kOutCirc},       {"in-out circ", Easing::kInOutCirc},
    {"in elastic", Easing::kInElastic}, {"out elastic", Easing::kOutElastic}, {"in-out elastic", Easing::kInOutElastic},
    {"in back", Easing::kInBack},       {"out back", Easing::kOutBack},       {"in-out back", Easing::kInOutBack},
    {"in bounce", Easing::kInBounce},   {"out bounce", Easing::kOutBounce},   {"in-out bounce", Easing::kInOutBounce},
    {"linear", Easing::kLinear}};

}  // namespace

TEST(Easing, PassesThroughItsKnownPoints) {
  const struct {
    const Easing& easing;
    double elapsed, value;
  } kPoints[] = {
      {Easing::kLinear, 500, 0.5},          {Easing::kInQuad, 500, 0.25},          {Easing::kOutQuad, 500, 0.75},
      {Easing::kInOutQuad, 250, 0.125},     {Easing::kInCubic, 500, 0.125},        {Easing::kOutCubic, 500, 0.875},
      {Easing::kInQuart, 500, 0.0625},      {Easing::kOutQuint, 500, 0.96875},     {Easing::kInExpo, 500, 0.03125},
      {Easing::kOutExpo, 500, 0.96875},     {Easing::kInSine, 500, 0.2928932188},  {Easing::kInCirc, 600, 0.2},
      {Easing::kInBack, 500, -0.0876975},   {Easing::kOutBack, 500, 1.0876975},    {Easing::kOutElastic, 100, 1.25},
      {Easing::kOutElastic, 500, 1.015625}, {Easing::kInOutElastic, 500, 0.5},     {Easing::kOutBounce, 500, 0.765625},
      {Easing::kOutBounce, 800, 0.94},      {Easing::kOutBounce, 950, 0.98453125}, {Easing::kInBounce, 500, 0.234375}};
  for (const auto& [easing, elapsed, value] : kPoints) {
    EXPECT_NEAR(easing(elapsed, 1000, 0, 1), value, kClose) << "at " << elapsed;
  }
  EXPECT_EQ(Easing(), Easing::kLinear);
}

TEST(Easing, LeadsFromStartToEndAndMirrorsNegativeChanges) {
  for (const auto& [name, easing] : kCurves) {
    EXPECT_NEAR(easing(0, 700, 10, 5), 10, kClose) << name;
    EXPECT_NEAR(easing(700, 700, 10, 5), 15, kClose) << name;
    for (double elapsed = 0; elapsed <= 700; elapsed += 35) {
      EXPECT_NEAR(easing(elapsed, 700, 10, -5) - 10, 10 - easing(elapsed, 700, 10, 5), kClose) << name;
      EXPECT_EQ(easing(elapsed, 700, 10, 0), 10) << name;
    }
  }
  EXPECT_EQ(Easing::kInExpo(0, 1000, 3, 1), 3);
}

TEST(Easing, HasAMirrorAlsoWhenItWasMadeByHand) {
  EXPECT_EQ(Easing::kLinear.mirror(), Easing::kLinear);
  EXPECT_EQ(Easing::kInOutBack.mirror(), Easing::kInOutBack);
  EXPECT_EQ(Easing::kInQuad.mirror(), Easing::kOutQuad);
  EXPECT_EQ(Easing::kOutQuad.mirror(), Easing::kInQuad);

  const Easing slow = [](double elapsed, double duration, double start, double change) {
    return Easing::kInCubic(elapsed, duration, start, change);
  };
  for (double elapsed = 0; elapsed <= 700; elapsed += 35) {
    EXPECT_EQ(slow(elapsed, 700, 10, 5), Easing::kInCubic(elapsed, 700, 10, 5));
    EXPECT_NEAR(slow.mirror()(elapsed, 700, 10, 5), Easing::kOutCubic(elapsed, 700, 10, 5), kClose);
  }
}
