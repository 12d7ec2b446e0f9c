#include "LibraryModules.h"
#include "QVScrollList.h"
#include "QVStyle.h"
#include "TestApplication.h"

class StyledLists : public TestApplication {
 protected:
  StyledLists() { addLibraryModules(); }

  static ScrollListParams withItems() {
    return {.numItems = 20, .itemCallback = [](ListPlace) { return make<Rect>(0, 0, 40, 40); }};
  }
  StyleSheet sheet;
};

TEST_F(StyledLists, AreMadeFromStyles) {
  sheet.tableView = {
      {"row", {.orientation = Axis::kX, .maskX = 12, .xOffset = 10, .leftBorder = 5, .rightBorder = 300}},
      {"free", {.orientation = Axis::kY, .disableFocus = true}},
      {"neither", {}}};
  ScrollListParams params = withItems();
  params.xOffset = 99;  // is the style's
  params.centerX = 100;
  const auto row = QVStyle->newTableView("row", params, sheet);
  const auto items = row->getItems();
  EXPECT_EQ(items[0]->contentBounds().centre(), (Point{100, 240}));
  EXPECT_EQ(items[1]->contentBounds().centre(), (Point{150, 240}));
  EXPECT_EQ(row->mask.x, 12);
  row->alignWithMinBorder();
  EXPECT_EQ(items[0]->contentBounds().xMin, 5);
  params.leftBorder = 20;
  const auto ownBorder = QVStyle->newTableView("row", params, sheet);
  ownBorder->alignWithMinBorder();
  EXPECT_EQ(ownBorder->getItems()[0]->contentBounds().xMin, 20);

  const auto free = QVStyle->newTableView("free", withItems(), sheet);
  free->moveGroup(-40);
  EXPECT_EQ(free->getItems()[0]->contentBounds().centre(), (Point{160, 200}));
  EXPECT_EQ(QVStyle->newTableView("neither", withItems(), sheet), nullptr);
}

TEST_F(StyledLists, TakePlaceAndSizesFromTheCaller) {
  sheet.scrollView = {{1, {.top = 70, .scrollHeight = 6000, .topPadding = 9, .hideBackground = true}}};
  const auto view = QVStyle->newScrollView(1, {.top = 30, .height = 200, .scrollHeight = 500, .styleSheet = sheet});
  EXPECT_EQ(view->contentBounds(), (Bounds{0, 30, 320, 230}));
  EXPECT_EQ(view->getContentPosition().y, 9);
  EXPECT_EQ(view->getView()->vertical.scrollSize, 500);
  const auto centred = QVStyle->newScrollView(ScrollViewStyle{.x = 90, .y = 80}, {.width = 60, .height = 40});
  EXPECT_EQ(centred->contentBounds().centre(), (Point{90, 80}));

  struct LevelCell {
    double height = 10;
  };
  sheet.cell = {{"level", Value(LevelCell{.height = 44})}};
  EXPECT_EQ(QVStyle->getCellStyle("level", sheet).get(LevelCell()).height, 44);
}
