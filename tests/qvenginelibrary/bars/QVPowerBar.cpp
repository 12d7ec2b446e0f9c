#include "QVPowerBar.h"

#include <gmock/gmock.h>

#include "BarTest.h"
#include "QVLevelIndicator.h"

using testing::ElementsAre;

namespace {

struct QVPowerBarTest : BarTest {
  QVPowerBarTest() {
    app().events.addListener("powerBar", [this](const PowerBarEvent& event) {
      events.push_back(nameOf(event.phase) + std::string(" ") + std::to_string(std::lround(event.value)));
    });
  }
  /// One that takes 800 ms from end to end.
  Ref<QVPowerBar> bar(int animationTimes = 10) {
    return show<QVPowerBar>(
        {.backgroundImage = picture(20, 200), .markerImage = picture(10, 10), .animationTimes = animationTimes});
  }

  std::vector<std::string> events;
};

TEST_F(QVPowerBarTest, ValuesArePlaces) {
  const auto power = bar();
  EXPECT_EQ(power->marker->y, -100);
  const std::pair<double, double> cases[] = {{0, 0}, {50, 50}, {100, 100}, {150, 50}, {-50, 50}};
  for (const auto& [set, read] : cases) {
    power->setValue(set);
    EXPECT_EQ(power->marker->y, set * 2 - 100);
    EXPECT_EQ(power->getValue(), read) << set;
  }
  EXPECT_EQ(
      show<QVPowerBar>({.backgroundImage = picture(1, 1), .markerImage = picture(1, 1), .orientation = {}})->getValue(),
      100);
}

TEST_F(QVPowerBarTest, RunsToAndFroAndStops) {
  bar(3)->start();
  EXPECT_THAT(events, ElementsAre("start 0"));
  advance(2350, 10);
  EXPECT_THAT(events, ElementsAre("start 0"));
  advance(150, 10);
  EXPECT_THAT(events, ElementsAre("start 0", "stop 100"));

  events.clear();
  bar()->startWithValue(70, 2);
  advance(1600 + 560 + 100, 10);
  EXPECT_THAT(events, ElementsAre("start 0", "stop 70"));

  events.clear();
  bar(0)->start();
  EXPECT_THAT(events, ElementsAre("stop 0", "start 0"));

  events.clear();
  const auto still = bar(4);
  still->speed = 0;
  still->start();
  advance(200);
  EXPECT_THAT(events, ElementsAre("start 0", "stop 0"));
}

TEST_F(QVPowerBarTest, PlayersStopIt) {
  const auto power = bar();
  power->start();
  advance(400, 10);
  power->pause();
  advance(1000);
  power->resume();
  power->stop();
  EXPECT_THAT(events, ElementsAre("start 0", "pause 50", "resume 50", "stop 50"));
  advance(1000);
  EXPECT_EQ(power->getValue(), 50);
  power->start();
  advance(200, 10);
  EXPECT_GT(power->getValue(), 70);
}

TEST_F(QVPowerBarTest, CanBeRemovedByAListener) {
  for (const auto& [phase, animationTimes] :
       {std::pair{PowerBarPhase::kStop, 0}, {PowerBarPhase::kStop, 1}, {PowerBarPhase::kStart, 1}}) {
    const Weak<QVPowerBar> power(bar(animationTimes));
    const ListenerId listener = app().events.addListener("powerBar", [&](const PowerBarEvent& event) {
      if (event.phase == phase) event.target.destroy();
    });
    power->start();
    advance(1000);
    EXPECT_FALSE(power);
    app().events.removeListener(listener);
  }
  EXPECT_EQ(takePrinted(), "");
}

struct QVLevelIndicatorTest : BarTest {
  static std::string look(const QVLevelIndicator& indicator) {
    std::string look;
    for (const auto& marker : indicator.markers) look += marker->child(2)->isVisible ? '*' : '-';
    return look;
  }
};

TEST_F(QVLevelIndicatorTest, ShowsAsManyMarkersFull) {
  const QVLevelIndicator::Level star{.emptyImage = picture(10, 10), .fullImage = picture(10, 10)};
  const auto indicator = show<QVLevelIndicator>({.levels = std::vector(5, star), .offset = {.y = 3, .width = 100}});
  EXPECT_EQ(look(*indicator), "*----");
  EXPECT_EQ(indicator->markers[4]->x, 100);
  EXPECT_EQ(indicator->markers[1]->y, 3);
  const std::pair<int, std::string> cases[] = {{3, "***--"}, {7, "*****"}, {-1, "-----"}};
  for (const auto& [level, expected] : cases) {
    indicator->setLevel(level);
    EXPECT_EQ(look(*indicator), expected);
  }
}

}  // namespace
