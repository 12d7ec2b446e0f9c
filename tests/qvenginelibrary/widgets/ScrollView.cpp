#include "ScrollView.h"

#include "Capture.h"
#include "EnumNames.h"
#include "LibraryModules.h"
#include "PictureComparison.h"
#include "Shapes.h"
#include "TestApplication.h"
#include "WidgetButton.h"

namespace {

constexpr double kFrame = 1000.0 / 60;
constexpr double kContentHeight = 4000, kRowHeight = 100;
constexpr double kLowest = 480 - kContentHeight;
constexpr Colour kDark{0, 0, 1}, kLight{1, 1, 0};

}  // namespace

class ScrollViews : public TestApplication {
 protected:
  ScrollViews() { addLibraryModules(); }

  /// A view that fills the screen, over rows of two colours.
  Ref<ScrollView> newList(ScrollView::Params params = {}) {
    params.listener = [this](ScrollEvent& event) {
      heard += event.limitReached ? "limit" : nameOf(event.phase);
      if (event.direction) heard += std::string(" ") + nameOf(*event.direction);
      heard += "; ";
    };
    auto list = app().stage.insert(make<ScrollView>(params));
    const auto rows = list->insert(make<Group>());
    for (double y = 0; y < kContentHeight; y += kRowHeight) {
      const bool isDark = static_cast<int>(y / kRowHeight) % 2 == 0;
      rows->insert(make<Rect>(160, y + kRowHeight / 2, 320, kRowHeight))->fill = isDark ? kDark : kLight;
    }
    advance(2 * kFrame);
    return list;
  }

  /// One frame in which the finger does something.
  void touch(TouchPhase phase, double x, double y) {
    application->step(kFrame, [&] { application->touches.feed(phase, {x, y}); });
  }
  void touch(TouchPhase phase, double y) { touch(phase, 160, y); }
  /// Moves the finger evenly, one step a frame.
  void drag(double fromY, double toY, int frames) {
    for (int i = 1; i <= frames; ++i) touch(TouchPhase::kMoved, fromY + (toY - fromY) * i / frames);
  }
  /// Throws content upwards as fast as it goes.
  void throwUp() {
    touch(TouchPhase::kBegan, 400);
    drag(400, 100, 6);
    touch(TouchPhase::kEnded, 100);
  }

  std::string takeHeard() { return std::exchange(heard, {}); }
  std::string heard;
};

// --- under a finger -------------------------------------------------------------------------------------------------

TEST_F(ScrollViews, FollowAFingerWithinTheFrame) {
  const auto list = newList();
  touch(TouchPhase::kBegan, 400);
  for (double y = 390; y >= 40; y -= 35) {
    touch(TouchPhase::kMoved, y);
    EXPECT_DOUBLE_EQ(list->getContentPosition().y, y - 400);
  }
  EXPECT_EQ(colourAt(160, 35), kLight);  // 360 units are gone: the fourth row ends at 40
  EXPECT_EQ(colourAt(160, 45), kDark);
}

TEST_F(ScrollViews, MoveAlongOneAxis) {
  const auto list = newList({.scrollWidth = 1000});
  touch(TouchPhase::kBegan, 200, 200);
  touch(TouchPhase::kMoved, 190, 205);  // not clear yet
  EXPECT_EQ(list->getContentPosition(), (Point{0, 5}));
  touch(TouchPhase::kMoved, 150, 210);
  touch(TouchPhase::kMoved, 100, 100);
  EXPECT_EQ(list->getContentPosition().x, -100);
  EXPECT_LT(list->getContentPosition().y, 5);  // on its way back
  touch(TouchPhase::kEnded, 100, 100);
  EXPECT_EQ(takeHeard(), "began; moved down; moved left; moved left; ended; ");

  const auto map = newList({.horizontalScrollDisabled = true});
  touch(TouchPhase::kBegan, 200, 200);
  touch(TouchPhase::kMoved, 100, 180);
  EXPECT_EQ(map->getContentPosition(), (Point{0, -20}));
}

TEST_F(ScrollViews, KeepTheirSpeedWhenThrown) {
  const auto list = newList();
  touch(TouchPhase::kBegan, 400);
  drag(400, 300, 10);  // 10 units a frame
  const double speed = 10 / kFrame;
  touch(TouchPhase::kEnded, 300);
  double place = list->getContentPosition().y;
  EXPECT_DOUBLE_EQ(place, -100);
  for (double left = 0.972 * 0.972; left > 0.5; left *= 0.972) {
    advance(kFrame);
    EXPECT_NEAR(place - list->getContentPosition().y, speed * left * kFrame, 1e-6);
    place = list->getContentPosition().y;
  }

  touch(TouchPhase::kBegan, 100);  // a finger stops it
  advance(300);
  touch(TouchPhase::kEnded, 100);
  place = list->getContentPosition().y;
  advance(100);
  EXPECT_EQ(list->getContentPosition().y, place);
}

