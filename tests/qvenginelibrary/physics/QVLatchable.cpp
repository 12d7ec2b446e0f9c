#include "QVLatchable.h"

#include "LibraryModules.h"
#include "TestApplication.h"

namespace {

class Nest : public Rect, public Latch {
 public:
  Nest(Point place, std::string type) : Rect(place.x, place.y, 40, 40), Latch{.latchType = std::move(type)} {
    app().physics.addBody(*this, BodyKind::kStatic, {{.isSensor = true}});
  }
};

}  // namespace

class Latchables : public TestApplication {
 protected:
  Latchables() {
    addLibraryModules();
    app().physics.start();
  }
  Ref<Nest> nest(Point place, std::string type = "nest") { return screen->insert(make<Nest>(place, std::move(type))); }
  QVLatchable::Params params() {
    const auto note = [this](std::string what) {
      return [this, what](QVLatchable&, DisplayObject* latch) {
        heard += what + (latch ? " " : " nothing ");
        if (onLatch) onLatch();
      };
    };
    return {.width = 40,
            .height = 40,
            .latchesTo = {"nest"},
            .onHoverLatch = [this] { ++hovers; },
            .onUnhoverLatch = [this] { --hovers; },
            .onLatch = note("leaves"),
            .onDidLatch = note("arrives")};
  }
  Ref<QVLatchable> egg(Point place) {
    auto made = screen->insert(make<QVLatchable>(params()));
    made->x = place.x;
    made->y = place.y;
    made->gameObject_start(true);
    advance(50);
    return made;
  }
  void touch(TouchPhase phase, Point place) { app().touches.feed(phase, place); }
  void drag(Point from, Point to) {
    touch(TouchPhase::kBegan, from);
    touch(TouchPhase::kMoved, to);
    advance(200);
    touch(TouchPhase::kEnded, to);
  }
  void expectAt(const DisplayObject& object, Point place) {
    EXPECT_NEAR(object.x, place.x, 1);
    EXPECT_NEAR(object.y, place.y, 1);
  }

  Ref<Group> screen = app().stage.insert(make<Group>());
  std::string heard;
  int hovers = 0;
  std::function<void()> onLatch;
};

TEST_F(Latchables, TravelToTheNearestFreeLatch) {
  screen->x = 20;
  const Ref<Nest> near = nest({190, 120}), far = nest({240, 120}), basket = nest({205, 105}, "basket");
  const Ref<QVLatchable> moved = egg({50, 400});
  drag({70, 400}, {230, 115});
  EXPECT_EQ(hovers, 3) << "others are told of too";
  EXPECT_EQ(moved->currentLatch(), near);
  EXPECT_EQ(heard, "leaves ");
  touch(TouchPhase::kBegan, {230, 115});
  advance(500);
  EXPECT_EQ(heard, "leaves arrives ") << "it can't be grabbed on the way";
  touch(TouchPhase::kEnded, {230, 115});
  expectAt(*moved, {190, 120});

  drag({210, 120}, {60, 300});
  advance(500);
  expectAt(*moved, {190, 120});  // no other is in reach
  EXPECT_EQ(hovers, 2);

  near->latchFull = far->latchFull = true;
  moved->setCurrentLatch(nullptr);
  heard.clear();
  drag({210, 120}, {250, 120});
  advance(500);
  expectAt(*moved, {230, 120});  // dropped
  EXPECT_EQ(heard, "");
}

TEST_F(Latchables, ForgetALatchThatTheyHaveLeft) {
  const Ref<Nest> first = nest({60, 60}), second = nest({260, 60});
  const Ref<QVLatchable> moved = egg({160, 400});
  moved->latchTo(first.get());  // from afar
  advance(1000);
  expectAt(*moved, {60, 60});
  drag({60, 60}, {260, 70});
  advance(500);
  EXPECT_EQ(moved->currentLatch(), second);
  drag({260, 60}, {160, 300});
  advance(500);
  expectAt(*moved, {260, 60});
  second->destroy();
  EXPECT_EQ(moved->currentLatch(), nullptr);
  EXPECT_EQ(moved->getPreferredLatch(), nullptr);
}

