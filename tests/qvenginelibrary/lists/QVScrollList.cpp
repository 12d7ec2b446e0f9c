#include "QVScrollList.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "ScrollListItems.h"
#include "TestApplication.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;

/// Lists of items 40 units long, whose focus point is the middle of the screen (160, 240).
class ListsThatScroll : public TestApplication {
 protected:
  ListsThatScroll() { addLibraryModules(); }

  static constexpr double kSize = 40;

  Ref<ScrollList> show(ScrollListParams params) {
    if (!params.itemCallback) {
      params.itemCallback = [this](ListPlace place) {
        built.push_back(static_cast<int>(place.index));
        return newItem(place.section > 1 ? std::to_string(place.section) + "." + std::to_string(place.index)
                                         : std::to_string(place.index));
      };
    }
    return app().stage.insert(make<ScrollList>(std::move(params)));
  }
  Ref<DisplayObject> newItem(const std::string& name) {
    auto item = make<Rect>(0, 0, kSize, kSize);
    item->addListener("focus", [this, name](const ListFocusEvent& event) {
      log.push_back(std::string(nameOf(event.phase)) + " " + name);
    });
    item->addListener("touch", [this, name](const TouchEvent& event) {
      if (event.phase == TouchPhase::kEnded) log.push_back("tap " + name);
    });
    names[item.get()] = name;
    return item;
  }

  /// A finger on the middle of the screen goes so far in each frame, and is lifted.
  void drag(std::initializer_list<Point> steps, double frame = kFrame) {
    Point place{160, 240};
    app().touches.feed(TouchPhase::kBegan, place);
    for (const Point& step : steps) {
      advance(frame, frame);
      place = {place.x + step.x, place.y + step.y};
      app().touches.feed(TouchPhase::kMoved, place);
    }
    app().touches.feed(TouchPhase::kEnded, place);
  }
  std::vector<std::string> takeLog() { return std::exchange(log, {}); }
  /// The name of the item that lies there.
  std::string at(const ScrollList& list, Point place = {160, 240}) const {
    for (const Ref<DisplayObject>& item : list.getItems()) {
      if (item->contentBounds().contains(place)) return names.at(item.get());
    }
    return "";
  }
  std::vector<std::string> namesIn(const ScrollList& list) const {
    std::vector<std::string> all;
    for (const Ref<DisplayObject>& item : list.getItems()) all.push_back(names.at(item.get()));
    return all;
  }
  static double middle(const DisplayObject& object) { return object.contentBounds().centre().x; }

  static constexpr double kFrame = 1000.0 / 60;
  std::vector<std::string> log;
  std::vector<int> built;
  std::map<const DisplayObject*, std::string> names;
};

// --- fingers and the focus ------------------------------------------------------------------------------------------

TEST_F(ListsThatScroll, HandTheFocusOn) {
  const auto list = show({.orientation = Axis::kX, .numItems = 9, .initialFocus = 5, .xOffset = 10});
  EXPECT_THAT(takeLog(), ElementsAre("got 5"));
  const struct {
    const char* what;
    std::initializer_list<Point> steps;
    double frame;
    std::vector<std::string> log;
  } kCases[] = {
      {"a tap that trembles", {{10, 0}}, kFrame, {"tap 5"}},
      {"across the list", {{4, 90}}, kFrame, {}},
      {"a swipe", {{-11, 0}}, kFrame, {"lost 5", "got 6"}},
      {"a swipe back", {{12, 0}, {5, 0}}, kFrame, {"lost 6", "got 5"}},
      {"a slow drag that is too short", {{-20, 0}}, 500, {"lost 5", "got 5"}},
      {"a slow drag", {{-30, 0}}, 500, {"lost 5", "got 6"}},
      {"a drag half-way between two", {{-25, 0}}, 500, {"lost 6", "got 7"}},
      {"a quick drag over two", {{-50, 0}, {-50, 0}}, kFrame, {"lost 7", "got 9"}},
      {"a swipe beyond the end", {{-15, 0}}, kFrame, {"lost 9", "got 9"}},
  };
  for (const auto& [what, steps, frame, expected] : kCases) {
    drag(steps, frame);
    EXPECT_EQ(takeLog(), expected) << what;
    advance(ScrollList::kFocusTime + 2 * kFrame);
    EXPECT_EQ(middle(*list->getFocusedItem()), 160) << what;
  }
}

