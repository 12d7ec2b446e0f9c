// Which objects hear of a touch, and in which order.
#include "Touches.h"

#include "Mask.h"
#include "NativeInterface.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

/// A screen with two overlapping boxes in a group, and a wide one beneath.
class TouchesOnObjects : public TestApplication {
 protected:
  // The box is centred on x and 100, so with a width of 100 at x = 100 it covers 50 to 150. Its
  // listener's answer decides whether the touch goes on to what lies beneath.
  Ref<Rect> addBox(Group& group, const std::string& name, double x, double width, bool answer = false) {
    auto box = group.insert(make<Rect>(x, 100, width, 100));
    listen(*box, name, answer);
    return box;
  }
  void listen(DisplayObject& object, const std::string& name, bool answer = false) {
    // Each call adds the name and the first letter of the phase to the diary, so "boxb" means that
    // the box heard "began". The object is held by reference, as the listener belongs to it.
    object.addListener("touch", [this, name, answer, &object](TouchEvent& event) {
      EXPECT_EQ(event.target, &object);
      diary += name + nameOf(event.phase)[0] + " ";
      return answer;
    });
  }
  void feed(TouchPhase phase, double x, TouchId finger = 1) { touches.feed(phase, {x, 100}, finger); }
  // Empties the diary, so each check sees only what came since the last one.
  std::string takeDiary() { return std::exchange(diary, {}); }

  Touches& touches = application->touches;
  Stage& stage = application->stage;
  std::string diary;
};

}  // namespace

TEST_F(TouchesOnObjects, GoFromTheTopUpTheGroupsAndThenBeneath) {
  addBox(stage, "ground", 100, 200);
  const auto outer = stage.insert(make<Group>()), inner = outer->insert(make<Group>());
  listen(*outer, "outer");
  listen(*inner, "inner");
  const auto left = addBox(*inner, "left", 80, 100);
  const auto right = addBox(*inner, "right", 120, 100);
  feed(TouchPhase::kBegan, 100);
  // The right box was added last and lies on top. Its touch climbs through both groups before the
  // left box gets it, and the groups don't hear it a second time.
  EXPECT_EQ(takeDiary(), "rightb innerb outerb leftb groundb ");
  // The right box begins at 70, so now the left one brings the touch to the groups.
  feed(TouchPhase::kMoved, 45);
  EXPECT_EQ(takeDiary(), "leftm innerm outerm groundm ");
  listen(*left, "stop", true);
  feed(TouchPhase::kEnded, 100);
  // Both listeners of the left box hear the touch, but the answer of the second keeps it from the
  // ground.
  EXPECT_EQ(takeDiary(), "righte innere outere lefte stope ");
  // The three boxes only: groups hear touches through their children but are not found themselves.
  EXPECT_EQ(application->touches.objectsAt({100, 100}).size(), 3u);
}

TEST_F(TouchesOnObjects, FindWhatMayBeFound) {
  const auto box = addBox(stage, "box", 100, 100);
  const auto isFound = [&](double x = 100) { return !touches.objectsAt({x, 100}).empty(); };
  EXPECT_TRUE(isFound());
  EXPECT_TRUE(isFound(150));
  EXPECT_FALSE(isFound(151));
  box->isVisible = false;
  EXPECT_FALSE(isFound());
  // This has three states: true finds even an invisible object, false hides even a visible one,
  // and empty leaves it to visibility and alpha.
  box->isHitTestable = true;
  EXPECT_TRUE(isFound());
  box->isVisible = true;
  box->isHitTestable = false;
  EXPECT_FALSE(isFound());
  box->isHitTestable = {};
  box->alpha = 0;
  EXPECT_FALSE(isFound());
  box->alpha = 1;
  box->rotation = 45;
  // Turned by 45 degrees, the box reaches half its diagonal, about 70.7, from its centre, so 165
  // is inside while the upright box ended at 150.
  EXPECT_TRUE(isFound(165));

  // The container covers 80 to 120 and cuts off its children: 125 is missed although the turned
  // box reaches further.
  const auto window = stage.insert(make<Container>(40, 40));
  window->x = 100;
  window->y = 100;
  box->x = box->y = 0;
  window->insert(box);
  EXPECT_TRUE(isFound(115));
  EXPECT_FALSE(isFound(125));
}

