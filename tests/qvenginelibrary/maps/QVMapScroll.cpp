#include "QVMapScroll.h"

#include "LibraryModules.h"
#include "TestApplication.h"
#include "WidgetButton.h"

namespace {

constexpr double kFrame = 1000.0 / 60;
constexpr Bounds kWindow{0, 40, 320, 440};  // 320 x 400
constexpr double kWidth = 1280, kHeight = 1600;

}  // namespace

class MapScrollers : public TestApplication {
 protected:
  MapScrollers() {
    addLibraryModules();
    app().touches.isMultitouch = true;
  }

  /// A map that is four times as large as the window, in whose corner it begins.
  Ref<QVMapScroll> show(QVMapScroll::Params params = {.max = 2}) {
    const auto map = app().stage.insert(make<Group>());
    map->insert(make<Rect>(kWidth / 2, kHeight / 2, kWidth, kHeight));
    map->y = kWindow.yMin;
    params.borders = kWindow;
    return addMapScrolling(map, params);
  }
  static Point placeOf(const QVMapScroll& scroller) { return {scroller.map->x, scroller.map->y - kWindow.yMin}; }

  /// One frame in which a finger does something.
  void touch(TouchPhase phase, Point place, TouchId finger = 1) {
    application->step(kFrame, [&] { app().touches.feed(phase, place, finger); });
  }
  /// Brings a second finger beside the first one, so many units away.
  void spread(std::initializer_list<double> distances) {
    touch(TouchPhase::kBegan, {100, 200});
    touch(TouchPhase::kBegan, {100 + *distances.begin(), 200}, 2);
    for (const double distance : distances) touch(TouchPhase::kMoved, {100 + distance, 200}, 2);
  }
  void lift() {
    touch(TouchPhase::kEnded, {100, 200}, 2);
    touch(TouchPhase::kEnded, {100, 200});
  }
};

TEST_F(MapScrollers, FollowAFingerUpToTheEdges) {
  const auto scroller = show();
  touch(TouchPhase::kBegan, {200, 300});
  touch(TouchPhase::kMoved, {150, 200});
  EXPECT_EQ(placeOf(*scroller), (Point{-50, -100}));
  touch(TouchPhase::kMoved, {210, 210});
  EXPECT_EQ(placeOf(*scroller), (Point{0, -90}));
  for (int i = 0; i < 30; ++i) touch(TouchPhase::kMoved, {210.0 - 100 * i, 210});
  EXPECT_EQ(placeOf(*scroller), (Point{320 - kWidth, -90}));
  touch(TouchPhase::kCancelled, {0, 0});

  scroller->map->yScale = 0.125;  // lower than the window, and within it
  for (const double top : {0, 50, 200}) {
    scroller->map->x = 320 - kWidth;
    scroller->map->y = kWindow.yMin + top;
    touch(TouchPhase::kBegan, {200, 100});
    touch(TouchPhase::kMoved, {210, 200});
    touch(TouchPhase::kMoved, {220, 50});
    EXPECT_EQ(placeOf(*scroller), (Point{340 - kWidth, top}));
    touch(TouchPhase::kCancelled, {0, 0});
  }
}

TEST_F(MapScrollers, GlideAfterAQuickSwipe) {
  const struct {
    double time;
    bool isThrown;
  } kCases[] = {{200, true}, {250, false}};
  for (const auto& [time, isThrown] : kCases) {
    const auto scroller = show();
    app().touches.feed(TouchPhase::kBegan, {300, 400});
    app().touches.feed(TouchPhase::kMoved, {100, 400});
    advance(time);
    app().touches.feed(TouchPhase::kEnded, {100, 400});
    advance(kFrame);
    const double start = placeOf(*scroller).x;
    EXPECT_EQ(start, -200);
    advance(kFrame);
    EXPECT_NEAR(placeOf(*scroller).x, isThrown ? start - kFrame : start, 1e-6);  // a unit a millisecond
    advance(kFrame);
    EXPECT_NEAR(placeOf(*scroller).x, isThrown ? start - 1.9 * kFrame : start, 1e-6);
    advance(1000);
    // The last frame is the one that leaves less than a quarter of a unit.
    EXPECT_NEAR(placeOf(*scroller).x, isThrown ? start - kFrame * (1 - std::pow(0.9, 14)) / 0.1 : start, 1e-6);
    scroller->destroy();
  }
}