TEST_F(ScrollViews, GlideUntilFrictionStopsThem) {
  const auto list = newList();
  throwUp();
  const double start = list->getContentPosition().y;
  int frames = 0;
  for (double place = 1; place != list->getContentPosition().y; ++frames) {
    place = list->getContentPosition().y;
    advance(kFrame);
  }
  EXPECT_NEAR(start - list->getContentPosition().y, 850, 20);
  EXPECT_NEAR(frames, 178, 2);
}

TEST_F(ScrollViews, AreNotThrownByAFingerThatStays) {
  const auto list = newList();
  touch(TouchPhase::kBegan, 400);
  drag(400, 100, 16);
  touch(TouchPhase::kEnded, 100);
  advance(500);
  EXPECT_EQ(list->getContentPosition().y, -300);
}

TEST_F(ScrollViews, BounceAtTheirLimits) {
  const auto list = newList();
  touch(TouchPhase::kBegan, 100);
  touch(TouchPhase::kMoved, 120);
  touch(TouchPhase::kMoved, 160);
  EXPECT_EQ(list->getContentPosition().y, 40);  // half as fast beyond the limit
  touch(TouchPhase::kEnded, 160);
  EXPECT_EQ(takeHeard(), "began; moved down; moved down; ended; limit down; ");
  advance(200);
  const double halfWay = list->getContentPosition().y;
  EXPECT_NEAR(halfWay, 10, 2);

  touch(TouchPhase::kBegan, 100);  // stops it there, and lets it go on
  advance(200);
  EXPECT_NEAR(list->getContentPosition().y, halfWay, 1);
  touch(TouchPhase::kEnded, 100);
  advance(450);
  EXPECT_EQ(list->getContentPosition().y, 0);

  list->scrollToPosition({.y = kLowest + 100, .time = 0});
  throwUp();
  advance(kFrame);
  EXPECT_LT(list->getContentPosition().y, kLowest);
  advance(500);
  EXPECT_EQ(list->getContentPosition().y, kLowest);
}

TEST_F(ScrollViews, ComeBackSidewaysToo) {
  const auto list = newList({.scrollWidth = 1000});
  touch(TouchPhase::kBegan, 100, 100);
  touch(TouchPhase::kMoved, 150, 100);
  touch(TouchPhase::kMoved, 200, 100);
  touch(TouchPhase::kEnded, 200, 100);
  advance(100);
  EXPECT_GT(list->getContentPosition().x, 0);
  touch(TouchPhase::kBegan, 100, 100);
  touch(TouchPhase::kEnded, 100, 100);
  advance(500);
  EXPECT_EQ(list->getContentPosition().x, 0);
}

TEST_F(ScrollViews, StopDeadWithoutBounce) {
  const auto list = newList({.isBounceEnabled = false});
  touch(TouchPhase::kBegan, 100);
  touch(TouchPhase::kMoved, 160);
  EXPECT_EQ(list->getContentPosition().y, 0);
  touch(TouchPhase::kEnded, 160);
  list->scrollToPosition({.y = kLowest + 10, .time = 0});
  takeHeard();
  throwUp();
  EXPECT_EQ(list->getContentPosition().y, kLowest);
  advance(100);
  EXPECT_EQ(list->getContentPosition().y, kLowest);
}

TEST_F(ScrollViews, GlideALittleAfterACarefulDrag) {
  for (const double from : {0.0, -500.0, -3000.0}) {  // wherever the content is
    const auto list = newList({.horizontalScrollDisabled = true, .isBounceEnabled = false});
    list->scrollToPosition({.y = from, .time = 0});
    touch(TouchPhase::kBegan, 300);
    drag(300, 286, 7);
    advance(5 * kFrame);
    touch(TouchPhase::kEnded, 286);
    const double lifted = list->getContentPosition().y;
    advance(3000);
    EXPECT_NEAR(lifted - list->getContentPosition().y, 62, 1) << from;
    list->destroy();
  }
}

// --- touches of others ----------------------------------------------------------------------------------------------

