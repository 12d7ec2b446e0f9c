#include "QVHighScoresManager.h"

#include "Json.h"
#include "LibraryModules.h"
#include "QVSettings.h"
#include "QVTableToDisk.h"
#include "TestApplication.h"

namespace {

struct QVHighScoresManagerTest : TestApplication {
  QVHighScoresManagerTest() { addLibraryModules(); }
  static std::string text(const Record& list) { return encodeJson(list); }
};

TEST_F(QVHighScoresManagerTest, KeepsTheNewestAndTheBest) {
  auto manager = make<HighScoresManager>(
      QVHighScoresManagerConfig{.categories = {{"three", {.size = 3}},
                                               {"fast", {.size = 3, .sort = kSortAscending}},
                                               {"seeded", {.size = 2, .initialScores = {1, 5, 3}}}}});
  for (const int score : {50, 20, 50, 40, 10}) {
    for (const char* category : {"three", "fast", "other"}) manager->addScoreToCategory(category, score);
  }
  EXPECT_EQ(text(manager->getScoresForCategory("three")), "[10,40,50]");
  EXPECT_EQ(text(manager->getHighScoresForCategory("three")), "[50,50,40]");
  EXPECT_EQ(text(manager->getHighScoresForCategory("fast")), "[10,20,40]");
  EXPECT_EQ(text(manager->getHighScoresForCategory("other")), "[50,50,40,20,10]");
  EXPECT_EQ(text(manager->getScoresForCategory("seeded")), "[1,5,3]");
  EXPECT_EQ(text(manager->getHighScoresForCategory("seeded")), "[5,3,1]");
  manager->addScoreToCategory("seeded", 4);
  EXPECT_EQ(text(manager->getScoresForCategory("seeded")), "[4,1]");
  EXPECT_EQ(text(manager->getHighScoresForCategory("seeded")), "[5,4]");
  EXPECT_TRUE(manager->getHighScoresForCategory("new").isEmpty());
  manager->resetCategory("three");
  EXPECT_EQ(manager->getHighScoresForCategory("three")[1].get(0), 0);

  restart();
  addLibraryModules();
  EXPECT_EQ(QVHighScoresManager->getHighScoresForCategory("fast")[1].get(0), 10);
  EXPECT_TRUE(QVSettings->read("kHighScoresSettingsKey")["new"].isRecord());
}

TEST_F(QVHighScoresManagerTest, DamagedScoresCountAsNone) {
  QVSettings->write("kHighScoresSettingsKey",
                    Record{{"a", 5}, {"b", Record{{"scores", "x"}, {"highScores", Record{{1, "x"}, {2, 30}}}}}});
  for (const char* category : {"a", "b"}) QVHighScoresManager->addScoreToCategory(category, 20);
  EXPECT_EQ(text(QVHighScoresManager->getHighScoresForCategory("a")), "[20]");
  EXPECT_EQ(QVHighScoresManager->getHighScoresForCategory("b")[1].get(0), 30);
  EXPECT_EQ(text(QVHighScoresManager->getScoresForCategory("b")), "[20]");
}

TEST_F(QVHighScoresManagerTest, PostsRecordsFromAFileOfTheirOwn) {
  struct Network : Leaderboards {
    void postHighScore(const std::string& boardID, std::optional<double> score) override {
      if (score == 13) throw Error("offline");
      posted += boardID + " " + (score ? numberText(*score) : "nothing") + "; ";
    }
    std::string posted;
  };
  const auto network = make<Network>();
  app().modules.bind("qvenginelibrary.QVGameNetwork", network);
  const auto byPoints = [](const Value& first, const Value& second) {
    return first["points"].get(0) > second["points"].get(0);
  };
  auto manager = make<HighScoresManager>(QVHighScoresManagerConfig{
      .filename = "scores.json",
      .categories = {{"a", {.sort = byPoints, .leaderboard = Leaderboard{.id = "board", .key = "points"}}},
                     {"b", {.leaderboard = Leaderboard{.id = "plain"}}},
                     {"c", {.leaderboard = Leaderboard{}}}}});
  manager->addScoreToCategory("a", Record{{"name", "Ann"}, {"points", 3}});
  manager->addScoreToCategory("a", Record{{"name", "Bob"}, {"points", 7}});
  manager->addScoreToCategory("b", 5);
  manager->addScoreToCategory("b", 13);
  EXPECT_EQ(manager->getHighScoresForCategory("b")[1].get(0), 13);  // posted or not
  manager->addScoreToCategory("c", 5);
  EXPECT_EQ(network->posted, "board 3; board 7; plain 5; ");
  EXPECT_EQ(manager->getHighScoresForCategory("a")[1]["name"].get(""), "Bob");
  EXPECT_TRUE(QVTableToDisk->read("scores.json").value()["a"].isRecord());
  EXPECT_TRUE(QVSettings->get().isEmpty());
}

}  // namespace
