#include "QVAchievementsManager.h"

#include <gmock/gmock.h>

#include "QVAchievementsDisplay.h"
#include "QVTableToDisk.h"
#include "Stored.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum AchievementTest;

struct QVAchievementsManagerTest : Stored {
  QVAchievementsManagerTest() { begin(); }

  void begin() {
    start("simulator");
    app().events.addListener("achievements", [this](const AchievementsEvent& event) {
      std::string line = event.phase == AchievementsEvent::Phase::levelup ? "level" : "done";
      for (const Ref<Achievement>& achievement : event.achievements) line += " " + achievement->config.id;
      told.push_back(line);
    });
  }
  static AchievementParams counting(const char* event, double goal, bool persists = true) {
    return {.conditions = {{event, {.value = goal, .cumulative = true, .persists = persists}}}};
  }
  std::vector<std::string> takeTold() { return std::exchange(told, {}); }

  std::vector<std::string> told;
};

TEST_F(QVAchievementsManagerTest, CountsWhatLastsBeyondTheEnd) {
  const AchievementsManagerParams params{.achievements = {counting("coins", 10), counting("coins", 10, false)},
                                         .achievementsBufferSize = 2};
  auto manager = make<AchievementsManager>(params);
  manager->postEvent("coins", 3);
  manager->postEvent("coins", 4);
  for (const Ref<Achievement>& achievement : manager->getCurrentAchievements()) {
    EXPECT_EQ(AchievementsManager::getAchievementCompletePercent(*achievement), 70);
  }
  app().suspend();
  app().resume();
  manager = {};
  begin();
  EXPECT_GT(QVTableToDisk->read(params.json)->length(), 1u) << "it is a list";
  manager = make<AchievementsManager>(params);
  manager->postEvent("coins", 3);
  manager->postEvent("other", 3);
  EXPECT_THAT(takeTold(), ElementsAre("done 1"));
  manager->postEvent("coins", 7);
  EXPECT_THAT(takeTold(), ElementsAre("done 2"));
  manager->reset();
  EXPECT_FALSE(manager->getAchievementsForLevel(0)[0]->isCompleted());
}

TEST_F(QVAchievementsManagerTest, StepsAreTakenInTheirOrder) {
  const AchievementConditions first = {{"a", {.value = 1}}}, second = {{"b", {.value = 2, .cumulative = true}}};
  const auto manager = make<AchievementsManager>(AchievementsManagerParams{
      .achievements = {{.conditions = {{"c", {.value = 1}}}, .sequentialConditions = {first, second}}},
      .achievementsBufferSize = 1});
  const auto percent = [&] {
    return AchievementsManager::getAchievementCompletePercent(*manager->getCurrentAchievements()[0]);
  };
  manager->postEvent("b", 2);
  manager->postEvent("c", 1);
  EXPECT_EQ(percent(), 50);
  manager->postEvent("a", 1);
  EXPECT_EQ(percent(), 75);
  const Record saved = manager->getCurrentAchievements()[0]->savedInfo;
  EXPECT_EQ(AchievementsManager::getConditionsCompletePercent({{"c", {.value = 1}}}, saved["conditions"]), 100);
  EXPECT_EQ(AchievementsManager::getSequentialConditionsCompletePercent({first, second}, saved["sequentialConditions"]),
            50);
  manager->postEvent("b", 1);
  manager->postEvent("a", 0);  // the second step begins anew
  manager->postEvent("a", 1);
  manager->postEvent("b", 1);
  EXPECT_THAT(takeTold(), IsEmpty());
  manager->postEvent("b", 1);
  EXPECT_THAT(takeTold(), ElementsAre("done 1"));
}

TEST_F(QVAchievementsManagerTest, ComparesAsEachConditionSays) {
  const struct {
    AchievementTest test;
    double completing, percentOfNine;
  } kCases[] = {{evalEqual, 5, 180},          {evalNotEqual, 4, 180}, {evalGreater, 6, 180},
                {evalGreaterOrEqual, 5, 180}, {evalLower, 4, 50},     {evalLowerOrEqual, 5, 500 / 9.0}};
  for (const auto& [test, completing, percentOfNine] : kCases) {
    const AchievementCondition condition{.value = 5, .evalFunc = test};
    EXPECT_DOUBLE_EQ(AchievementsManager::getConditionCompletePercent(condition, Record{{"lastValue", 9}}),
                     percentOfNine);
    const auto manager = make<AchievementsManager>(
        AchievementsManagerParams{.achievements = {{.conditions = {{"x", condition}}}}, .achievementsBufferSize = 1});
    manager->postEvent("x", completing);
    EXPECT_EQ(takeTold().size(), 1u) << static_cast<int>(test);
  }
}

TEST_F(QVAchievementsManagerTest, TheNextLevelComesWhenThisOneIsComplete) {
  AchievementParams later = counting("x", 1);
  later.level = 1;
  const auto manager = make<AchievementsManager>(AchievementsManagerParams{
      .achievements = {counting("x", 1), counting("x", 1), counting("x", 1), later}, .achievementsBufferSize = 2});
  manager->postEvent("x", 1);
  manager->updateLevel();
  EXPECT_THAT(takeTold(), ElementsAre("done 1 2"));
  manager->updateCurrentAchievements();
  manager->postEvent("x", 1);
  manager->updateLevel();
  manager->updateCurrentAchievements();
  manager->postEvent("x", 1);
  manager->updateLevel();
  manager->updateLevel();
  EXPECT_THAT(takeTold(), ElementsAre("done 3", "level", "done 4", "level"));
  EXPECT_EQ(manager->getCurrentLevel(), 2);
}

// --- who tells the player ------------------------------------------------------------------------------------------

TEST_F(QVAchievementsManagerTest, BannersComeOneAfterTheOther) {
  AchievementParams titled = counting("x", 1);
  titled.info = {.title = "Rich", .description = "%d coins", .descriptionOptions = Record::list({100})};
  const auto manager = make<AchievementsManager>(AchievementsManagerParams{
      .achievements = {titled, counting("x", 1), counting("x", 1)}, .achievementsBufferSize = 3});
  StyleSheet sheet;
  sheet.box = {{1, {.color = Colour{0.2, 0.3, 0.6}}}};
  sheet.text = {{1, {.font = "gamefont", .size = 14}}};
  const auto display = app().stage.insert(
      make<AchievementsDisplay>(AchievementsDisplayParams{.stylesheet = &sheet, .achievementsManager = manager}));
  EXPECT_FALSE(manager->getShowBanner());
  manager->postEvent("x", 1);
  EXPECT_THAT(app().stage.describe(), testing::HasSubstr("\"100 coins\""));
  std::string shown;
  for (int i = 0; i < 9; ++i) {
    advance(1000, 50);
    shown += display->numChildren() == 0 ? '-' : display->child(1)->y > 10 ? '+' : '.';
  }
  EXPECT_EQ(shown, "+..+.+.--") << "one every 2.5 seconds";
  display->setDisplayNotification(false);
  EXPECT_TRUE(manager->getShowBanner());
}

}  // namespace