TEST_F(ListsThatScroll, FollowAFingerFromWhereItCameDown) {
  const auto list = show({.numItems = 30, .initialFocus = 15});
  const auto move = [&](TouchPhase phase, double y, TouchId finger = 1) {
    app().touches.feed(phase, {160, y}, finger);
    return list->itemsGroup->y;
  };
  const double start = list->itemsGroup->y;
  EXPECT_EQ(move(TouchPhase::kBegan, 240), start);
  EXPECT_EQ(move(TouchPhase::kMoved, 250), start);
  EXPECT_EQ(move(TouchPhase::kMoved, 251), start + 11);
  EXPECT_EQ(list->getFocusedItem(), nullptr);

  // A second finger takes over where it is, and the first one does nothing any more.
  app().touches.isMultitouch = true;
  move(TouchPhase::kBegan, 100, 2);
  advance(200);
  const double taken = list->itemsGroup->y;
  move(TouchPhase::kMoved, 300, 1);
  EXPECT_EQ(list->itemsGroup->y, taken);
  EXPECT_EQ(move(TouchPhase::kMoved, 80, 2), taken - 20);
  move(TouchPhase::kEnded, 300, 1);
  move(TouchPhase::kEnded, 80, 2);
  advance(200);
  ASSERT_TRUE(list->getFocusedItem());
  EXPECT_EQ(list->getFocusedItem()->contentBounds().centre().y, 240);
}

TEST_F(ListsThatScroll, StayUnderAFingerThatCameDownElsewhere) {
  const auto newTaker = [](ListPlace) {
    auto item = make<Rect>(0, 0, kSize, kSize);
    item->addListener("touch", [item = item.get()](const TouchEvent& event) {
      app().touches.setFocus(*item, event.id);
      return true;
    });
    return item;
  };
  const auto list = show({.numItems = 30, .itemCallback = newTaker, .initialFocus = 15});
  const double start = list->itemsGroup->y;
  app().touches.feed(TouchPhase::kBegan, {160, 100});  // the item takes it from the list
  app().touches.feed(TouchPhase::kEnded, {160, 100});
  app().touches.feed(TouchPhase::kBegan, {5, 300});
  app().touches.feed(TouchPhase::kMoved, {160, 300});
  EXPECT_EQ(list->itemsGroup->y, start);
}

TEST_F(ListsThatScroll, StopADragBeforeTheirBorders) {
  const auto list = show({.orientation = Axis::kX, .numItems = 3, .leftBorder = 170, .rightBorder = 180});
  drag({{20, 0}}, 500);  // the first item begins at 140
  EXPECT_EQ(list->itemsGroup->x, 160 - kSize / 2 + 20);
  advance(200);
  drag({{30, 0}}, 500);
  EXPECT_EQ(list->itemsGroup->x, 160 - kSize / 2);
}

// --- gliding --------------------------------------------------------------------------------------------------------

TEST_F(ListsThatScroll, GlideToTheirBorders) {
  const ScrollListParams kFree{
      .orientation = Axis::kX, .numItems = 60, .disableFocus = true, .leftBorder = 0, .rightBorder = 320};
  const auto list = show(kFree);
  EXPECT_EQ(list->itemsGroup->filledContent().xMin, 0);  // the focus point is too far away

  drag({{-60, 0}});
  const double released = list->itemsGroup->x;
  advance(2000);
  const double thrown = released - list->itemsGroup->x;
  EXPECT_GT(thrown, 500);  // 72 units in the first frame, 0.9 of that in the next one ...
  EXPECT_LE(thrown, 720);

  // Faster than the margin in which items are built.
  for (int i = 0; i < 4; ++i) drag({{-150, 0}}), advance(2000);
  EXPECT_EQ(list->getItems().size(), 60);
  EXPECT_EQ(list->itemsGroup->filledContent().xMax, 320);
  list->alignWithMinBorder();
  EXPECT_EQ(list->itemsGroup->filledContent().xMin, 0);
  list->moveGroup(-1e6);
  EXPECT_EQ(list->itemsGroup->filledContent().xMax, 320);

  ScrollListParams few = kFree;
  few.numItems = 3;
  const auto shortList = show(few);
  list->destroy();
  drag({{-60, 0}});
  advance(500);
  EXPECT_EQ(shortList->itemsGroup->filledContent().xMin, 0);
}