TEST_F(TouchesOnObjects, StayWithTheHolderOfTheFocus) {
  addBox(stage, "ground", 160, 320);
  const auto group = stage.insert(make<Group>());
  listen(*group, "group");
  const auto box = addBox(*group, "box", 100, 50);
  box->addListener("touch", [&](TouchEvent& event) {
    if (event.phase == TouchPhase::kBegan) touches.setFocus(*event.target, event.id);
  });
  feed(TouchPhase::kBegan, 100);
  // Setting the focus doesn't stop the touch that is on its way, so the ground still hears
  // "began".
  EXPECT_EQ(takeDiary(), "boxb groupb groundb ");
  feed(TouchPhase::kMoved, 300);
  feed(TouchPhase::kEnded, 300);
  // At 300 the finger is off the box, yet the box and its group hear it and the ground doesn't.
  EXPECT_EQ(takeDiary(), "boxm groupm boxe groupe ");
  feed(TouchPhase::kBegan, 300);  // the focus ended with the touch
  feed(TouchPhase::kEnded, 300);
  EXPECT_EQ(takeDiary(), "groundb grounde ");

  feed(TouchPhase::kBegan, 100);
  touches.releaseFocus(1);
  feed(TouchPhase::kMoved, 300);
  // With the focus released, the same finger goes to whatever lies under it again.
  EXPECT_EQ(takeDiary(), "boxb groupb groundb groundm ");
  touches.setFocus(*box, 1);
  group->detach();
  feed(TouchPhase::kMoved, 300);
  stage.insert(group);
  feed(TouchPhase::kMoved, 300);
  // Leaving the stage costs the box its focus: it alone hears "cancelled", and putting the group
  // back doesn't restore the focus.
  EXPECT_EQ(takeDiary(), "boxc groundm groundm ");
  touches.setFocus(*box, 1);
  box->destroy();
  feed(TouchPhase::kMoved, 300);
  feed(TouchPhase::kEnded, 300);
  // A destroyed holder hears nothing more, not even "cancelled", and the touch goes to the ground.
  EXPECT_EQ(takeDiary(), "groundm grounde ");
}

TEST_F(TouchesOnObjects, OfAllFingersGoToOneHolder) {
  touches.isMultitouch = true;
  const auto box = addBox(stage, "box", 100, 50, true), other = addBox(stage, "other", 200, 50, true);
  feed(TouchPhase::kBegan, 200, 2);
  touches.setFocus(*other, 2);
  // Without a finger's id the focus takes in all fingers and outranks the one just set for finger
  // 2. Finger 3 goes to the box too, although it begins at 0, where nothing lies.
  touches.setFocus(*box);
  feed(TouchPhase::kMoved, 200, 2);
  feed(TouchPhase::kBegan, 0, 3);
  feed(TouchPhase::kEnded, 200, 2);
  feed(TouchPhase::kEnded, 0, 3);
  EXPECT_EQ(takeDiary(), "otherb boxm boxb boxe boxe ");
  touches.releaseFocusOf(*box);
  feed(TouchPhase::kBegan, 200);
  EXPECT_EQ(takeDiary(), "otherb ");
}

TEST_F(TouchesOnObjects, OfASecondFingerCountOnlyWhenAskedFor) {
  addBox(stage, "box", 100, 50);
  feed(TouchPhase::kBegan, 100, 1);
  feed(TouchPhase::kBegan, 100, 2);
  feed(TouchPhase::kMoved, 100, 2);
  feed(TouchPhase::kEnded, 100, 2);
  feed(TouchPhase::kEnded, 100, 1);
  // Several touches at once are off by default, so finger 2 leaves no trace and finger 1 still
  // ends properly.
  EXPECT_EQ(takeDiary(), "boxb boxe ");
}

TEST_F(TouchesOnObjects, SurviveWhatTheirListenersDo) {
  addBox(stage, "ground", 100, 200);
  const auto popup = stage.insert(make<Group>());
  const auto beneath = addBox(*popup, "beneath", 100, 50);
  const auto button = addBox(*popup, "button", 100, 50);
  button->addListener("touch", [popup = popup.get()] { popup->destroy(); });
  listen(*popup, "popup");
  feed(TouchPhase::kBegan, 100);
  // The button destroys its whole group while the touch is under way. The group and the box
  // beneath it are then passed over, but the ground, which still stands, is not.
  EXPECT_EQ(takeDiary(), "buttonb groundb ");
}

