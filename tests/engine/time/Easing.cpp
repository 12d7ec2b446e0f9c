// The curves of all motion.
#include "Easing.h"

#include <gtest/gtest.h>

namespace {

constexpr double kClose = 1e-6;
constexpr const char* kFamilies[] = {"Quad", "Cubic", "Quart",   "Quint", "Expo",
                                     "Sine", "Circ",  "Elastic", "Back",  "Bounce"};

std::vector<std::string> allNames() {
  std::vector<std::string> names = {"linear"};
  for (const std::string family : kFamilies) {
    for (const std::string direction : {"in", "out", "inOut"}) names.push_back(direction + family);
  }
  return names;
}

}  // namespace

TEST(Easing, PassesThroughItsKnownPoints) {
  const struct {
    const char* name;
    double elapsed, value;
  } kPoints[] = {{"linear", 500, 0.5},          {"inQuad", 500, 0.25},          {"outQuad", 500, 0.75},
                 {"inOutQuad", 250, 0.125},     {"inCubic", 500, 0.125},        {"outCubic", 500, 0.875},
                 {"inQuart", 500, 0.0625},      {"outQuint", 500, 0.96875},     {"inExpo", 500, 0.03125},
                 {"outExpo", 500, 0.96875},     {"inSine", 500, 0.2928932188},  {"inCirc", 600, 0.2},
                 {"inBack", 500, -0.0876975},   {"outBack", 500, 1.0876975},    {"outElastic", 100, 1.25},
                 {"outElastic", 500, 1.015625}, {"inOutElastic", 500, 0.5},     {"outBounce", 500, 0.765625},
                 {"outBounce", 800, 0.94},      {"outBounce", 950, 0.98453125}, {"inBounce", 500, 0.234375}};
  for (const auto& [name, elapsed, value] : kPoints) {
    EXPECT_NEAR(easingNamed(name)(elapsed, 1000, 0, 1), value, kClose) << name << " at " << elapsed;
  }
}

TEST(Easing, LeadsFromStartToEndAndMirrorsNegativeChanges) {
  for (const std::string& name : allNames()) {
    const Easing easing = easingNamed(name);
    EXPECT_EQ(easing == Easing::kLinear, name == "linear") << name;
    EXPECT_NEAR(easing(0, 700, 10, 5), 10, kClose) << name;
    EXPECT_NEAR(easing(700, 700, 10, 5), 15, kClose) << name;
    for (double elapsed = 0; elapsed <= 700; elapsed += 35) {
      EXPECT_NEAR(easing(elapsed, 700, 10, -5) - 10, 10 - easing(elapsed, 700, 10, 5), kClose) << name;
      EXPECT_EQ(easing(elapsed, 700, 10, 0), 10) << name;
    }
  }
  EXPECT_EQ(easingNamed("inExpo")(0, 1000, 3, 1), 3);
  EXPECT_EQ(easingNamed("InQuad"), Easing::kLinear);
  EXPECT_EQ(easingNamed("outInQuad"), Easing());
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
