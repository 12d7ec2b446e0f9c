#include "QVGameLevelsManager.h"

#include "LibraryModules.h"
#include "QVSettings.h"
#include "TestApplication.h"

namespace {

struct Level {
  std::string name{};
  bool locked = false;
  Record savedInfos{};
  int index = 0;
  std::optional<int> previousIndex{}, nextIndex{};
};
using Manager = QVGameLevelsManager<Level>;

struct QVGameLevelsManagerTest : TestApplication {
  QVGameLevelsManagerTest() { startAgain(); }
  void startAgain(std::vector<Level> given = threeLevels()) {
    manager = nullptr;
    restart();
    addLibraryModules();
    begin(std::move(given));
  }
  void begin(std::vector<Level> given = threeLevels()) {
    levels = std::move(given);
    manager = make<Manager>(levels);
  }
  static std::vector<Level> threeLevels() {
    return {{.name = "a"}, {.name = "b", .locked = true}, {.locked = true, .savedInfos = {{"gatePrice", 500}}}};
  }

  std::vector<Level> levels;
  Ref<Manager> manager;
};

TEST_F(QVGameLevelsManagerTest, KnowsTheLevelsInTheirOrder) {
  EXPECT_EQ(manager->getLevel(), &levels[0]);
  EXPECT_FALSE(levels[0].previousIndex);
  EXPECT_EQ(levels[0].nextIndex, 2);
  EXPECT_EQ(manager->getLevelForIndex(3)->previousIndex, 2);
  EXPECT_FALSE(levels[2].nextIndex);
  EXPECT_EQ(levels[2].savedInfos["gatePrice"].get(0), 500);
  EXPECT_EQ(manager->getLevelForName("b")->index, 2);
  for (const int none : {-1, 0, 4}) EXPECT_EQ(manager->getLevelForIndex(none), nullptr);
  for (const char* none : {"c", ""}) EXPECT_EQ(manager->getLevelForName(none), nullptr);
  EXPECT_THROW(manager->setLevel("c"), Error);
}

TEST_F(QVGameLevelsManagerTest, MovesOnlyIntoOpenLevels) {
  EXPECT_FALSE(manager->goToPreviousLevel(true));
  EXPECT_FALSE(manager->goToNextLevel());
  EXPECT_EQ(manager->getLevel()->index, 1);
  EXPECT_TRUE(manager->goToNextLevel(true));
  EXPECT_TRUE(manager->goToPreviousLevel());
  EXPECT_TRUE(manager->goToNextLevel());
  EXPECT_TRUE(manager->goToNextLevel(true));
  EXPECT_FALSE(manager->goToNextLevel(true));
  EXPECT_EQ(manager->getLevel()->index, 3);
}

TEST_F(QVGameLevelsManagerTest, ProgressIsKept) {
  manager->getLevelForIndex(1)->savedInfos.set("stars", 3);
  manager->setLevelLockedByName("b", false);
  manager->setLevel("b");
  auto more = threeLevels();
  more.push_back({.locked = true});
  startAgain(more);
  EXPECT_FALSE(levels[1].locked);
  EXPECT_EQ(manager->getLevel()->index, 2);
  EXPECT_FALSE(manager->getLevel()->locked);
  EXPECT_EQ(manager->getLevelForIndex(1)->savedInfos["stars"].get(0), 3);
  EXPECT_TRUE(manager->getLevelForIndex(4)->locked);
}

TEST_F(QVGameLevelsManagerTest, DamagedProgressCostsOnlyItself) {
  const Record good{{"locked", false}, {"stars", 2}};
  QVSettings->write("QVGameLevelsManager",
                    Record{{"currentLevel", 1e9}, {"levels", Record{{1, "x"}, {2, good}, {3, Record{{"locked", 5}}}}}});
  startAgain();
  EXPECT_EQ(manager->getLevel()->index, 1);
  EXPECT_EQ(manager->getLevelForIndex(2)->savedInfos["stars"].get(0), 2);
  EXPECT_FALSE(levels[1].locked);
  EXPECT_TRUE(manager->getLevelForIndex(3)->locked);
}

}  // namespace