TEST_F(ListsThatScroll, KeepAnItemAtTheFocusPointWithoutBorders) {
  const auto list = show({.numItems = 12, .disableFocus = true});
  for (const double step : {150, -150, -150, -150, -150}) {
    drag({{0, step}});
    advance(2000);
    EXPECT_NE(at(*list), "") << step;
  }
  EXPECT_EQ(list->itemsGroup->filledContent().yMax, 240);
}

TEST_F(ListsThatScroll, StopGlidingWhereTheyAreSent) {
  for (const double time : {0.0, ScrollList::kFocusTime}) {
    const auto list = show({.numItems = 100, .disableFocus = true});
    drag({{0, -60}});
    advance(50);
    list->focusOnItem(50, time);
    advance(1000);
    EXPECT_EQ(list->getFocusedItem()->contentBounds().centre().y, 240) << time;
    list->destroy();
  }
}

// --- building -------------------------------------------------------------------------------------------------------

TEST_F(ListsThatScroll, BuildWhatComesNearTheScreen) {
  const auto list = show({.orientation = Axis::kX, .numItems = 100, .initialFocus = 50});
  EXPECT_EQ(built.front(), 50);
  EXPECT_EQ(at(*list), "50");
  // 260 units beyond both edges, which is 420 from the middle
  EXPECT_THAT(built, testing::Each(testing::AllOf(testing::Ge(39), testing::Le(61))));
  EXPECT_EQ(built.size(), 22);

  list->focusOnItem(80);
  EXPECT_EQ(at(*list), "80");
  EXPECT_GE(list->itemsGroup->filledContent().xMax, 320 + 100);
  EXPECT_LT(list->getItems().size(), 50);
  list->focusOnItem(1);
  list->focusOnItem(100);
  EXPECT_EQ(at(*list), "100");
  std::ranges::sort(built);
  for (int number = 1; number <= 100; ++number) EXPECT_EQ(built.at(static_cast<std::size_t>(number) - 1), number);
  EXPECT_EQ(built.size(), 100);
}

TEST_F(ListsThatScroll, TellWhatIsWrong) {
  const auto messageOf = [](const auto& call) -> std::string {
    try {
      call();
    } catch (const Error& error) {
      return error.what();
    }
    return "";
  };
  EXPECT_EQ(messageOf([] { make<ScrollList>({.numItems = 3}); }), "Error: missing input arguments!");
  EXPECT_EQ(messageOf([&] { show({}); }), " Index out of bounds");
  EXPECT_EQ(messageOf([&] { show({.disableLazy = true}); }), " Index out of bounds");
  EXPECT_EQ(messageOf([&] { show({.numItems = 3, .initialFocus = 4}); }), " Index out of bounds");
  const auto list = show({.numItems = 3});
  EXPECT_EQ(messageOf([&] { list->focusOnItem(4); }), " Index out of bounds");
  EXPECT_EQ(at(*list), "1");
}

// --- items that come and go -----------------------------------------------------------------------------------------

TEST_F(ListsThatScroll, TakeInAndLetGoOfItems) {
  const auto list = show({.orientation = Axis::kX, .numItems = 4, .xOffset = 10, .disableLazy = true});
  takeLog();
  list->addItemToList(3, newItem("new"));
  EXPECT_THAT(namesIn(*list), ElementsAre("1", "2", "new", "3", "4"));
  EXPECT_THAT(takeLog(), ElementsAre("lost 1", "got new"));
  EXPECT_EQ(at(*list), "new");
  EXPECT_EQ(at(*list, {210, 240}), "3");
  EXPECT_EQ(list->placeOf(*list->getItems()[4]), ListPlace(5));

  list->addItemToList(99, newItem("last"), true);
  list->removeItemFromList(1, true);
  list->removeItemFromList(1, true);  // it is on its way already
  EXPECT_EQ(list->getItems().size(), 6);
  advance(1000);
  EXPECT_THAT(namesIn(*list), ElementsAre("2", "new", "3", "4", "last"));
  EXPECT_EQ(at(*list), "last");  // though all have moved by one
  takeLog();
  list->removeItemFromList(5);
  EXPECT_THAT(takeLog(), ElementsAre("got 4"));
  list->removeItemFromList(5);
  list->removeItemFromList(4, true);
  advance(300);  // none has to close up behind it
  EXPECT_THAT(takeLog(), ElementsAre("got 3"));
  for (int i = 0; i < 3; ++i) list->removeItemFromList(1);
  EXPECT_THAT(list->getItems(), IsEmpty());
  drag({{30, 0}});
  list->addItemToList(1, newItem("first"));
  EXPECT_EQ(at(*list), "first");
}

