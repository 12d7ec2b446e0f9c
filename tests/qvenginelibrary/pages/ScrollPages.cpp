#include "ScrollPages.h"

#include <algorithm>

#include "LibraryModules.h"
#include "TestApplication.h"

namespace {

constexpr double kLine = 24;
/// So that the middle of the second line is at 36.
double middleOf(std::size_t line) { return kLine * static_cast<double>(line) - kLine / 2; }

}  // namespace

class Pages : public TestApplication {
 protected:
  Pages() { addLibraryModules(); }

  /// Shows lines of 24 units, one page each, from (100, 240) on.
  template <class Controller>
  Ref<ScrollPages<Controller>> show(typename Controller::Params controller, std::size_t count = 10) {
    auto pages = make<ScrollPages<Controller>>(
        {.model = {.maxLimitedSize = 80, .minScrollableSize = -60, .maxScrollableSize = 70},
         .controller = std::move(controller)});
    for (std::size_t i = 0; i < count; ++i) pages->model->insertBuilder(newBuilder({80, kLine}));
    app().stage.insert(pages);
    pages->x = 100;
    pages->y = 240;
    return pages;
  }
  static Ref<PageBuilder> newBuilder(Point size) {
    return make<PageBuilder>(size, [size] { return make<Rect>(0, 0, size.x, size.y); });
  }

  /// A finger goes so far in each frame, and is lifted after the last one.
  void drag(std::initializer_list<double> steps, bool isLifted = true) {
    Point place{140, 260};
    app().touches.feed(TouchPhase::kBegan, place);
    for (const double step : steps) {
      place.y += step;
      app().touches.feed(TouchPhase::kMoved, place);
      advance(kFrame);
    }
    if (isLifted) app().touches.feed(TouchPhase::kEnded, place);
  }
  static constexpr double kFrame = 1000.0 / 60;
};

// --- the model ------------------------------------------------------------------------------------------------------

TEST_F(Pages, ArePackedIntoLines) {
  const struct {
    std::vector<Point> pages;
    double room;
    std::vector<std::size_t> lines;  // of each page
    std::vector<double> middles;     // of each page in its line
    std::vector<double> coords;      // of each line
    Point total;
  } kCases[] = {
      {{}, 80, {}, {}, {}, {0, 0}},
      {{{80, 24}, {80, 24}}, 80, {1, 2}, {40, 40}, {12, 36}, {80, 48}},
      {{{80, 24}, {80, 24}, {80, 24}}, 160, {1, 1, 2}, {40, 120, 40}, {12, 36}, {160, 48}},
      {{{100, 24}, {30, 24}}, 80, {1, 2}, {50, 15}, {12, 36}, {100, 48}},
      {{{40, 20}, {40, 30}, {40, 20}}, 80, {1, 1, 2}, {20, 60, 20}, {15, 40}, {80, 50}},
  };
  for (const auto& [pages, room, lines, middles, coords, total] : kCases) {
    const auto model = make<LineMosaic>(make<LivingGroup>(), {.maxLimitedSize = room});
    for (const Point& size : pages) model->insertBuilder(newBuilder(size));
    for (std::size_t i = 0; i < pages.size(); ++i) {
      const PageBuilder& builder = *model->builder(i + 1);
      EXPECT_EQ(builder.mosaicLineIndex, lines[i]);
      EXPECT_EQ(model->getTargetPositionForBuilder(builder), (Point{middles[i], coords[lines[i] - 1]}));
    }
    EXPECT_EQ((Point{model->totalLimitedSize(), model->totalScrollableSize()}), total);
    EXPECT_EQ(model->getBuilderIndexForPositionClamped(-1000), coords.size());
  }
}

