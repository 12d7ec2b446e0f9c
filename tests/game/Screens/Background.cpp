#include "Background.h"

#include <gtest/gtest.h>

#include "GameModules.h"
#include "LibraryModules.h"
#include "PictureComparison.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

using enum BreathingDirection;

struct BackgroundTest : TestApplication {
  BackgroundTest() {
    addLibraryModules();
    addGameModules();
  }
  static Ref<Background> insertBackground(const Background::Params& params = {}) {
    return app().stage.insert(newBackground(ColorTheme::kGreen, params));
  }
  static TiledImage& patternOf(const Background& background) {
    return *static_cast<TiledImage*>(static_cast<Group*>(background.child(5))->child(2));
  }
  static void expectPhase(const Ref<Background>& background, double xScale, BreathingDirection direction) {
    EXPECT_NEAR(background->phase().xScale, xScale, 1e-4);  // a frame may be late
    EXPECT_EQ(background->phase().direction, direction);
  }
};

TEST_F(BackgroundTest, BreathesInTwoSecondsAndOutInTwo) {
  const auto background = insertBackground();
  background->gameObject_start();
  expectPhase(background, 1, kIn);
  advance(1000);
  expectPhase(background, 1.1, kIn);
  advance(1000);
  expectPhase(background, 1.2, kOut);
  advance(2001);
  expectPhase(background, 1, kIn);

  advance(500);
  background->gameObject_pause();
  const double held = background->phase().xScale;
  advance(3000);
  expectPhase(background, held, kIn);
  background->gameObject_resume();
  advance(1520);
  expectPhase(background, 1.2, kOut);
}

TEST_F(BackgroundTest, GoesOnFromTheBreathOfTheLastOne) {
  const struct {
    BreathingPhase start;
    double end;
    BreathingDirection next;
  } kCases[] = {{{1.05, kIn}, 1.2, kOut}, {{1.15, kOut}, 1, kIn}};
  for (const auto& [start, end, next] : kCases) {
    const auto older = insertBackground(), newer = insertBackground();
    older->gameObject_start();
    older->startAnimation(start);
    newer->gameObject_start();
    expectPhase(newer, start.xScale, start.direction);
    advance(1900);
    EXPECT_EQ(newer->phase().direction, start.direction);
    EXPECT_EQ(newer->phase().xScale, older->phase().xScale);
    advance(101);
    expectPhase(newer, end, next);
    expectPhase(older, end, next);
    older->gameObject_stop();
    newer->gameObject_stop();
  }
  // Nobody answers any more.
  const auto last = insertBackground();
  last->gameObject_start();
  expectPhase(last, 1, kIn);
}

TEST_F(BackgroundTest, CornersBreatheWhenToldTo) {
  const auto background = insertBackground({.insertTopCorners = true});
  const auto cornerScale = [&] { return background->child(background->numChildren())->yScale; };
  background->gameObject_start();
  advance(4000);
  EXPECT_EQ(cornerScale(), 1);
  background->startCornersAnimation();
  advance(4000);
  EXPECT_NEAR(cornerScale(), 0.8, 1e-4);
  advance(4000);
  EXPECT_NEAR(cornerScale(), 1, 1e-4);
}

TEST_F(BackgroundTest, PatternAndBordersReachTheEdges) {
  for (const auto& [width, height] : {std::pair(320, 960), std::pair(360, 480), std::pair(700, 100)}) {
    const auto background = insertBackground({.x = 0, .y = 0, .width = double(width), .height = double(height)});
    const Bounds bounds = background->contentBounds();  // of all parts together
    EXPECT_NEAR(bounds.xMin, -width / 2.0, 1e-6);
    EXPECT_NEAR(bounds.xMax, width / 2.0, 1e-6);
    const Bounds pattern = patternOf(*background).contentBounds();
    EXPECT_NEAR(pattern.width(), width, 1e-6);
    EXPECT_NEAR(pattern.height(), height, 1e-6);
    EXPECT_NEAR(pattern.centre().x, 0, 1e-6);
    EXPECT_NEAR(pattern.centre().y, 0, 1e-6);
    background->destroy();
  }
}

TEST_F(BackgroundTest, BubblesAreRoundOnPhonesOfAnyLength) {
  for (const double height : {480, 568, 640, 693, 711}) {
    const auto background = insertBackground({.width = 320, .height = height});
    const Bounds bubble = patternOf(*background).images.front()->contentBounds();
    EXPECT_NEAR(std::log(bubble.width() / bubble.height()), 0, std::log(1.13)) << height;
    background->destroy();
  }
}

TEST_F(BackgroundTest, HidesWhatLiesBehindIt) {
  const auto behind = app().stage.insert(make<Rect>(160, 240, 320, 480));
  insertBackground();
  for (const double x : {31.5, 32.5, 33.5, 286.5, 287.5, 288.5}) {  // where the borders lie over the middle
    behind->fill = Colour(0.0);
    const Colour overBlack = colourAt(x, 240);
    behind->fill = Colour(1.0);
    EXPECT_EQ(colourAt(x, 240), overBlack) << x;
  }
}

}  // namespace
