#include "QVLoadingBar.h"

#include "BarTest.h"

namespace {

struct QVLoadingBarTest : BarTest {
  static constexpr double kWidth = 100;
  QVLoadingBar::FillParams fill(double speed) { return {.image = picture(kWidth, 10), .speed = speed}; }
};

TEST_F(QVLoadingBarTest, ValuesBecomeFractions) {
  const struct {
    double minValue, maxValue, value, percent;
  } cases[] = {{0, 100, 50, 0.5}, {0, 100, 150, 1.5}, {0, 100, -50, 0.5}, {100, 0, 100, 0}, {100, 0, 0, 1}};
  for (const auto& [minValue, maxValue, value, percent] : cases) {
    const auto bar = show<QVLoadingBar>({.fillImages = {fill(1)}, .minValue = minValue, .maxValue = maxValue});
    int calls = 0;
    bar->setValue(value, false, [&] { ++calls; });
    EXPECT_EQ(bar->percent(), percent);
    EXPECT_DOUBLE_EQ(bar->fillImages[0].image->x, (percent - 1) * kWidth);
    EXPECT_EQ(calls, 1);
  }
  const auto empty = show<QVLoadingBar>({.fillImages = {fill(1)}, .minValue = 5, .maxValue = 5});
  empty->setValue(5, true, [] { FAIL() << "there is nothing to reach"; });
  EXPECT_EQ(empty->value(), 0);
  EXPECT_EQ(empty->fillImages[0].image->x, -kWidth);
}

TEST_F(QVLoadingBarTest, FillsRaceAndTheLastOneCompletes) {
  const auto bar = show<QVLoadingBar>({.fillImages = {fill(1), fill(2), fill(0)}});
  const auto place = [&](std::size_t i) { return bar->fillImages[i].image->x; };
  int calls = 0;
  bar->setValue(100, true, [&] { ++calls; });
  EXPECT_EQ(place(2), 0);  // one without a speed is there at once
  advance(55, 5);
  EXPECT_EQ(place(1), 0);
  EXPECT_LT(place(0), -40);
  advance(40, 5);
  EXPECT_EQ(calls, 0);
  advance(10, 5);
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(place(0), 0);
}

TEST_F(QVLoadingBarTest, ScalesAndInsetsFollowTheOrientation) {
  const auto bar = show<QVLoadingBar>({.fillImages = {fill(1)},
                                       .fillInsetLeft = 5,
                                       .fillInsetRight = 7,
                                       .orientation = {-1, 0},
                                       .animation = LoadingBarAnimation::kLoadingBarAnimationScale});
  const auto& [image, speed, animation, place, scale] = bar->fillImages[0];
  EXPECT_EQ((std::pair{place.initialX, place.finalX}), (std::pair{95.0, 7.0}));
  EXPECT_EQ(image->xScale, 1);
  bool hasArrived = false;
  bar->setValue(100, true, [&] { hasArrived = true; });
  advance(95, 5);
  EXPECT_FALSE(hasArrived);
  advance(10, 5);
  EXPECT_TRUE(hasArrived);
  EXPECT_EQ(image->xScale, 0.001);
  EXPECT_EQ(image->yScale, 1);
}

TEST_F(QVLoadingBarTest, CanBeStoppedStartedAgainAndRemovedInItsOwnCallback) {
  auto bar = show<QVLoadingBar>({.fillImages = {fill(1), fill(2)}});
  const Weak<QVLoadingBar> watched(bar);
  bar->setValue(100, true, [] { FAIL() << "it was stopped"; });
  advance(20, 5);
  bar->stop();
  bar->setValue(50, true, [&] { watched->destroy(); });
  bar = nullptr;
  advance(500);
  EXPECT_FALSE(watched);
  EXPECT_EQ(takePrinted(), "");
}

}  // namespace