TEST_F(Pages, AreFoundByTheirPlace) {
  const auto pages = show<LineMosaicScroll>({.scrollSize = 120});
  const std::pair<double, std::size_t> kCases[] = {{-10, 1}, {0, 1}, {23, 1}, {24, 2}, {239, 10}, {240, 10}, {999, 10}};
  for (const auto& [scrolled, line] : kCases) {
    EXPECT_EQ(pages->model->getBuilderIndexForPositionClamped(-scrolled), line) << scrolled;
    const bool isBeside = scrolled < 0 || scrolled >= 240;
    EXPECT_EQ(pages->model->getBuilderIndexForPosition(-scrolled).has_value(), !isBeside) << scrolled;
  }
}

TEST_F(Pages, StandInTheOrderThatTheirComparatorGives) {
  const auto byWidth = [](const PageBuilder& listed, const PageBuilder& sought) {
    return std::weak_order(listed.scrollSize.x, sought.scrollSize.x);
  };
  const auto model = make<LineMosaic>(make<LivingGroup>(), {.maxLimitedSize = 1, .comparator = byWidth});
  for (const double width : {30, 10, 50, 20, 40}) model->insertBuilder(newBuilder({width, 1}));
  for (std::size_t i = 1; i <= 5; ++i) {
    EXPECT_EQ(model->builder(i)->scrollSize.x, 10.0 * static_cast<double>(i));
    EXPECT_EQ(model->indexOfBuilder(*model->builder(i)), std::pair(i, true));
  }
  EXPECT_EQ(model->indexOfBuilder(*newBuilder({35, 1})), std::pair(std::size_t{4}, false));
  model->removeBuilder(6);
  model->removeBuilder(1);
  EXPECT_EQ(model->builders().size(), 4);
  EXPECT_EQ(model->builder(1)->scrollSize.x, 20);
}

TEST_F(Pages, AreThereWhileTheyCanBeSeen) {
  const auto pages = show<LineMosaicSnapScroll>({.scrollSize = 120});
  EXPECT_EQ(pages->content->numChildren(), 0);
  pages->gameObject_start();
  pages->controller->setScrollPosition(middleOf(6));
  for (std::size_t line = 1; line <= 10; ++line) {
    const PageBuilder& builder = *pages->model->builder(line);
    EXPECT_EQ(static_cast<bool>(builder.page), line >= 3 && line <= 9) << line;
    if (builder.page) {
      EXPECT_EQ(builder.page->localToContent({}), (Point{140, 240 + middleOf(line) - middleOf(6)}));
    }
  }
  pages->model->removeBuilder(3);
  EXPECT_EQ(pages->content->numChildren(), 6);
  advance(kFrame);  // another one has come near
  EXPECT_EQ(pages->content->numChildren(), 7);
}

TEST_F(Pages, LiveWithTheirContainer) {
  const auto pages = show<LineMosaicScroll>({.scrollSize = 120}, 0);
  Ref<LivingGroup> page;
  pages->model->insertBuilder(make<PageBuilder>(Point{80, 24}, [&] { return page = make<LivingGroup>(); }));
  pages->gameObject_start();
  EXPECT_EQ(page->gameObject_state(), GameObjectState::kStateAlive);
  pages->gameObject_pause();
  EXPECT_EQ(page->gameObject_state(), GameObjectState::kStatePaused);
  pages->model->removeBuilder(1);
  EXPECT_EQ(page->gameObject_state(), GameObjectState::kStateDead);
}

// --- free scrolling -------------------------------------------------------------------------------------------------