TEST_F(MapScrollers, ZoomUnderTwoFingers) {
  const auto scroller = show();
  const auto scale = [&] { return std::round(scroller->map->xScale * 1e6) / 1e6; };
  spread({100, 104});  // not enough yet
  EXPECT_EQ(scale(), 1);
  touch(TouchPhase::kMoved, {206, 200}, 2);
  EXPECT_EQ(scale(), 1.05);
  touch(TouchPhase::kMoved, {202, 200}, 2);
  EXPECT_EQ(scale(), 1.05);
  lift();
  spread({20});  // a new pinch doesn't begin where the last one ended
  EXPECT_EQ(scale(), 1.05);
  touch(TouchPhase::kMoved, {110, 200}, 2);
  EXPECT_EQ(scale(), 0.9975);

  touch(TouchPhase::kEnded, {110, 200}, 2);  // the other one goes on to drag, and throws nothing
  const Point before = placeOf(*scroller);
  touch(TouchPhase::kMoved, {90, 190});
  touch(TouchPhase::kEnded, {50, 150});
  advance(100);
  EXPECT_EQ(placeOf(*scroller), (Point{before.x - 10, before.y - 10}));

  scroller->canZoom(false);
  spread({20, 200});
  EXPECT_EQ(scale(), 0.9975);
}

TEST_F(MapScrollers, ZoomWithinTheirLimits) {
  const auto scroller = show();
  scroller->map->translate(-480, -600);
  scroller->zoom(1.5);
  EXPECT_EQ(placeOf(*scroller), (Point{-800, -1000}));  // the middle has stayed
  scroller->zoom(10);
  EXPECT_EQ(scroller->map->xScale, 2);
  EXPECT_EQ(scroller->getMaxZoomOut(), 0.125);
  scroller->zoom(0);
  EXPECT_EQ(scroller->map->xScale, 0.25);
  EXPECT_EQ(placeOf(*scroller), Point{});

  const auto whole = show({.max = 2, .limitByLargerSide = true});
  whole->map->yScale = 0.5;
  whole->zoom(0.01);
  EXPECT_EQ(whole->map->yScale, 0.125);
  EXPECT_EQ(placeOf(*whole), (Point{0, 100}));  // in the middle of the window
}

TEST_F(MapScrollers, ShowWhereTheyAreByBars) {
  const auto scroller = show();
  const MapScrollBars& bars = *scroller->barGroup;
  EXPECT_EQ(bars.bottom.slider->contentBounds(), (Bounds{0, 442.5, 80, 447.5}));
  EXPECT_EQ(bars.side.slider->contentBounds(), (Bounds{322.5, 40, 327.5, 140}));
  touch(TouchPhase::kBegan, {200, 300});
  touch(TouchPhase::kMoved, {160, 200});
  touch(TouchPhase::kCancelled, {160, 200});
  EXPECT_EQ(bars.side.slider->contentBounds(), (Bounds{322.5, 65, 327.5, 165}));
  EXPECT_EQ(bars.alpha, 1);
  advance(450);
  EXPECT_EQ(bars.alpha, 1);
  advance(300);
  EXPECT_NEAR(bars.alpha, 0.5, 0.1);
  advance(300);
  EXPECT_EQ(bars.alpha, 0);

  scroller->zoom(2);
  advance(160);
  EXPECT_EQ(bars.alpha, 1);
  EXPECT_EQ(bars.side.slider->contentHeight(), 50);
  const Point before = placeOf(*scroller);
  const Point slider = bars.side.slider->contentBounds().centre();
  for (const bool isEnabled : {false, true}) {
    if (isEnabled) scroller->enableBarControl();
    touch(TouchPhase::kBegan, slider);
    touch(TouchPhase::kMoved, {0, slider.y + 10});
    touch(TouchPhase::kEnded, {0, slider.y + 10});
    EXPECT_NEAR(placeOf(*scroller).y, isEnabled ? before.y - 80 : before.y, 1e-6);
  }
  EXPECT_NEAR(bars.side.slider->contentBounds().centre().y, slider.y + 10, 1e-6);

  const Point across = bars.bottom.slider->contentBounds().centre(), held = placeOf(*scroller);
  touch(TouchPhase::kBegan, across, 1);  // each slider by a finger of its own
  touch(TouchPhase::kBegan, bars.side.slider->contentBounds().centre(), 2);
  touch(TouchPhase::kMoved, {across.x + 1, across.y}, 1);
  EXPECT_NEAR(placeOf(*scroller).x, held.x - 8, 1e-6);
  scroller->hideBars();
  EXPECT_FALSE(bars.side.slider->isVisible);
}

