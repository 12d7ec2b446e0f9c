#include "QVLifeBar.h"

#include <cmath>

#include "BarTest.h"

namespace {

struct QVLifeBarTest : BarTest {
  static constexpr double kWidth = 100;

  QVLifeBar::Params segments(std::size_t count) {
    return {.fillImages = std::vector(count, picture(kWidth, 10)), .mask = "", .barValue = 100};
  }
  /// How full each segment of a bar is that fills to the right.
  static std::vector<double> fractions(const QVLifeBar& bar) {
    std::vector<double> all;
    for (const Ref<Image>& fill : bar.fillImages) all.push_back(1 + fill->x / kWidth);
    return all;
  }
};
using Fractions = std::vector<double>;

TEST_F(QVLifeBarTest, ValuesFillOneSegmentAfterTheOther) {
  const auto bar = show<QVLifeBar>(segments(3));
  const std::pair<double, Fractions> cases[] = {
      {250, {1, 1, 0.5}}, {200, {1, 1, 0}}, {50, {0.5, 0, 0}}, {0, {0, 0, 0}}, {900, {1, 1, 1}}, {-20, {0, 0, 0}},
  };
  for (const auto& [value, shown] : cases) {
    int calls = 0;
    bar->setValue(value, false, [&] { ++calls; });
    EXPECT_EQ(fractions(*bar), shown) << value;
    EXPECT_EQ(bar->value(), value);
    EXPECT_EQ(calls, 1);
  }
  QVLifeBar::Params worthless = segments(1);
  worthless.barValue = 0;
  worthless.initialValue = 70;
  EXPECT_EQ(fractions(*show<QVLifeBar>(worthless)), Fractions{0});
}

TEST_F(QVLifeBarTest, ChangesGoStepByStep) {
  QVLifeBar::Params params = segments(3);
  params.initialValue = 50;
  const auto bar = show<QVLifeBar>(params);
  bool hasArrived = false;
  bar->setValue(250, true, [&] { hasArrived = true; });
  advance(25, 5);
  EXPECT_EQ(fractions(*bar), (Fractions{0.75, 0, 0}));
  advance(35 + 40, 5);  // a step begins with the frame after the last one
  EXPECT_DOUBLE_EQ(fractions(*bar)[0], 1);
  EXPECT_GT(fractions(*bar)[1], 0.3);
  EXPECT_EQ(fractions(*bar)[2], 0);
  EXPECT_FALSE(hasArrived);
  advance(150, 5);
  EXPECT_EQ(fractions(*bar), (Fractions{1, 1, 0.5}));
  EXPECT_TRUE(hasArrived);

  bar->setValue(50, true);
  advance(30, 5);
  EXPECT_LT(fractions(*bar)[2], 0.5);
  EXPECT_EQ(fractions(*bar)[1], 1);
  advance(300, 5);
  EXPECT_EQ(fractions(*bar), (Fractions{0.5, 0, 0}));
}

TEST_F(QVLifeBarTest, EveryAnimationReachesItsTargetInItsTime) {
  const auto scale = [](const QVLifeBar& bar) { return bar.fillImages[0]->xScale; };
  const struct {
    LifeBarAnimation animation;
    double speed, time;
    std::function<double(const QVLifeBar&)> shown;
    double target;
  } cases[] = {
      {LifeBarAnimation::kLifeBarAnimationMove, 1, 50, [](auto& bar) { return bar.fillImages[0]->x; }, -50},
      {LifeBarAnimation::kLifeBarAnimationMove, 0, 200, [](auto& bar) { return bar.fillImages[0]->x; }, -50},
      {LifeBarAnimation::kLifeBarAnimationMoveMask, 1, 50, [](auto& bar) { return bar.fillGroup->mask.x; }, -50},
      {LifeBarAnimation::kLifeBarAnimationRotate, 0.5, 90, [](auto& bar) { return bar.fillImages[0]->rotation; }, 45},
      {LifeBarAnimation::kLifeBarAnimationScaleFill, 0.005, 100, scale, 0.5},
      {LifeBarAnimation::kLifeBarAnimationScaleFill, 0, 200, scale, 0.5},
      {LifeBarAnimation::kLifeBarAnimationScaleMask, 0, 200, [](auto& bar) { return bar.fillGroup->mask.xScale; }, 0.5},
  };
  for (const auto& [animation, speed, time, shown, target] : cases) {
    SCOPED_TRACE(nameOf(animation));
    QVLifeBar::Params params = segments(1);
    params.speed = speed;
    params.animation = animation;
    params.finalAngle = 90;
    const auto bar = show<QVLifeBar>(params);
    bool hasArrived = false;
    bar->setValue(50, true, [&] { hasArrived = true; });
    advance(time - 5, 5);
    EXPECT_FALSE(hasArrived);
    advance(10, 5);
    EXPECT_TRUE(hasArrived);
    EXPECT_DOUBLE_EQ(shown(*bar), target);
    EXPECT_EQ(bar->fillImages[0]->yScale, 1);  // it fills along the other axis
  }
}

TEST_F(QVLifeBarTest, InsetsAndOrientationSetTheWay) {
  QVLifeBar::Params params = segments(1);
  params.fillInset = {.left = 5, .top = 3, .right = 7, .bottom = 2};
  params.orientation = {-1, 1};
  const BarTravel way = show<QVLifeBar>(params)->travel;
  EXPECT_EQ((std::array{way.initialX, way.finalX, way.initialY, way.finalY}), (std::array<double, 4>{105, -7, -7, -2}));
}

TEST_F(QVLifeBarTest, StopsHalfWayAndGoesOnFromThere) {
  const auto bar = show<QVLifeBar>(segments(2));
  bar->setValue(200, true, [] { FAIL() << "it was stopped"; });
  advance(50, 5);
  bar->pause();
  advance(500);
  bar->resume();
  advance(10, 5);
  const double reached = fractions(*bar)[0];
  EXPECT_GT(reached, 0.5);
  EXPECT_LT(reached, 0.7);
  bar->stop();
  advance(500);
  EXPECT_EQ(fractions(*bar)[0], reached);
  bar->setValue(100, true);
  advance(500);
  EXPECT_EQ(fractions(*bar), (Fractions{1, 0}));
}

TEST_F(QVLifeBarTest, CanBeRemovedInItsOwnCallback) {
  for (const bool animated : {false, true}) {
    auto bar = show<QVLifeBar>(segments(2));
    const Weak<QVLifeBar> watched(bar);
    int calls = 0;
    const Callback<> remove = [&] {
      ++calls;
      watched->destroy();
    };
    bar->setValue(150, true);
    QVLifeBar& shown = *bar;
    bar = nullptr;
    shown.setValue(150, animated, remove);
    advance(1000);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(watched);
  }
  EXPECT_EQ(takePrinted(), "");
}

TEST_F(QVLifeBarTest, TakesAnAnimationOfOnesOwn) {
  QVLifeBar::Params params = segments(2);
  std::vector<std::pair<std::size_t, double>> steps;
  params.animation = [&](QVLifeBar&, std::size_t segment, double fraction, bool, const Callback<>& onComplete) {
    steps.emplace_back(segment, fraction);
    onComplete();
  };
  const auto bar = show<QVLifeBar>(params);
  steps.clear();
  bar->setValue(150, true);
  EXPECT_EQ(steps, (std::vector<std::pair<std::size_t, double>>{{0, 1}, {1, 0.5}}));
}

TEST_F(QVLifeBarTest, LabelCountsToTheValue) {
  QVLifeBar::Params params = segments(3);
  params.totalValue = 300;
  params.labelStyle = TextStyle{.size = 12};
  const auto bar = show<LabeledLifeBar>(params);
  EXPECT_EQ(bar->label->text(), "0/300");
  bar->setValue(120);
  EXPECT_EQ(bar->label->text(), "120/300");
  bar->setValue(270, true);
  advance(50, 10);
  EXPECT_GT(bar->label->value(), 150);
  EXPECT_LT(bar->label->value(), 250);
  bar->stop();
  const std::string stopped = bar->label->text();
  advance(500);
  EXPECT_EQ(bar->label->text(), stopped);
  bar->setValue(300, true);
  advance(500);
  EXPECT_EQ(bar->label->text(), "300/300");
}

}  // namespace
