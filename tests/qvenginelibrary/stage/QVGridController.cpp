#include "QVGridController.h"

#include "Allocations.h"
#include "LibraryModules.h"
#include "Screen.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

struct QVGridControllerTest : TestApplication {
  QVGridControllerTest() { addLibraryModules(); }

  /// Of the same size as the screen unless another one is given.
  static GridImage tile(double width = 320, double height = 480) {
    return {.image = [=] { return make<Rect>(0, 0, width, height); }};
  }
  static std::string cells(const QVGridController& grid) {
    std::string places;
    for (const Ref<DisplayObject>& item : grid.items()) {
      const auto cell = grid.indexForPosition(item->x, item->y);
      places += std::to_string(cell.column) + "," + std::to_string(cell.row) + " ";
    }
    return places;
  }

  const Ref<Group> world = app().stage.insert(make<Group>());
};

TEST_F(QVGridControllerTest, BeginsWithWhatIsSeenAndGoesOnAroundIt) {
  const auto grid = make<QVGridController>({.group = world, .images = {{tile()}}});
  EXPECT_EQ(cells(*grid), "1,1 ");
  grid->update();
  EXPECT_EQ(cells(*grid), "1,1 2,1 1,2 2,2 0,1 0,2 1,0 2,0 0,0 ");
  grid->update();
  EXPECT_EQ(grid->items().size(), 9u);
}

TEST_F(QVGridControllerTest, ACornerBesideTheTableWaitsForItsNeighbours) {
  const auto grid = make<QVGridController>({.group = world, .images = {{tile()}, {tile()}, {tile()}}, .loopsY = false});
  world->x = 10;
  world->y = -490;
  for (const bool isThere : {false, true}) {
    grid->update();
    EXPECT_EQ(cells(*grid).find("0,3") != std::string::npos, isThere);
  }
}

TEST_F(QVGridControllerTest, PicturesRepeatOrEnd) {
  const auto endless = make<QVGridController>({.group = world, .images = {{tile(), tile(), tile()}}, .loopsY = false});
  for (const auto& [column, image] : std::map<int, int>{{0, 3}, {-1, 2}, {1, 1}, {4, 1}, {-3, 3}}) {
    EXPECT_EQ(endless->imageIndexForIndex({column, 1})->column, image) << column;
  }
  EXPECT_FALSE(endless->imageIndexForIndex({1, 0}));
  EXPECT_FALSE(endless->imageIndexForIndex({1, 2}));
  EXPECT_FALSE(make<QVGridController>({.group = world})->imageIndexForIndex({1, 1}));
}

TEST_F(QVGridControllerTest, FunctionsSayWhatIsThereWithoutATable) {
  QVGridController::Params params{.group = world,
                                  .getGridDimensions = [] { return QVGridController::Size(2, 1); },
                                  .getImageForCoordinates = [](int, int) { return tile(); },
                                  .width = 100,
                                  .loopsX = false,
                                  .loopsY = false};
  EXPECT_EQ(cells(*make<QVGridController>(params)), "1,1 2,1 ");
  params.images = {{tile()}};
  EXPECT_EQ(cells(*make<QVGridController>(params)), "1,1 ");
}

TEST_F(QVGridControllerTest, AScreenIsCoveredWhereverTheGroupIsMoved) {
  const auto grid = make<QVGridController>({.group = world,
                                            .images = {{tile(70, 50)}},
                                            .width = 70,
                                            .height = 50,
                                            .offsetLeft = 1,
                                            .offsetRight = 1,
                                            .offsetTop = 1,
                                            .offsetBottom = 1});
  grid->update();
  for (int step = 0; step < 400; ++step) {
    world->translate(step < 200 ? 30 : -45, step % 100 < 50 ? -40 : 25);
    const Bounds seen = app().screen.visibleBounds();
    const auto isCovered = [&](Point place) {
      return std::ranges::any_of(grid->items(),
                                 [&](const auto& item) { return item->contentBounds().contains(place); });
    };
    for (const Point corner : seen.corners()) ASSERT_TRUE(isCovered(corner)) << step;
    ASSERT_TRUE(isCovered(seen.centre())) << step;
    ASSERT_LE(grid->items().size(), 9u * 14u);
    grid->update();
  }
}

TEST_F(QVGridControllerTest, NothingIsAllocatedWhileNothingNewAppears) {
  const auto grid = make<QVGridController>({.group = world, .images = {{tile()}}});
  for (int i = 0; i < 3; ++i) grid->update();
  const std::size_t before = allocationCount();
  grid->update();
  EXPECT_EQ(allocationCount(), before);
}

TEST_F(QVGridControllerTest, EmptyCellsKeepTheirPlace) {
  const auto grid =
      make<QVGridController>({.group = world, .images = {{GridImage()}}, .loopsX = false, .loopsY = false});
  EXPECT_EQ(grid->items().size(), 1u);
  world->x = -321;
  grid->update();
  EXPECT_TRUE(grid->items().empty());
  world->x = 0;
  grid->update();
  EXPECT_EQ(grid->items().size(), 1u);
}

TEST_F(QVGridControllerTest, AGroupThatIsGoneGetsNoTiles) {
  const auto grid = make<QVGridController>({.group = world, .images = {{tile()}}});
  world->destroy();
  grid->update();
  EXPECT_EQ(world->numChildren(), 0u);
}

}  // namespace