TEST_F(ListsThatScroll, BuildByTheNumbersThatHoldNow) {
  std::vector<std::string> data;
  for (int i = 1; i <= 60; ++i) data.push_back(std::to_string(i));
  const auto list = show({.numItems = 60,
                          .itemCallback = [&](ListPlace place) { return newItem(data.at(place.index - 1)); },
                          .initialFocus = 30});
  const auto add = [&](std::size_t number, const std::string& name) {
    data.insert(data.begin() + static_cast<std::ptrdiff_t>(number) - 1, name);
    list->addItemToList(number, newItem(name));
    EXPECT_EQ(at(*list), name);
  };
  const auto remove = [&](std::size_t number) {
    data.erase(data.begin() + static_cast<std::ptrdiff_t>(number) - 1);
    list->removeItemFromList(number);
  };
  add(31, "among the built ones");
  add(10, "before them");
  add(55, "after them");
  remove(62);
  remove(30);
  remove(2);
  add(61, "at the end");
  for (const std::size_t number : {1, 61}) {
    list->focusOnItem(number);
    EXPECT_EQ(at(*list), data.at(number - 1));
  }
  EXPECT_EQ(namesIn(*list), data);
}

TEST_F(ListsThatScroll, KeepSectionsApart) {
  std::vector<Ref<DisplayObject>> headers;
  const auto list = show({.orientation = Axis::kX,
                          .numItems = 4,
                          .disableLazy = true,
                          .sectionHeaderCallback =
                              [&](std::size_t) {
                                headers.push_back(make<Rect>(0, 0, 20, 20));
                                return headers.back();
                              },
                          .sectionSizeCallback = [](std::size_t section) { return section == 3 ? 0 : 2; },
                          .headerPreviousOffSet = 3,
                          .headerNextOffSet = 5});
  // Where things begin, counted from the first item, which lies at the focus point.
  const auto starts = [&] {
    std::vector<double> all;
    const double first = list->getItems()[0]->contentBounds().xMin;
    for (const Ref<DisplayObject>& header : headers) all.push_back(header->contentBounds().xMin - first);
    for (const Ref<DisplayObject>& item : list->getItems()) all.push_back(item->contentBounds().xMin - first);
    return all;
  };
  EXPECT_THAT(namesIn(*list), ElementsAre("1", "2", "2.1", "2.2", "4.1", "4.2"));
  EXPECT_THAT(starts(), ElementsAre(-22, 83, 188, 213, 0, 40, 105, 145, 235, 275));

  // At the end of a section, and into one that is empty: the later headers make room.
  list->addItemToList({3, 1}, newItem("1.3"));
  list->addItemToList({1, 3}, newItem("3.1"));
  EXPECT_THAT(namesIn(*list), ElementsAre("1", "2", "1.3", "2.1", "2.2", "3.1", "4.1", "4.2"));
  EXPECT_THAT(starts(), ElementsAre(-22, 123, 228, 293, 0, 40, 80, 145, 185, 250, 315, 355));
  list->removeItemFromList({1, 2});
  EXPECT_THAT(namesIn(*list), ElementsAre("1", "2", "1.3", "2.2", "3.1", "4.1", "4.2"));
  EXPECT_EQ(list->placeOf(*list->getItems()[3]), ListPlace(1, 2));
  list->removeItemFromList({2, 2});  // there is none any more
  EXPECT_EQ(list->getItems().size(), 7);

  list->focusOnItem(1);
  headers[0]->addListener("touch", [this] { log.push_back("tap header"); });
  takeLog();
  const Point place = headers[0]->contentBounds().centre();
  app().touches.feed(TouchPhase::kBegan, place);
  takeLog();  // what lies under the list hears of that too
  app().touches.feed(TouchPhase::kEnded, place);
  EXPECT_THAT(takeLog(), ElementsAre("tap header"));
}

// --- whatever happens -----------------------------------------------------------------------------------------------

