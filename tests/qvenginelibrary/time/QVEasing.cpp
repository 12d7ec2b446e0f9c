#include "QVEasing.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "QVTransitionImproved.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

using namespace QVEasing;

/// What a curve gives at the start, at each quarter and at the end of a second, on the way from 100 to 110.
std::vector<double> played(const Easing& easing) {
  std::vector<double> values;
  for (const double elapsed : {0, 250, 500, 750, 1000}) values.push_back(easing(elapsed, 1000, 100, 10));
  return values;
}

}  // namespace

TEST(QVEasing, MakesCurvesOutOfOthers) {
  const Easing linear = Easing::kLinear, slow = Easing::kInQuad;
  const struct {
    const char* name;
    Easing easing;
    std::vector<double> values;
  } kCases[] = {
      {"continuous loop", continuousLoop, {100, 105, 110, 105, 100}},
      {"constant from", constantFrom, {100, 100, 100, 100, 100}},
      {"constant", constant(3), {3, 3, 3, 3, 3}},
      {"no points", bezier1D({}), {100, 100, 100, 100, 100}},
      {"straight", bezier1D({0, 1}), {100, 102.5, 105, 107.5, 110}},
      {"quadratic", bezier1D({0, 0, 1}), {100, 100.625, 102.5, 105.625, 110}},
      {"cubic", bezier1D({0, 1, 0, 1}), {100, 104.375, 105, 105.625, 110}},
      {"loop", loopEasing(slow), {100, 102.5, 110, 102.5, 100}},
      {"phase", phaseEasing(linear, -250), {107.5, 100, 102.5, 105, 107.5}},
      {"phase by a fraction", phaseFracEasing(linear, 1.25), {102.5, 105, 107.5, 100, 102.5}},
      {"reversed", reverseEasing(slow), {110, 105.625, 102.5, 100.625, 100}},
      {"mirrored", mirrorEasing(slow), {110, 109.375, 107.5, 104.375, 100}},
      {"linear stretch", chopEasing(linear, 0.25, 0.75), {100, 102.5, 105, 107.5, 110}},
      {"stretch", chopEasing(slow, 0.5, 1), {100, 101.875, 100 + 12.5 / 3, 100 + 20.625 / 3, 110}},
      {"stretch that leads nowhere", chopEasing(constant(7), 0.25, 0.75), {7, 7, 7, 7, 7}},
      {"zigzag", zigZagEasings(slow, linear), {100, 102.5, 110, 105, 100}},
      {"one after the other", concatEasingsFrac(linear, slow, 0.25), {100, 110, 100 + 10. / 9, 100 + 40. / 9, 110}},
      {"no time for the first", concatEasingsFrac(linear, slow, 0), {100, 100.625, 102.5, 105.625, 110}},
      {"no time for the second", concatEasingsFrac(slow, linear, 1), {100, 100.625, 102.5, 105.625, 110}},
  };
  for (const auto& [name, easing, values] : kCases) {
    EXPECT_THAT(played(easing), testing::Pointwise(testing::DoubleNear(1e-9), values)) << name;
  }
}

TEST(QVEasing, AStretchMeasuredOnceGivesNumbers) {
  const auto stretch = chopEasing1D(Easing::kInQuad, 0.5, 1, 1000, 0, 30);
  EXPECT_NEAR(stretch(0, 1000), 0, 1e-9);
  EXPECT_NEAR(stretch(500, 1000), 12.5, 1e-9);
  EXPECT_NEAR(stretch(1000, 1000), 30, 1e-9);
  EXPECT_EQ(chopEasing1D(constant(7), 0, 1, 1000, 0, 30)(400, 1000), 7);
}

struct CombinedCurves : TestApplication {
  CombinedCurves() { addLibraryModules(); }
};

TEST_F(CombinedCurves, DriveBothKindsOfTweens) {
  const Easing there = loopEasing(concatEasingsFrac(Easing::kOutQuad, constant(50)));
  const auto first = app().stage.insert(make<Rect>(0, 0, 10, 10)),
             second = app().stage.insert(make<Rect>(0, 0, 10, 10));
  app().transitions.to(*first, {.x = 100, .time = 1000, .transition = there});
  QVTransitionImproved->to(*second, {.x = 100, .time = 1000, .transition = there, .loopCount = 1});
  advance(125, 5);
  EXPECT_NEAR(first->x, 75, 0.001);
  EXPECT_NEAR(second->x, 75, 0.001);
  advance(300, 5);
  EXPECT_EQ(first->x, 50);
  EXPECT_EQ(second->x, 50);
}
