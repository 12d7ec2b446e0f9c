#include "QVContentYearPicker.h"

#include "Calendar.h"
#include "Clock.h"
#include "ContentTest.h"
#include "NativeInterface.h"
#include "QVChildMode.h"
#include "QVSettings.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct YearPickerTest : ContentTest {
  void open(int targetAge = 15) {
    stack->pushContentAndStart<QVContentYearPicker>(
        {.targetAge = targetAge, .onConfirm = [this](int year) { ages.push_back(thisYear() - year); }});
    advance(kAppearTime);
  }
  static int thisYear() { return localTime(app().clock.wall()).year; }
  void turn(const std::string& arrow, int times) {
    while (times-- > 0) {
      tap(arrow);
      advance(kTurnTime);
    }
  }
  std::vector<int> confirm() {
    tap("btConfirm");
    return std::exchange(ages, {});
  }

  static constexpr double kTurnTime = 250;
  std::vector<int> ages;
};

TEST_F(YearPickerTest, StaysUntilAYearIsConfirmed) {
  open();
  EXPECT_TRUE(isShown("\"----\""));
  EXPECT_THAT(confirm(), IsEmpty());
  pressBack();
  ASSERT_NE(app().native.alert(), nullptr);
  app().native.answerAlert(2);  // not to leave
  advance(kAppearTime);
  EXPECT_FALSE(stack->isEmpty());
  turn("btEarlier", 1);
  EXPECT_THAT(confirm(), ElementsAre(16));
  advance(kAppearTime);
  EXPECT_TRUE(stack->isEmpty());
  pressBack();
  EXPECT_EQ(app().native.alert(), nullptr);
}

TEST_F(YearPickerTest, WhoHearsOfTheYearMayLeaveTheScreen) {
  stack->pushContentAndStart<QVContentYearPicker>({.onConfirm = [this] { stack->destroy(); }});
  advance(kAppearTime);
  turn("btEarlier", 1);
  tap("btConfirm");
  EXPECT_TRUE(stack->isEmpty());
}

TEST_F(YearPickerTest, ArrowsGoAsFarAsTheYearsDo) {
  const struct {
    int targetAge;
    const char* arrow;
    int times, age;
  } kCases[] = {{15, "btLater", 1, 15},    {15, "btLater", 18, 0},   {0, "btLater", 3, 0},   {0, "btEarlier", 1, 1},
                {98, "btEarlier", 4, 100}, {100, "btLater", 1, 100}, {100, "btLater", 2, 99}};
  for (const auto& [targetAge, arrow, times, age] : kCases) {
    open(targetAge);
    turn(arrow, times);
    EXPECT_THAT(confirm(), ElementsAre(age)) << targetAge << " " << arrow << " " << times;
    advance(kAppearTime);
  }
}

TEST_F(YearPickerTest, AFingerTurnsTheWheel) {
  open();
  Point finger = placeToTouch("----");
  app().touches.feed(TouchPhase::kBegan, finger);
  for (int i = 0; i < 10; ++i) {
    finger.y -= 5;
    app().touches.feed(TouchPhase::kMoved, finger);
    advance(1000.0 / 60);
  }
  app().touches.feed(TouchPhase::kEnded, finger);
  advance(1000.0 / 60);
  EXPECT_THAT(confirm(), IsEmpty()) << "it still turns";
  advance(1500);
  const std::vector<int> chosen = confirm();
  ASSERT_EQ(chosen.size(), 1);
  EXPECT_LT(chosen[0], 14) << "it went on by itself";
  EXPECT_GT(chosen[0], 5);
}

TEST_F(YearPickerTest, ChildModeIsRememberedAndTold) {
  std::vector<bool> told;
  QVNotification->register_(kChildModeNotification, [&](bool isOn) { told.push_back(isOn); });
  for (const std::optional<double> age : std::vector<std::optional<double>>{14, {}, 13, 5, {}, 14, 40}) {
    QVChildMode->updateChildMode(age);
  }
  EXPECT_THAT(told, ElementsAre(true, false));
  QVChildMode->updateChildMode(13);
  stack = {};
  start("simulator");
  EXPECT_TRUE(QVChildMode->isChildModeEnabled());
}

}  // namespace
