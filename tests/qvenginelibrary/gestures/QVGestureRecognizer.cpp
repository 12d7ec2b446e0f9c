#include "QVGestureRecognizer.h"

#include "LibraryModules.h"
#include "Shapes.h"
#include "TestApplication.h"

class Gestures : public TestApplication {
 protected:
  Gestures() {
    addLibraryModules();
    recognizer->start();
  }

  Ref<QVGestureRecognizer> newRecognizer() {
    return make<QVGestureRecognizer>(
        {.group = area.get(),
         .parentGroup = screen.get(),
         .callback = [this](Gesture gesture, std::size_t count, const GestureTouches& touches) {
           EXPECT_EQ(touches.size(), count);
           heard += std::string(nameOf(gesture)) + " " + std::to_string(count) + " ";
           if (onGesture) onGesture();
         }});
  }
  void touch(TouchPhase phase, Point place, TouchId finger = 1) { app().touches.feed(phase, place, finger); }
  /// Draws a line from the middle of the area and lifts the finger there.
  std::string drawn(double right, double down) {
    heard.clear();
    touch(TouchPhase::kBegan, kMiddle);
    touch(TouchPhase::kMoved, {kMiddle.x + right, kMiddle.y + down});
    touch(TouchPhase::kEnded, {kMiddle.x + right, kMiddle.y + down});
    return heard;
  }
  /// Whether a finger reaches what lies beneath the whole screen.
  bool isOtherTouchable() {
    int touched = 0;
    const ListenerId listener = other->addListener("touch", [&] { ++touched; });
    touch(TouchPhase::kBegan, {310, 470}, 9);
    touch(TouchPhase::kEnded, {310, 470}, 9);
    other->removeListener(listener);
    return touched == 2;
  }

  static constexpr Point kMiddle{100, 100};
  Ref<Group> screen = app().stage.insert(make<Group>());
  Ref<Rect> area = screen->insert(make<Rect>(100, 100, 200, 200));
  Ref<Rect> other = app().stage.insert(make<Rect>(310, 470, 10, 10));
  std::string heard;
  std::function<void()> onGesture;
  Ref<QVGestureRecognizer> recognizer = newRecognizer();
};

TEST_F(Gestures, AreToldByTheWayOfTheFinger) {
  const struct {
    double right, down;
    const char* gesture;
  } kCases[] = {{35, 20, "kSwipeRight 1 "},
                {35, 30, "kSwipeBottomRight 1 "},
                {35, 25, ""},
                {35, -30, "kSwipeUpperRight 1 "},
                {-30, 0, "kSwipeLeft 1 "},
                {-30, 30, "kSwipeBottomLeft 1 "},
                {-30, -31, "kSwipeUpperLeft 1 "},
                {-15, -40, "kSwipeUp 1 "},
                {0, 30, "kSwipeDown 1 "},
                {-25, -40, ""},
                {10, -10, "kTap 1 "},
                {15, 0, ""}};
  for (const auto& [right, down, gesture] : kCases) EXPECT_EQ(drawn(right, down), gesture) << right << " " << down;
}

TEST_F(Gestures, SeveralFingersDrawTheSame) {
  touch(TouchPhase::kBegan, {100, 100}, 1);
  touch(TouchPhase::kBegan, {100, 150}, 2);
  touch(TouchPhase::kMoved, {140, 100}, 1);
  EXPECT_EQ(heard, "") << "the second finger still rests";
  touch(TouchPhase::kMoved, {140, 150}, 2);
  EXPECT_EQ(heard, "kSwipeRight 2 ");
  touch(TouchPhase::kMoved, {190, 150}, 2);
  touch(TouchPhase::kEnded, {190, 150}, 2);
  touch(TouchPhase::kEnded, {140, 100}, 1);
  EXPECT_EQ(heard, "kSwipeRight 2 ") << "once";

  heard.clear();
  touch(TouchPhase::kBegan, {100, 100}, 1);
  touch(TouchPhase::kBegan, {100, 150}, 2);
  touch(TouchPhase::kEnded, {100, 100}, 1);
  touch(TouchPhase::kEnded, {100, 150}, 2);
  EXPECT_EQ(heard, "kTap 2 ");

  // One ends as no gesture, far outside the group, after the other has been lifted.
  touch(TouchPhase::kBegan, {100, 100}, 1);
  touch(TouchPhase::kBegan, {100, 150}, 2);
  touch(TouchPhase::kEnded, {100, 100}, 1);
  touch(TouchPhase::kMoved, {125, 300}, 2);
  touch(TouchPhase::kEnded, {125, 300}, 2);
  EXPECT_EQ(drawn(0, 0), "kTap 1 ") << "nothing is left of it";
}

TEST_F(Gestures, GiveTheTouchesBackHoweverTheyEnd) {
  EXPECT_TRUE(isOtherTouchable());
  touch(TouchPhase::kBegan, kMiddle);
  EXPECT_FALSE(isOtherTouchable());

  recognizer->stop(true);
  EXPECT_TRUE(isOtherTouchable()) << "stopped";
  touch(TouchPhase::kMoved, {180, 100});
  touch(TouchPhase::kEnded, {180, 100});
  EXPECT_EQ(heard, "");
  recognizer->start();
  EXPECT_EQ(drawn(0, 0), "kTap 1 ");

  touch(TouchPhase::kBegan, kMiddle);
  recognizer = nullptr;
  app().touches.isMultitouch = true;
  EXPECT_TRUE(isOtherTouchable()) << "let go";
  touch(TouchPhase::kEnded, kMiddle);

  recognizer = newRecognizer();
  recognizer->start();
  touch(TouchPhase::kBegan, kMiddle);
  screen->detach();
  touch(TouchPhase::kEnded, kMiddle);
  app().stage.insert(1, screen);
  EXPECT_TRUE(isOtherTouchable()) << "detached";

  onGesture = [this] {
    recognizer = nullptr;
    screen->destroy();
  };
  EXPECT_EQ(drawn(0, 0), "kTap 1 ");
  app().touches.isMultitouch = true;
  EXPECT_TRUE(isOtherTouchable()) << "destroyed by its own callback";
}

TEST_F(Gestures, EndWithTheirArea) {
  std::exchange(area, nullptr)->destroy();
  EXPECT_EQ(drawn(0, 0) + printed, "");
  EXPECT_TRUE(isOtherTouchable());
}