TEST_F(ScrollViews, TakeATouchOverFromAButton) {
  const auto list = newList();
  int pressed = 0, released = 0;
  const auto button = list->insert(make<WidgetButton>(
      ButtonStyle{.width = 100, .height = 60, .shape = ButtonShape::kRectangle, .fillColor = {Colour()}},
      {.onPress = [&] { ++pressed; },
       .onRelease = [&] { ++released; },
       .onDrag =
           [&](ButtonEvent& event) {
             if (std::abs(event.y - event.yStart) >= 12) list->takeFocus(event);
           }}));
  button->x = 160;
  button->y = 240;
  advance(2 * kFrame);

  touch(TouchPhase::kBegan, 240);
  touch(TouchPhase::kMoved, 231);
  EXPECT_TRUE(button->isPressed());
  EXPECT_EQ(takeHeard(), "");
  touch(TouchPhase::kMoved, 220);
  EXPECT_FALSE(button->isPressed());
  EXPECT_EQ(takeHeard(), "began; ");
  EXPECT_EQ(list->getContentPosition().y, 0);
  touch(TouchPhase::kMoved, 180);
  EXPECT_EQ(list->getContentPosition().y, -40);
  touch(TouchPhase::kMoved, 190);  // on the button again
  touch(TouchPhase::kEnded, 190);
  EXPECT_EQ(takeHeard(), "moved up; moved down; ended; ");
  EXPECT_EQ(pressed, 1);
  EXPECT_EQ(released, 0);

  advance(500);
  const double y = button->contentBounds().centre().y;
  touch(TouchPhase::kBegan, y);
  touch(TouchPhase::kEnded, y);
  EXPECT_EQ(released, 1);
}

TEST_F(ScrollViews, TakeATouchOverFromEachOther) {
  const auto outer = newList();
  const auto inner = outer->insert(make<ScrollView>({.height = 200, .scrollHeight = 400}));
  advance(2 * kFrame);
  touch(TouchPhase::kBegan, 50);
  touch(TouchPhase::kMoved, 100);
  EXPECT_EQ(inner->getContentPosition().y, 50);
  TouchEvent event(TouchPhase::kMoved, {160, 100}, 1);
  event.target = inner.get();
  outer->takeFocus(event);
  touch(TouchPhase::kMoved, 60);
  EXPECT_EQ(outer->getContentPosition().y, -40);
  advance(450);
  EXPECT_EQ(inner->getContentPosition().y, 0);
}

TEST_F(ScrollViews, BeginWithTheFirstMoveTheyHearOf) {
  const auto list = newList({.x = 160, .y = 340, .height = 280});
  touch(TouchPhase::kBegan, 100);  // above it
  touch(TouchPhase::kMoved, 300);
  touch(TouchPhase::kMoved, 290);
  EXPECT_EQ(takeHeard(), "began; moved; moved up; ");
  EXPECT_EQ(list->getContentPosition().y, -10);
}

TEST_F(ScrollViews, IgnoreSmallMovesOnAndroid) {
  ApplicationSettings settings = testSettings();
  settings.facts->platformName = "Android";
  restart(settings);
  addLibraryModules();
  const auto list = newList();
  touch(TouchPhase::kBegan, 200);
  touch(TouchPhase::kMoved, 185);
  EXPECT_EQ(list->getContentPosition().y, 0);
  touch(TouchPhase::kMoved, 175);
  EXPECT_EQ(list->getContentPosition().y, -10);
  touch(TouchPhase::kEnded, 175);
  EXPECT_EQ(takeHeard(), "began; began; moved up; ended; ");
}

TEST_F(ScrollViews, HearTouchesWhileLocked) {
  const auto list = newList({.horizontalScrollDisabled = true, .verticalScrollDisabled = true});
  touch(TouchPhase::kBegan, 200);
  touch(TouchPhase::kMoved, 100);
  touch(TouchPhase::kEnded, 100);
  EXPECT_EQ(takeHeard(), "began; moved; ended; ");
  EXPECT_EQ(list->getContentPosition().y, 0);
  list->setIsLocked(false);
  touch(TouchPhase::kBegan, 200);
  touch(TouchPhase::kMoved, 150);
  EXPECT_EQ(list->getContentPosition().y, -50);
}

TEST_F(ScrollViews, MayBeEndedByTheirListener) {
  for (const TouchPhase last : {TouchPhase::kBegan, TouchPhase::kEnded, TouchPhase::kNone}) {  // that of a limit
    Ref<ScrollView> list;
    const auto endIt = [&](const ScrollEvent& event) {
      if (event.phase == last) std::exchange(list, {})->destroy();
    };
    list = app().stage.insert(make<ScrollView>({.scrollHeight = 1000, .listener = endIt}));
    touch(TouchPhase::kBegan, 100);
    touch(TouchPhase::kMoved, 150);
    touch(TouchPhase::kEnded, 150);
    advance(100);
    EXPECT_FALSE(list);
  }
  EXPECT_EQ(takePrinted(), "");

  Ref<ScrollView> list;
  int calls = 0;
  const auto endIt = [&] {
    ++calls;
    list->destroy();
  };
  list = app().stage.insert(make<ScrollView>({.x = 160, .y = 340, .height = 280, .listener = endIt}));
  touch(TouchPhase::kBegan, 100);  // above it
  touch(TouchPhase::kMoved, 300);
  EXPECT_EQ(calls, 1);
}