TEST_F(TouchesOnObjects, ThatTheSystemTakesAwayEndFarOff) {
  const auto box = addBox(stage, "box", 100, 50);
  Point last;
  box->addListener("touch", [&](TouchEvent& event) { last = {event.x, event.y}; });
  feed(TouchPhase::kBegan, 100);
  touches.cancelAll();
  feed(TouchPhase::kEnded, 100);
  EXPECT_EQ(takeDiary(), "boxb boxc ");
  // The "cancelled" event is placed outside the box, so a listener that compares it with the
  // bounds sees the finger elsewhere. The later "ended" is dropped.
  EXPECT_FALSE(box->contentBounds().contains(last));

  feed(TouchPhase::kBegan, 100);
  // An alert takes running touches away in the same manner.
  application->native.showAlert("Question", "", {"Yes"});
  feed(TouchPhase::kEnded, 100);
  EXPECT_EQ(takeDiary(), "boxb boxc ");
}

TEST_F(TouchesOnObjects, CarryTheirPlaceAndTime) {
  const auto group = stage.insert(make<Group>());
  group->x = 50;
  const auto box = group->insert(make<Rect>(0, 100, 50, 50));
  TouchEvent seen;
  box->addListener("touch", [&](TouchEvent& event) { seen = event; });
  application->step(100);
  feed(TouchPhase::kBegan, 40);
  touches.feed(TouchPhase::kMoved, {60, 110}, 1, 95);
  // The place is that of the stage, not of the group that is moved by 50. The start stays where
  // the finger came down.
  EXPECT_EQ((Point{seen.x, seen.y}), (Point{60, 110}));
  EXPECT_EQ((Point{seen.xStart, seen.yStart}), (Point{40, 100}));
  EXPECT_EQ(seen.time, 95);
  touches.feed(TouchPhase::kMoved, {60, 110}, 1, 105);
  EXPECT_EQ(seen.time, 100);  // not later than the frame
}

TEST_F(TouchesOnObjects, MayBeRenamedAndSentOn) {
  const auto group = stage.insert(make<Group>());
  const auto box = addBox(*group, "box", 100, 50);
  listen(*group, "group");
  application->events.addListener("drag", [this] { diary += "drag "; });
  application->events.addListener("touch", [this](TouchEvent& event) { diary += event.target ? "taken " : "free "; });
  // The box's listener changes the event it was given and sends it on. The group must still hear
  // an ordinary touch afterwards, and the application's own listeners get it last, without a
  // target.
  box->addListener("touch", [](TouchEvent& event) {
    event.name = "drag";
    app().events.dispatch(event);
  });
  feed(TouchPhase::kBegan, 100);
  EXPECT_EQ(takeDiary(), "boxb drag groupb free ");
}

TEST_F(TouchesOnObjects, ThatAreMadeUpGoToOneObject) {
  const auto box = addBox(stage, "box", 100, 50, true);
  TouchEvent event(TouchPhase::kEnded, {5, 5});
  // The event goes straight to the box although (5, 5) lies outside it, and the listener's answer
  // comes back.
  EXPECT_EQ(dispatchTouch(*box, event), Value(true));
  EXPECT_EQ(takeDiary(), "boxe ");
}

TEST_F(TouchesOnObjects, MakeTapsWhereTheyBeganAndEnd) {
  const auto lower = stage.insert(make<Rect>(100, 100, 200, 50)), upper = stage.insert(make<Rect>(100, 100, 50, 50));
  lower->addListener("tap", [this] { diary += "lower "; });
  const ListenerId listener = upper->addListener("tap", [this] {
    diary += "upper ";
    return true;
  });
  // Only the place where the finger comes down and the place where it is lifted matter here. The
  // lower box covers 0 to 200, the upper one 75 to 125.
  const auto drag = [this](double from, double to) {
    feed(TouchPhase::kBegan, from);
    feed(TouchPhase::kEnded, to);
    return takeDiary();
  };
  EXPECT_EQ(drag(100, 110), "upper ");
  // An object gets a tap only if the touch both began and ended on it: 180 is off the upper box
  // but still on the lower one, which covers both places.
  EXPECT_EQ(drag(100, 180), "lower ");
  EXPECT_EQ(drag(180, 100), "lower ");
  EXPECT_EQ(drag(100, 250), "");
  upper->removeListener(listener);
  // Without a listener the upper box no longer holds the tap back from the lower one.
  EXPECT_EQ(drag(100, 110), "lower ");
  feed(TouchPhase::kBegan, 100);
  touches.cancelAll();
  EXPECT_EQ(takeDiary(), "");
}