TEST_F(Latchables, AreDraggedOnlyWhileActive) {
  const Ref<QVLatchable> moved = egg({100, 100});
  moved->gameObject_stop();
  moved->gameObject_start();
  drag({100, 100}, {200, 200});
  expectAt(*moved, {100, 100});
  moved->setLatchControlsActive(true);
  touch(TouchPhase::kBegan, {100, 100});
  touch(TouchPhase::kMoved, {200, 200});
  advance(200);
  expectAt(*moved, {200, 200});
  moved->gameObject_stop();  // half-way
  touch(TouchPhase::kMoved, {300, 300});
  advance(200);
  expectAt(*moved, {200, 200});
  moved->gameObject_start(true);
  drag({200, 200}, {150, 150});
  expectAt(*moved, {150, 150});

  moved->gameObject_stop();
  EXPECT_THROW(moved->gameObject_start("yes"), Error);
}

TEST_F(Latchables, MayLoseTheFingerOrBeSentElsewhereByTheirOwnTouch) {
  const Ref<Nest> goal = nest({200, 100});
  QVLatchable::Params sent = params();
  sent.onTouch = [&](QVLatchable& moved, const TouchEvent& event) {
    if (event.phase == TouchPhase::kBegan) moved.latchTo(goal.get());
  };
  const auto moved = screen->insert(make<QVLatchable>(sent));
  moved->gameObject_start(true);
  drag({0, 0}, {0, 0});
  advance(500);
  expectAt(*moved, {200, 100});

  sent.onTouch = [] { app().touches.cancelAll(); };
  screen->insert(make<QVLatchable>(sent))->gameObject_start(true);
  touch(TouchPhase::kBegan, {0, 0});
  int touches = 0;
  screen->insert(make<Rect>(300, 300, 10, 10))->addListener("touch", [&] { ++touches; });
  touch(TouchPhase::kBegan, {300, 300});
  EXPECT_EQ(touches, 1) << "the first one holds no finger";
}

TEST_F(Latchables, SurviveTheirOwnCallbacks) {
  const Ref<Nest> goal = nest({200, 100});
  for (const char* moment : {"leaves ", "leaves arrives "}) {
    heard.clear();
    Ref<QVLatchable> moved = egg({50, 100});
    onLatch = [&] {
      if (heard == moment) std::exchange(moved, {})->destroy();
    };
    drag({50, 100}, {190, 100});
    advance(1000);
    EXPECT_EQ(heard, moment);
    EXPECT_EQ(screen->numChildren(), 1U);
  }
  const Ref<QVLatchable> moved = egg({50, 100});
  onLatch = [&] { moved->gameObject_stop(); };
  heard.clear();
  drag({50, 100}, {190, 100});
  advance(1000);
  EXPECT_EQ(heard, "leaves ");
  drag({moved->x, moved->y}, {50, 300});
  EXPECT_LT(moved->y, 110) << "it takes no touch after that";
}

TEST_F(Latchables, StayWithTheFingerWithoutABody) {
  const Ref<Nest> goal = nest({200, 100});
  QVLatchable::Params bodiless = params();
  bodiless.customBuilder = [](QVLatchable&) {};
  const auto moved = screen->insert(make<QVLatchable>(bodiless));
  moved->gameObject_start(true);
  touch(TouchPhase::kBegan, {0, 0});
  moved->latchTo(goal.get());
  EXPECT_EQ(moved->currentLatch(), nullptr);
}

TEST_F(Latchables, TakeTheFingerAfterTheirOwnTouch) {
  const auto other = screen->insert(make<Rect>(300, 300, 10, 10));
  QVLatchable::Params giving = params();
  giving.onTouch = [&](QVLatchable&, const TouchEvent& event) {
    if (event.phase == TouchPhase::kBegan) app().touches.setFocus(*other, event.id);
  };
  const auto moved = screen->insert(make<QVLatchable>(giving));
  moved->gameObject_start(true);
  drag({0, 0}, {50, 50});
  const Ref<Nest> goal = nest({200, 100});
  moved->latchTo(goal.get());
  advance(1000);
  expectAt(*moved, {200, 100});
}
