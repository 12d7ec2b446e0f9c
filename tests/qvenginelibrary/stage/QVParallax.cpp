#include "QVParallax.h"

#include "LibraryModules.h"
#include "QVStyle.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

struct QVParallaxTest : TestApplication {
  QVParallaxTest() { addLibraryModules(); }

  static ParallaxLayer layer(Point velocityFactor) {
    return {.grid = {.images = {{{.image = [] { return make<Rect>(0, 0, 320, 480); }}}}},
            .velocityFactor = velocityFactor};
  }
  Ref<QVParallax> insert(const ParallaxStyle& style) { return app().stage.insert(QVStyle->newParallax(style)); }
  /// Where a layer lies on the screen; the first one lies on top.
  static Point place(const QVParallax& parallax, std::size_t layer) {
    return parallax.child(parallax.numChildren() + 1 - layer)->localToContent({0, 0});
  }
};

TEST_F(QVParallaxTest, LayersFollowByTheirShare) {
  const auto parallax = insert({.layers = {layer({1, 1}), layer({0.5, 0}), layer({0, 0})}});
  parallax->move(100, 40);
  EXPECT_EQ(place(*parallax, 1), (Point{100, 40}));
  EXPECT_EQ(place(*parallax, 2), (Point{50, 0}));
  EXPECT_EQ(place(*parallax, 3), (Point{0, 0}));
  parallax->setPosition(-100, -40);
  EXPECT_EQ(place(*parallax, 1), (Point{0, 0}));
  EXPECT_EQ(place(*parallax, 2), (Point{0, 0}));
  EXPECT_EQ(place(*parallax, 3), (Point{0, 0}));
}

TEST_F(QVParallaxTest, MovesByItselfInEveryFrame) {
  const auto parallax = insert({.layers = {layer({1, 1})}, .velocity = 3});
  parallax->start();
  for (int frame = 0; frame < 10; ++frame) advance(16);
  EXPECT_EQ(place(*parallax, 1).x, -30);
  parallax->stop();
  advance(100);
  EXPECT_EQ(place(*parallax, 1).x, -30);
}

TEST_F(QVParallaxTest, AnotherPartAppearsWithTheNextMovement) {
  const auto parallax = insert({.layers = {layer({1, 1})}});
  const auto& surface = dynamic_cast<const Group&>(*parallax->child(1));
  EXPECT_GT(surface.numChildren(), 0u);
  parallax->loadPosition(3200, 0);
  EXPECT_EQ(surface.numChildren(), 0u);
  parallax->move(-3200, 0);
  EXPECT_GT(surface.numChildren(), 0u);
}

}  // namespace