TEST_F(ListsThatScroll, CanEndInTheirOwnCallbacks) {
  for (const char* event : {"focus", "touch"}) {
    auto list = show({.numItems = 50, .initialFocus = 25});
    const Weak<ScrollList> observed(list);
    for (const Ref<DisplayObject>& item : list->getItems()) {
      item->addListener(event, [observed](const Event&) {
        if (const auto there = observed.lock()) there->destroy();
      });
    }
    list = nullptr;
    drag({{0, 5}});
    drag({{0, 60}});
    advance(500);
    EXPECT_FALSE(observed) << event;
  }
  // Whoever loses the focus may choose another item.
  const auto list = show({.numItems = 50});
  list->getFocusedItem()->addListener("focus", [list = list.get()](const ListFocusEvent& event) {
    if (event.phase == ListFocusPhase::kLost) list->focusOnItem(7);
  });
  takeLog();
  list->focusOnItem(3);
  EXPECT_EQ(at(*list), "7");
  EXPECT_THAT(takeLog(), ElementsAre("lost 1", "got 7"));
  // Or leave, and the one that was wanted still gets it.
  list->getFocusedItem()->addListener("focus", [list = list.get()](const ListFocusEvent& event) {
    list->removeItemFromList(*list->placeOf(*event.target));
  });
  list->addItemToList(9, newItem("new"));
  EXPECT_EQ(at(*list), "new");
  EXPECT_THAT(takeLog(), ElementsAre("lost 7", "got new"));
}

TEST_F(ListsThatScroll, CanBeStoppedHalfWay) {
  const auto list = show({.numItems = 50, .initialFocus = 25});
  list->gameObject_start();
  const auto holdHalfWay = [&] {
    app().touches.feed(TouchPhase::kBegan, {160, 240});
    app().touches.feed(TouchPhase::kMoved, {160, 255});
    list->removeItemFromList(24, true);
    advance(50);
  };
  const auto expectRest = [&](std::size_t count) {
    EXPECT_EQ(list->getItems().size(), count);
    ASSERT_TRUE(list->getFocusedItem());
    EXPECT_EQ(list->getFocusedItem()->contentBounds().centre().y, 240);
  };
  const std::size_t count = list->getItems().size();
  holdHalfWay();
  list->gameObject_stop();
  expectRest(count - 1);
  list->gameObject_start();
  app().touches.feed(TouchPhase::kEnded, {160, 255});
  drag({{0, -20}});
  advance(200);
  expectRest(count - 1);

  // On its way to an item, under a finger that rests on it.
  app().touches.feed(TouchPhase::kBegan, {160, 240});
  list->focusOnItem(28, ScrollList::kFocusTime);
  const Ref<DisplayObject> wanted = list->getFocusedItem();
  list->gameObject_pause();
  EXPECT_EQ(list->getFocusedItem(), wanted);
  list->gameObject_resume();
  app().touches.feed(TouchPhase::kEnded, {160, 240});

  // Taken off the display and put back.
  holdHalfWay();
  list->detach();
  advance(1000);
  app().touches.feed(TouchPhase::kEnded, {160, 255});
  app().stage.insert(list);
  advance(500);
  expectRest(count - 2);
}

TEST_F(ListsThatScroll, StandStillWithoutTimeOrWay) {
  const auto list = show({.numItems = 50, .initialFocus = 25, .disableFocus = true});
  app().touches.feed(TouchPhase::kBegan, {160, 240});
  app().touches.feed(TouchPhase::kMoved, {160, 300});
  const double place = list->itemsGroup->y;
  app().touches.feed(TouchPhase::kEnded, {160, 300});  // in no time at all
  advance(200);
  EXPECT_EQ(list->itemsGroup->y, place);
  list->moveGroup(0);
  list->focusOnItem(30, 0);
  EXPECT_EQ(at(*list), "30");
}

TEST_F(ListsThatScroll, FindAFocusAgainWhenTheLossOfTheLastOneStopsADrag) {
  const auto list = show({.numItems = 9, .initialFocus = 5});
  list->gameObject_start();
  list->getFocusedItem()->addListener("focus", [list = list.get()](const ListFocusEvent& event) {
    if (event.phase == ListFocusPhase::kLost) list->gameObject_pause();
  });
  drag({{0, 15}, {0, 2}});
  list->gameObject_resume();
  advance(500);
  ASSERT_TRUE(list->getFocusedItem());
  EXPECT_EQ(list->getFocusedItem()->contentBounds().centre().y, 240);
}