TEST_F(Pages, GoOnWhenTheyAreThrown) {
  const auto pages = show<LineMosaicScroll>({.scrollSize = 120, .startPosition = 24}, 20);
  pages->gameObject_start();
  const auto position = [&] { return pages->controller->getScrollPosition(); };
  EXPECT_EQ(position(), 24);
  drag({-10, -10});
  EXPECT_EQ(position(), 44);
  advance(21 * kFrame);
  const double nearlyThere = position();
  advance(kFrame);
  EXPECT_GT(position(), nearlyThere);
  EXPECT_NEAR(position(), 44 + 96.6, 0.1);
  const double end = position();
  advance(kFrame);
  EXPECT_EQ(position(), end);

  drag({-1.5});
  advance(200);
  EXPECT_NEAR(position(), end + 1.5, 1e-9);
  drag({-500, 2000});
  EXPECT_EQ(position(), 0);
  drag({-2000});
  EXPECT_EQ(position(), 20 * kLine - 120);
  for (int i = 0; i < 10; ++i) pages->model->removeBuilder(11);
  advance(kFrame);
  EXPECT_EQ(position(), 10 * kLine - 120);
}

TEST_F(Pages, FollowOneFingerOfTwo) {
  app().touches.isMultitouch = true;
  const auto pages = show<LineMosaicScroll>({.scrollSize = 120, .startPosition = 100}, 20);
  pages->gameObject_start();
  const auto move = [&](TouchPhase phase, double y, TouchId finger) {
    app().touches.feed(phase, {140, y}, finger);
    advance(kFrame);
    return pages->controller->getScrollPosition();
  };
  move(TouchPhase::kBegan, 250, 1);
  move(TouchPhase::kBegan, 350, 2);
  EXPECT_EQ(move(TouchPhase::kMoved, 240, 1), 100);
  EXPECT_EQ(move(TouchPhase::kMoved, 340, 2), 110);
  move(TouchPhase::kEnded, 240, 1);
  EXPECT_EQ(move(TouchPhase::kMoved, 330, 2), 120);
}

TEST_F(Pages, GoWhereTheProgramSends) {
  const auto pages = show<LineMosaicScroll>({.scrollSize = 120}, 300);
  pages->gameObject_start();
  const std::pair<double, double> kWays[] = {{100, 200}, {1000, 500}, {2000, 800}};  // and the time for them
  for (const auto& [way, time] : kWays) {
    bool isThere = false;
    pages->controller->setScrollPosition(0);
    pages->controller->moveToPosition({.pos = -way, .onComplete = [&] { isThere = true; }});
    advance(time - 2 * kFrame);
    EXPECT_FALSE(isThere);
    advance(3 * kFrame);
    EXPECT_TRUE(isThere);
    EXPECT_EQ(pages->controller->getScrollPosition(), way);
  }
  int cancelled = 0;
  pages->controller->moveToPosition({.pos = 0, .onCancel = [&] { ++cancelled; }});
  advance(100);
  const double halfWay = pages->controller->getScrollPosition();
  drag({-10, 0, 0});  // a finger stops them where they are
  EXPECT_EQ(pages->controller->getScrollPosition(), halfWay + 10);
  EXPECT_EQ(cancelled, 1);
  pages->controller->moveToPosition({.pos = 0, .onCancel = [&] { ++cancelled; }});
  pages->gameObject_stop();
  EXPECT_EQ(cancelled, 2);
}

TEST_F(Pages, CloseRanks) {
  const auto pages = show<LineMosaicScroll>({.scrollSize = 120});
  pages->gameObject_start();
  const std::vector<Ref<PageBuilder>> builders = pages->model->builders();
  bool isDone = false;
  pages->controller->removePages(
      {builders[1]}, {.transitionTime = 300, .delayStep = 50, .onComplete = [&] { isDone = true; }}, {}, 200);
  EXPECT_FALSE(builders[1]->page);
  EXPECT_EQ(builders[2]->page->y, middleOf(3));
  EXPECT_EQ(builders[3]->page->y, 200);  // it came into view
  advance(330);
  EXPECT_EQ(builders[2]->page->y, middleOf(2));
  EXPECT_NE(builders[3]->page->y, middleOf(3));  // it started later
  EXPECT_FALSE(isDone);
  advance(140);
  EXPECT_TRUE(isDone);
  EXPECT_EQ(builders[3]->page->y, middleOf(3));

  // More leave while the others are still waiting to go.
  pages->controller->removePages({builders[0]}, {.transitionTime = 300, .delayStep = 100});
  advance(50);
  pages->controller->removePages({builders[2]}, {.transitionTime = 300});
  advance(1000);
  EXPECT_EQ(builders[3]->page->y, middleOf(1));
}

