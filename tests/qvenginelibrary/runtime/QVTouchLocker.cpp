#include "QVTouchLocker.h"

#include "LibraryModules.h"
#include "QVTouchControl.h"
#include "TestApplication.h"

class TouchLockers : public TestApplication {
 protected:
  TouchLockers() { addLibraryModules(); }

  Ref<Rect> newButton() {
    const Ref<Rect> button = group->insert(make<Rect>(50, 50, 40, 40));
    button->addListener("touch", [this] { ++touched; });
    return button;
  }
  int touchesOf(Point place) {
    touched = 0;
    app().touches.feed(TouchPhase::kBegan, place);
    app().touches.feed(TouchPhase::kEnded, place);
    return touched;
  }

  Ref<Group> group = app().stage.insert(make<Group>());
  int touched = 0;
};

TEST_F(TouchLockers, KeepTouchesFromWhatLiesBeneath) {
  newButton();
  lockGlobalTouch(*group, 8);
  lockGlobalTouch(*group, 8);
  EXPECT_EQ(group->numChildren(), 2U);
  EXPECT_EQ(group->child(2)->contentBounds(), (Bounds{-8, -8, 328, 488}));
  EXPECT_EQ(touchesOf({50, 50}), 0);
  newButton();
  EXPECT_EQ(touchesOf({50, 50}), 2);
  unlockTouch(*group);
  unlockTouch(*group);
  EXPECT_EQ(group->numChildren(), 2U);
  EXPECT_EQ(touchesOf({50, 50}), 4);
}

TEST_F(TouchLockers, LieOverTheGroupsOwnContent) {
  group->x = 100;
  newButton();
  lockLocalTouch(*group);
  EXPECT_EQ(group->child(2)->contentBounds(), (Bounds{130, 30, 170, 70}));
  const Ref<Rect> own = group->insert(newTouchLocker(0, 20, 20, 10.49999, 10.4));
  EXPECT_EQ(own->contentBounds(), (Bounds{111, 10, 131, 30}));
  unlockTouch(*group);
  EXPECT_EQ(own->parent(), group.get());

  own->destroy();
  for (int i = 0; i < 2; ++i) lockLocalTouch(*group, 8);  // the earlier lock is not part of the content
  EXPECT_EQ(group->child(2)->contentBounds(), (Bounds{122, 22, 178, 78}));
}

TEST_F(TouchLockers, TheTrackerFollowsTheFingerPressedLast) {
  group->insert(make<Rect>(160, 240, 320, 480));
  app().touches.isMultitouch = true;
  std::string log;
  app().events.addListener("touchControl", [&](TouchEvent& event) {
    log += nameOf(event.phase) + std::string(" ") + (event.id ? std::to_string(*event.id) : "all") + ", ";
  });
  const auto control = make<TouchControl>(group);
  control->activate();
  control->deactivate();
  EXPECT_EQ(std::exchange(log, {}), "ended all, ");
  EXPECT_EQ(control->place(), std::nullopt);
  control->activate();
  app().touches.feed(TouchPhase::kBegan, {10, 10}, 1);
  app().touches.feed(TouchPhase::kMoved, {15, 10}, 1);
  app().touches.feed(TouchPhase::kBegan, {20, 20}, 2);
  app().touches.feed(TouchPhase::kMoved, {12, 10}, 1);
  app().touches.feed(TouchPhase::kMoved, {25, 20}, 2);
  app().touches.feed(TouchPhase::kEnded, {25, 20}, 2);
  EXPECT_EQ(control->place(), (Point{10, 10}));
  app().touches.feed(TouchPhase::kMoved, {13, 10}, 1);
  EXPECT_EQ(std::exchange(log, {}), "began 1, moved 1, moved 2, moved 1, ");
  control->deactivate();
  app().touches.feed(TouchPhase::kEnded, {13, 10}, 1);
  EXPECT_EQ(log, "ended all, ");
}

TEST_F(TouchLockers, ATrackerThatEndsLetsGoOfItsFinger) {
  group->insert(make<Rect>(250, 400, 40, 40));
  auto control = make<TouchControl>(group);
  control->activate();
  app().touches.feed(TouchPhase::kBegan, {250, 400});
  control = nullptr;
  app().touches.feed(TouchPhase::kEnded, {250, 400});
  group = app().stage.insert(make<Group>());
  newButton();
  EXPECT_EQ(touchesOf({50, 50}), 2);
}

TEST_F(TouchLockers, ATrackerLeavesOtherFingersToOthers) {
  app().touches.isMultitouch = true;
  const auto other = app().stage.insert(make<Rect>(50, 50, 40, 40));
  int moves = 0;
  other->addListener("touch", [&](const TouchEvent& event) {
    if (event.phase == TouchPhase::kBegan) app().touches.setFocus(*other, event.id);
    moves += event.phase == TouchPhase::kMoved;
    return true;
  });
  const auto control = make<TouchControl>(group);
  control->activate();
  app().touches.feed(TouchPhase::kBegan, {50, 50}, 7);
  control->deactivate();
  app().touches.feed(TouchPhase::kMoved, {300, 400}, 7);
  EXPECT_EQ(moves, 1);
}
