#include "QVPlayerLevelManager.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "QVSettings.h"
#include "TestApplication.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct QVPlayerLevelManagerTest : TestApplication {
  QVPlayerLevelManagerTest() { startLibrary(); }
  void startLibrary() {
    addLibraryModules();
    app().events.addListener("playerLevel", [this](PlayerLevelEvent& event) {
      events.push_back(event.phase + " " + std::to_string(event.currentLevel) + " " +
                       numberText(event.currentExperience) + " " + numberText(event.increasedExperience.value_or(-1)));
    });
  }
  std::vector<std::string> take() { return std::exchange(events, {}); }
  std::vector<std::string> events;
};

TEST_F(QVPlayerLevelManagerTest, ExperienceRaisesLevels) {
  const auto player = make<QVPlayerLevelManager>();
  EXPECT_EQ(player->getExperienceToLevelUp(), 1500);
  EXPECT_EQ(player->getExperienceDeltaToLevelUp(), 1500);
  player->increaseExperience(1499);
  EXPECT_THAT(take(), ElementsAre("experienceIncrease 1 1499 1499"));
  player->increaseExperience(1);
  EXPECT_THAT(take(), ElementsAre("levelIncrease 2 1500 -1", "experienceIncrease 2 1500 0"));
  EXPECT_EQ(player->getExperienceDeltaToLevelUp(), 1980);

  player->reset();
  player->increaseExperience(4000);
  EXPECT_THAT(take(),
              ElementsAre("levelIncrease 2 1500 -1", "levelIncrease 3 3480 -1", "experienceIncrease 3 4000 520"));
  EXPECT_EQ(player->getExperienceDelta(), 520);

  player->increaseExperience(-5);
  player->setLevel(-1);
  EXPECT_THAT(take(), IsEmpty());
  player->setLevel(1);
  player->increaseExperience(0);
  EXPECT_EQ(take().size(), 3u);
  EXPECT_EQ(player->getLevel(), 3);
}

TEST_F(QVPlayerLevelManagerTest, CanEndWithALevel) {
  auto player = make<QVPlayerLevelManager>();
  app().events.addListener("playerLevel", [&](PlayerLevelEvent&) { player = nullptr; });
  player->increaseExperience(4000);
  EXPECT_EQ(take().size(), 3u);
  int level = 0;
  app().events.addListener("playerLevel", [&](PlayerLevelEvent& event) { level = event.target->getLevel(); });
  player = make<QVPlayerLevelManager>();
  EXPECT_EQ(player->getCurrentExperience(), 4000);
  player->increaseLevel();
  EXPECT_EQ(level, 4);
}

TEST_F(QVPlayerLevelManagerTest, OutlivesTheProgram) {
  make<QVPlayerLevelManager>()->increaseExperience(4000);
  restart();
  startLibrary();
  EXPECT_EQ(make<QVPlayerLevelManager>({.base = 2})->calculateExperienceForLevel(3), 4500);
  const auto player = make<QVPlayerLevelManager>({.initialLevel = 7, .base = 2});
  EXPECT_EQ(player->getLevel(), 3);
  EXPECT_EQ(player->getCurrentExperience(), 4000);
  EXPECT_EQ(player->getExperienceForLevel(3), 3480);  // worked out before the curve changed
  player->increaseExperience(3000);
  player->increaseExperience(0);
  EXPECT_EQ(player->getLevel(), 4);  // and goes on from there
  EXPECT_EQ(player->reset()["currentLevel"], Value(4));
  EXPECT_EQ(player->getLevel(), 7);
}

TEST_F(QVPlayerLevelManagerTest, TheCurves) {
  struct Case {
    QVPlayerLevelManager::Params params;
    std::vector<double> thresholds;  // of levels 2 to 5
  };
  const Case cases[] = {
      {{.key = "a", .initialExperienceToLevelUp = 100, .base = 2, .ceiling = 300}, {100, 300, 600, 900}},
      {{.key = "b",
        .initialExperienceToLevelUp = 100,
        .progression = ExperienceProgression::kLinearProgression,
        .base = 10},
       {100, 210, 330, 460}},
      {{.key = "c",
        .initialExperienceToLevelUp = 100,
        .progression = ExperienceProgression::kConstantProgression,
        .base = 10},
       {100, 110, 120, 130}},
      {{.key = "d",
        .initialExperienceToLevelUp = 50,
        .progression = ExperienceProgression::kTabledProgression,
        .progressionTable = {{3, 100}, {4, 300}}},
       {50, 150, 450, 750}},
  };
  for (const Case& given : cases) {
    const auto player = make<QVPlayerLevelManager>(given.params);
    const double last = player->getExperienceForLevel(5);  // no matter in which order they are asked for
    EXPECT_EQ((std::vector{player->getExperienceForLevel(2), player->getExperienceForLevel(3),
                           player->getExperienceForLevel(4), last}),
              given.thresholds)
        << given.params.key;
  }
}

TEST_F(QVPlayerLevelManagerTest, EveryGainComesToAnEnd) {
  const auto highest = make<QVPlayerLevelManager>({.key = "highest", .maxLevel = 3});
  highest->increaseExperience(1e6);
  EXPECT_TRUE(highest->isMaxed());
  EXPECT_EQ(highest->getLevel(), 3);
  EXPECT_EQ(highest->getCurrentExperience(), 1e6);
  highest->setLevel(4);
  EXPECT_EQ(highest->getLevel(), 3);

  const auto flat = make<QVPlayerLevelManager>({.key = "flat", .initialExperienceToLevelUp = 0});
  flat->increaseExperience(10);
  EXPECT_EQ(flat->getCurrentExperience(), 10);
  const auto endless = make<QVPlayerLevelManager>({.key = "endless", .base = 1e200});
  endless->increaseExperience(1e300);
  EXPECT_EQ(endless->getCurrentExperience(), 1e300);

  restart();
  startLibrary();  // all of it could be stored
  EXPECT_EQ(make<QVPlayerLevelManager>({.key = "endless"})->getCurrentExperience(), 1e300);
}

TEST_F(QVPlayerLevelManagerTest, DamagedSettingsReadAsNone) {
  QVSettings->write("a", "?");
  QVSettings->write("b", Record{{"currentLevel", "many"}, {"experienceForLevel", 3}});
  for (const char* key : {"a", "b"}) {
    const auto player = make<QVPlayerLevelManager>({.key = key});
    player->increaseExperience(1500);
    EXPECT_EQ(player->getLevel(), 2) << key;
  }
}

}  // namespace
