#include "QVSwipe.h"

#include "LibraryModules.h"
#include "Shapes.h"
#include "TestApplication.h"

class Swipes : public TestApplication {
 protected:
  Swipes() {
    addLibraryModules();
    card->addListener("swipe", [this](const SwipeEvent& event) {
      heard += std::string(nameOf(event.direction)) + " ";
      if (onSwipe) onSwipe();
    });
  }
  void touch(TouchPhase phase, Point place) { app().touches.feed(phase, place); }
  std::string swiped(double right, double down, double milliseconds) {
    heard.clear();
    touch(TouchPhase::kBegan, {100, 100});
    advance(milliseconds);
    touch(TouchPhase::kMoved, {100 + right, 100 + down});
    touch(TouchPhase::kEnded, {100 + right, 100 + down});
    return heard;
  }

  Ref<Rect> card = app().stage.insert(make<Rect>(100, 100, 80, 80));
  std::string heard;
  std::function<void()> onSwipe;
};

TEST_F(Swipes, AreFastWhenTheFingerLifts) {
  QVSwipe->addSwipeEventListener(*card);
  QVSwipe->addSwipeEventListener(*card, {.speedSensitivity = 1});  // it has one
  const struct {
    double right, down, milliseconds;
    const char* directions;
  } kCases[] = {{60, 0, 500, "right "}, {60, 0, 700, ""},   {-60, 60, 500, "left down "},
                {0, -50, 500, "up "},   {0, 5, 0, "down "},  // in no time at all
                {0, 0, 0, ""}};
  for (const auto& [right, down, time, directions] : kCases) {
    EXPECT_EQ(swiped(right, down, time), directions) << right << " " << down << " " << time;
  }
}

TEST_F(Swipes, AreFarWhileTheFingerMoves) {
  QVSwipe->addSwipeEventListener(*card, {.xLimit = 40, .yLimit = 50});
  touch(TouchPhase::kBegan, {100, 100});
  touch(TouchPhase::kMoved, {140, 100});
  EXPECT_EQ(heard, "");
  touch(TouchPhase::kMoved, {141, 40});
  EXPECT_EQ(heard, "right up ");
  touch(TouchPhase::kMoved, {10, 100});
  touch(TouchPhase::kEnded, {10, 100});
  EXPECT_EQ(heard, "right up ") << "a finger swipes once";
  EXPECT_EQ(swiped(45, 0, 0), "right ");
}

TEST_F(Swipes, EndWithinTheirOwnEvent) {
  QVSwipe->addSwipeEventListener(*card);
  onSwipe = [this] { QVSwipe->removeSwipeEventListener(*card); };
  EXPECT_EQ(swiped(60, 60, 0), "right ") << "the second one is not told any more";
  EXPECT_EQ(swiped(60, 60, 0), "");
  QVSwipe->removeSwipeEventListener(*card);

  QVSwipe->addSwipeEventListener(*card);
  onSwipe = [this] { std::exchange(card, {})->destroy(); };
  EXPECT_EQ(swiped(60, 60, 0), "right ");
}