TEST_F(Pages, TakeOverAFingerThatBeganOnThem) {
  const auto pages = show<LineMosaicScroll>({.scrollSize = 120}, 0);
  std::string log;
  for (int i = 0; i < 20; ++i) {
    pages->model->insertBuilder(make<PageBuilder>(Point{80, kLine}, [&] {
      auto page = make<Rect>(0, 0, 80, kLine);
      page->addListener("touch", pages->controller->newTouchListenerForObjects([&](TouchEvent& event) {
        log += std::string(nameOf(event.phase)) + " ";
        return true;
      }));
      return page;
    }));
  }
  pages->gameObject_start();
  drag({-5, -5, -5, -5});
  EXPECT_EQ(log, "began moved cancelled ");
  EXPECT_EQ(pages->controller->getScrollPosition(), 10);  // from where the finger was when it was clear
}

// --- one page has the focus -----------------------------------------------------------------------------------------

TEST_F(Pages, ComeToRestOnTheFocusedOne) {
  const auto pages = show<LineMosaicSnapScroll>({.scrollSize = 120, .touchAreaOffset = {0, -57}});
  const auto& wheel = *pages->controller;
  pages->gameObject_start();
  const std::pair<double, std::size_t> kCases[] = {{40, 2}, {48, 3}, {36, 2}, {-30, 1}, {400, 10}};
  for (const auto& [scrolled, focused] : kCases) {
    pages->controller->setScrollPosition(scrolled);
    advance(2 * kFrame);
    EXPECT_EQ(wheel.getFocusedIndex(), focused);
    if (scrolled == middleOf(focused)) {
      EXPECT_EQ(wheel.getScrollPosition(), scrolled);
    }
    advance(250);
    EXPECT_EQ(wheel.getScrollPosition(), middleOf(focused));
  }

  pages->controller->focusOnItem(3);
  pages->controller->focusOnItem(4);  // too late
  advance(300);
  EXPECT_EQ(wheel.getFocusedIndex(), 3);
  EXPECT_EQ(wheel.getScrollPosition(), middleOf(3));
  pages->controller->focusOnItem(99);
  advance(300);
  EXPECT_EQ(wheel.getFocusedIndex(), 10);
}

TEST_F(Pages, ResistBeyondTheEnds) {
  const auto pages =
      show<LineMosaicSnapScroll>({.scrollSize = 120, .leftFocusOffset = 2, .borderOffset = 0, .snapSound = nullptr});
  const auto position = [&] { return pages->controller->getScrollPosition(); };
  pages->gameObject_start();
  pages->controller->setScrollPosition(middleOf(3));
  advance(kFrame);
  drag({12, 100}, false);
  EXPECT_EQ(position(), 48 - 20);
  app().touches.feed(TouchPhase::kEnded, {140, 372});
  double last = position();
  for (int frame = 0; frame < 20; ++frame) {  // and come back without a jump
    advance(kFrame);
    EXPECT_GE(position(), last);
    EXPECT_LT(position() - last, 8);
    last = position();
  }
  EXPECT_EQ(position(), middleOf(3));
  EXPECT_EQ(pages->controller->getFocusedIndex(), 3);
}