// --- by the program -------------------------------------------------------------------------------------------------

TEST_F(ScrollViews, ScrollToPlacesAndEnds) {
  const auto list = newList({.topPadding = 10, .bottomPadding = 20});
  EXPECT_EQ(list->getContentPosition().y, 10);
  throwUp();
  int completed = 0;
  list->scrollToPosition({.y = -600, .time = 3, .onComplete = [&] { ++completed; }});
  advance(100);
  EXPECT_EQ(list->getContentPosition().y, -600);
  EXPECT_EQ(completed, 1);

  list->scrollTo(ScrollEnd::kBottom, 400, [&] { ++completed; });
  advance(450);
  EXPECT_EQ(list->getContentPosition().y, kLowest - 20);
  list->scrollTo();
  advance(450);
  EXPECT_EQ(list->getContentPosition().y, 10);
  EXPECT_EQ(completed, 2);
}

TEST_F(ScrollViews, ComeBackSidewaysWhileTheProgramScrollsThemDown) {
  const auto list = newList({.scrollWidth = 1000});
  touch(TouchPhase::kBegan, 100, 100);
  touch(TouchPhase::kMoved, 200, 100);
  touch(TouchPhase::kEnded, 200, 100);
  EXPECT_GT(list->getContentPosition().x, 0);
  list->scrollToPosition({.y = -600});
  advance(450);
  EXPECT_EQ(list->getContentPosition(), (Point{0, -600}));
}

TEST_F(ScrollViews, ReachTheEndOfContentThatBeginsBelowTheTop) {
  const auto list = app().stage.insert(make<ScrollView>());
  const auto last = make<Rect>(160, 780, 320, 40);
  list->insert(make<Rect>(160, 120, 320, 40));
  list->insert(last);
  advance(2 * kFrame);
  list->scrollTo(ScrollEnd::kBottom, 100);
  advance(150);
  EXPECT_EQ(last->contentBounds().yMax, 480);
  throwUp();
  advance(3000);
  EXPECT_EQ(last->contentBounds().yMax, 480);
}

TEST_F(ScrollViews, StartWhereTheyWereSentWhileBeingFilled) {
  const auto map = app().stage.insert(make<ScrollView>({.horizontalScrollDisabled = true}));
  map->insert(make<Group>());
  bool isThere = false;
  map->scrollToPosition({.y = -900, .time = 3, .onComplete = [&] { isThere = true; }});
  map->insert(make<Group>());
  map->setScrollHeight(kContentHeight);
  advance(100);
  EXPECT_TRUE(isThere);
  EXPECT_EQ(map->getContentPosition().y, -900);

  map->insert(make<Group>());  // a new bar puts it back
  advance(2 * kFrame);
  EXPECT_EQ(map->getContentPosition().y, 0);
}

TEST_F(ScrollViews, CannotBeScaled) {
  const auto list = newList();
  takePrinted();
  list->xScale = 2;
  advance(kFrame);
  EXPECT_EQ(list->xScale, 1);
  EXPECT_EQ(takePrinted(), "newScrollView\tDoes not support scaling\n");
}

TEST_F(ScrollViews, GoByTheSettingsOfTheNewest) {
  const auto list = newList();
  const auto newest = make<ScrollView>({.isBounceEnabled = false});
  touch(TouchPhase::kBegan, 100);
  touch(TouchPhase::kMoved, 160);
  EXPECT_EQ(list->getContentPosition().y, 0);
}

// --- the scroll bar -------------------------------------------------------------------------------------------------

TEST_F(ScrollViews, ShowHowFarTheyAre) {
  const auto list = newList();
  const DisplayObject* bar = list->child(list->numChildren());
  ASSERT_STREQ(bar->kindName(), "group");
  EXPECT_EQ(bar->alpha, 0);
  EXPECT_EQ(bar->contentBounds(), (Bounds{315, 0, 320, 24}));

  touch(TouchPhase::kBegan, 400);
  touch(TouchPhase::kMoved, 380);
  EXPECT_EQ(bar->alpha, 1);
  EXPECT_NEAR(bar->contentBounds().yMin, 20 * (480 - 24) / (kContentHeight - 480), 1e-6);
  touch(TouchPhase::kMoved, 390);
  touch(TouchPhase::kEnded, 390);
  list->scrollTo(ScrollEnd::kBottom);
  advance(450);
  EXPECT_EQ(bar->contentBounds(), (Bounds{315, 456, 320, 480}));
  EXPECT_EQ(bar->alpha, 0);

  const auto bare = newList({.hideScrollBar = true});
  EXPECT_EQ(bare->numChildren(), 2U);
}