TEST_F(MapScrollers, BringAPointToTheMiddle) {
  const auto scroller = show();
  std::string heard;
  const auto hear = [&](const char* name) {
    return
        [&heard, name](QVMapScroll::FocusResult result) { heard += name + std::string(result.cancelled ? "-" : "+"); };
  };
  scroller->focusOnPoint(410, 200, hear("a"));
  advance(kFrame);
  EXPECT_NEAR(placeOf(*scroller).x, -10, 1e-6);
  touch(TouchPhase::kBegan, {200, 300});  // nobody else moves it now
  touch(TouchPhase::kMoved, {300, 300});
  EXPECT_NEAR(placeOf(*scroller).x, -30, 1e-6);
  touch(TouchPhase::kEnded, {300, 300});

  scroller->focusOnPoint(660, 700, hear("b"));
  EXPECT_EQ(heard, "a-");
  scroller->gameObject_pause();  // whoever sent it there waits for it
  advance(25 * kFrame + 1);
  scroller->gameObject_resume();
  EXPECT_EQ(heard, "a-b+");
  EXPECT_NEAR(placeOf(*scroller).x, -500, 1e-6);
  EXPECT_NEAR(placeOf(*scroller).y, -500, 1e-6);
  touch(TouchPhase::kBegan, {200, 300});
  touch(TouchPhase::kMoved, {210, 300});
  EXPECT_NEAR(placeOf(*scroller).x, -490, 1e-6);
  touch(TouchPhase::kEnded, {210, 300});

  scroller->focusOnPoint(700, 800);
  advance(200, kFrame);
  scroller->zoom(1.5);  // on the way
  advance(500, kFrame);
  const Point found = scroller->map->localToContent({700, 800}), middle = kWindow.centre();
  EXPECT_NEAR(found.x, middle.x, 1e-6);
  EXPECT_NEAR(found.y, middle.y, 1e-6);
}

TEST_F(MapScrollers, LeaveTapsToWhatIsOnTheMap) {
  const auto scroller = show({.max = 2, .useOverlay = true});
  int taps = 0;
  const ButtonStyle face{.width = 80, .height = 40, .shape = ButtonShape::kRoundedRectangle};
  const auto button = scroller->map->insert(
      make<WidgetButton>(face, WidgetButton::Params{.label = "castle", .onRelease = [&](ButtonEvent&) { ++taps; }}));
  button->x = button->y = 160;  // at 200 on the screen

  touch(TouchPhase::kBegan, {160, 200});
  EXPECT_TRUE(button->isPressed());
  touch(TouchPhase::kMoved, {163, 200});
  touch(TouchPhase::kEnded, {163, 200});
  EXPECT_EQ(taps, 1);
  EXPECT_EQ(placeOf(*scroller), Point{});

  touch(TouchPhase::kBegan, {160, 200});  // a drag is for the map
  touch(TouchPhase::kMoved, {140, 200});
  EXPECT_FALSE(button->isPressed());
  touch(TouchPhase::kMoved, {110, 200});
  EXPECT_EQ(placeOf(*scroller).x, -30);
  touch(TouchPhase::kCancelled, {110, 200});

  touch(TouchPhase::kBegan, {130, 200}, 7);  // and so are two fingers
  touch(TouchPhase::kBegan, {230, 200}, 8);
  EXPECT_FALSE(button->isPressed());
  touch(TouchPhase::kMoved, {231, 200}, 8);
  touch(TouchPhase::kMoved, {260, 200}, 8);
  EXPECT_EQ(scroller->map->xScale, 1.05);
  touch(TouchPhase::kEnded, {260, 200}, 8);
  touch(TouchPhase::kEnded, {130, 200}, 7);
  EXPECT_EQ(taps, 1);
}

TEST_F(MapScrollers, SurviveWhateverTheirOwnersDo) {
  const auto scroller = show();
  touch(TouchPhase::kBegan, {300, 300});
  touch(TouchPhase::kMoved, {200, 300});
  touch(TouchPhase::kEnded, {200, 300});
  scroller->focusOnPoint(600, 600);
  advance(50);
  scroller->gameObject_stop();
  const Point place = placeOf(*scroller);
  touch(TouchPhase::kBegan, {300, 300});
  touch(TouchPhase::kMoved, {200, 300});
  advance(1000);
  EXPECT_EQ(placeOf(*scroller), place);
  scroller->gameObject_start();
  touch(TouchPhase::kMoved, {200, 300});
  touch(TouchPhase::kMoved, {190, 300});
  EXPECT_EQ(placeOf(*scroller).x, place.x - 10);
  touch(TouchPhase::kEnded, {190, 300});

  scroller->focusOnPoint(600, 600, [&] { scroller->destroy(); });
  advance(1000);
  EXPECT_TRUE(scroller->isDestroyed());
  EXPECT_FALSE(app().events.hasListeners("frame"));
  scroller->zoom(2);
  scroller->focusOnPoint(0, 0);
}
