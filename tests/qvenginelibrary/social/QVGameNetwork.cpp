#include "QVGameNetwork.h"

#include <gmock/gmock.h>

#include "PlugIns.h"
#include "QVAchievementsReporter.h"
#include "QVConfiguration.h"
#include "Stored.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A phone with a game network that writes down what it is asked.
struct QVGameNetworkTest : Stored {
  void begin(bool isApple, const std::string& environment = "device") {
    start(environment);
    app().modules.add("QVStore", [=] { return Value(StoreFlags{.apple = isApple, .google = !isApple}); });
    configure("QVGameNetworkConfig",
              QVGameNetworkConfig{
                  .achievements = {{"1", {.gamecenterID = "gc1", .gpgsID = "gp1"}}, {"2", {.gamecenterID = "gc2"}}},
                  .leaderboards = {{"best", {.gamecenterID = "gcB", .gpgsID = "gpB", .multiplier = 10}}}});
    Record plugIn;
    for (const char* operation : {"init", "login", "logout", "unlockAchievement", "resetAchievements", "setHighScore",
                                  "showAchievements", "showLeaderboards"}) {
      plugIn.set(operation, Callable([this, name = std::string(operation)](Arguments given) {
                   std::string line = name;
                   for (const Value& value : given) {
                     if (value.isCallable()) answers.push_back(*value.as<Callable>());
                     if (!value.isCallable()) line += " " + value.toText();
                   }
                   asked.push_back(line);
                 }));
    }
    app().plugIns.add("gameNetwork", plugIn);
    QVGameNetwork.load();
  }
  void answer(const Record& event = {}) {
    ASSERT_FALSE(answers.empty());
    const Callable last = answers.back();
    answers.pop_back();
    last(event);
  }
  std::vector<std::string> takeAsked() { return std::exchange(asked, {}); }

  std::vector<std::string> asked;
  std::vector<Callable> answers;
};

TEST_F(QVGameNetworkTest, SendsWhatWasNotAnsweredAgainAfterARestart) {
  begin(true);
  answer({{"isError", true}});
  QVGameNetwork->unlockAchievement("1", {}, true);
  QVGameNetwork->unlockAchievement("unknown");
  EXPECT_THAT(takeAsked(), ElementsAre("init gamecenter", "unlockAchievement gc1 100 true"));
  EXPECT_TRUE(QVGameNetwork->isAchievementUnlocked("1"));

  for (const char* expected : {"unlockAchievement gc1 100 true", ""}) {
    begin(true);
    takeAsked();
    answer();
    EXPECT_EQ(takeAsked(), *expected ? std::vector<std::string>{expected} : std::vector<std::string>());
    if (*expected) answer({{"isError", true}});  // any answer will do
  }
  QVGameNetwork->resetAchievements();
  answer();
  EXPECT_FALSE(QVGameNetwork->isAchievementUnlocked("1"));
}

TEST_F(QVGameNetworkTest, GooglePlayLogsInAndCountsScoresItsOwnWay) {
  begin(false);
  answer({{"errorCode", 5}});
  answer();
  QVGameNetwork->unlockAchievement("2");
  QVGameNetwork->postHighScore("best", 120);
  QVGameNetwork->showLeaderboard("best");
  EXPECT_THAT(takeAsked(), ElementsAre("init google", "login true", "setHighScore gpB 1200", "showLeaderboards"));
  EXPECT_THROW(QVGameNetwork->postHighScore("other", 1), Error);
  begin(true);
  takeAsked();
  QVGameNetwork->postHighScore("best", 120);
  QVGameNetwork->showLeaderboard("best");
  EXPECT_THAT(takeAsked(), ElementsAre("setHighScore gcB 120", "showLeaderboards gcB Week"));
}

TEST_F(QVGameNetworkTest, HearsOfWhatThePlayerHasCompleted) {
  begin(true);
  takeAsked();
  QVAchievementsReporter.load();
  const AchievementConditions conditions = {{"x", {.value = 1}}};
  const auto manager = make<AchievementsManager>(AchievementsManagerParams{
      .achievements = {{.conditions = conditions, .achievementID = "2"}, {.conditions = conditions}},
      .achievementsBufferSize = 2});
  manager->postEvent("x", 1);
  EXPECT_THAT(takeAsked(), ElementsAre("unlockAchievement gc2 100 true"));
  QVAchievementsReporter->shutdown();
  manager->forceCompleteAchievement(manager->getCurrentAchievements()[0]);
  EXPECT_THAT(takeAsked(), IsEmpty());
}

TEST_F(QVGameNetworkTest, DoesNothingInTheSimulator) {
  begin(true, "simulator");
  takePrinted();
  QVGameNetwork->postHighScore("other", {});
  QVGameNetwork->unlockAchievement("1");
  QVGameNetwork->logout([&] { asked.push_back("called"); });
  QVGameNetwork->showAchievements();
  advance(100);
  EXPECT_THAT(takeAsked(), IsEmpty());
  EXPECT_EQ(takePrinted(), "");
}

}  // namespace