TEST_F(Pages, LetGoOfTheFingerWhenTheyStop) {
  const auto beneath = app().stage.insert(make<Rect>(160, 240, 320, 480));
  int touches = 0;
  beneath->addListener("touch", [&] { ++touches; });
  const auto pages = show<LineMosaicSnapScroll>({.scrollSize = 120});

  pages->gameObject_start();
  drag({-20}, false);
  pages->gameObject_stop();
  app().touches.feed(TouchPhase::kMoved, {10, 10});
  app().touches.feed(TouchPhase::kEnded, {10, 10});
  EXPECT_EQ(touches, 2);

  // It was stopped on its way to the focused page, and still follows a finger when it is started again.
  pages->gameObject_start();
  pages->controller->focusOnItem(5);
  advance(2 * kFrame);
  pages->gameObject_stop();
  pages->gameObject_start();
  const double before = pages->controller->getScrollPosition();
  drag({-20}, false);
  EXPECT_NEAR(pages->controller->getScrollPosition(), before + 20, 1e-9);
}

TEST_F(Pages, ComeToRestAlsoOffTheDisplay) {
  const auto pages = show<LineMosaicSnapScroll>({.scrollSize = 120});
  const auto& wheel = *pages->controller;
  const auto takeAway = [&] {
    pages->detach();
    advance(500);
    app().touches.feed(TouchPhase::kEnded, {140, 250});
    app().stage.insert(pages);
    advance(500);
  };
  pages->gameObject_start();
  drag({-25}, false);  // from under a finger
  takeAway();
  EXPECT_EQ(wheel.getScrollPosition(), middleOf(wheel.getFocusedIndex()));

  pages->controller->focusOnItem(6);  // on the way to a page
  advance(2 * kFrame);
  takeAway();
  EXPECT_EQ(wheel.getScrollPosition(), middleOf(6));
  drag({-kLine, 0});  // and no throw
  advance(500);
  EXPECT_EQ(wheel.getFocusedIndex(), 7);
}

// --- one by one -----------------------------------------------------------------------------------------------------

TEST_F(Pages, FindTheirPlaceWhenTheyComeLate) {
  const auto pages = show<LineSnapScroll>({.scrollSize = 120}, 0);
  pages->gameObject_start();
  drag({30});
  advance(300);
  pages->model->insertBuilder(newBuilder({80, kLine}));
  advance(300);
  EXPECT_EQ(pages->content->y, 0);

  for (const double size : {50.0, kLine, kLine}) pages->model->insertBuilder(newBuilder({80, size}));
  pages->controller->focusOnItem(3);
  advance(300);
  EXPECT_EQ(pages->content->y, -kLine - 50);
  pages->model->removeBuilder(2);
  advance(300);
  EXPECT_EQ(pages->content->y, -2 * kLine);
}

TEST_F(Pages, AreTurnedOneByOne) {
  const auto pages = show<LineSnapScroll>({.scrollSize = 120, .focusedIndex = 2});
  const auto position = [&] { return -pages->content->y; };
  pages->gameObject_start();
  EXPECT_EQ(position(), kLine);
  const std::pair<double, std::size_t> kSwipes[] = {{-50, 2}, {-51, 3}, {51, 2}, {60, 1}, {60, 1}};
  for (const auto& [way, focused] : kSwipes) {
    drag({way});
    advance(kFrame);
    drag({-200});  // while they come to rest
    advance(250);
    EXPECT_EQ(pages->controller->getFocusedIndex(), focused) << way;
    EXPECT_EQ(position(), kLine * static_cast<double>(focused - 1)) << way;
  }
  pages->controller->focusOnItem(99);
  advance(300);
  EXPECT_EQ(position(), kLine * 9);

  drag({30}, false);
  pages->controller->snap();  // takes them from the finger
  advance(100);
  app().touches.feed(TouchPhase::kEnded, {140, 290});
  advance(300);
  EXPECT_EQ(position(), kLine * 9);
  pages->model->removeBuilder(10);
  advance(300);
  EXPECT_EQ(position(), kLine * 8);

  int touches = 0;
  app().stage.insert(make<Rect>(20, 20, 20, 20))->addListener("touch", [&] { ++touches; });
  app().touches.feed(TouchPhase::kBegan, {20, 20});
  EXPECT_EQ(touches, 1);
}
