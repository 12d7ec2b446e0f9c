#include "PopupBoosts.h"

#include "PaidBoosts.h"
#include "Places.h"
#include "PopupBoostTutorial.h"
#include "PopupCoinsOffer.h"
#include "PopupHeartsOffer.h"
#include "PopupTest.h"
#include "SceneParams.h"

namespace {

/// Keeps what the level was entered with.
struct FakeGame final : Scene {
  void willEnter(const Value&) override { PaidBoosts::spend(); }
  void enter(const Value& params) override { boosts = params.get(GameSceneParams()).boosts; }
  Boosts boosts;
};

struct PopupBoostsTest : PopupTest {
  PopupBoostsTest() { sellBoosts(); }

  static void sellBoosts() {
    GameLevelsManager->getLevelForIndex(1)->unlockedBoosts = {BoostType::kBoostType1, BoostType::kBoostType3};
    setCoins(1000);
  }
};

TEST_F(PopupBoostsTest, BoostsAreBoughtAndGivenBack) {
  open<PopupBoosts>({.index = 1});
  tap("btBoost1");
  EXPECT_EQ(coins(), 500);
  tap("btBoost3");
  EXPECT_EQ(coins(), 0);
  tap("btBoost1");
  EXPECT_EQ(coins(), 500);
  setCoins(499);
  tap("btBoost1");
  EXPECT_EQ(coins(), 499);
  EXPECT_TRUE(isOnTop<PopupCoinsOffer>());
}

TEST_F(PopupBoostsTest, WhatWasNotPlayedComesBackHoweverThePopupGoes) {
  const std::pair<const char*, std::function<void()>> kWays[] = {
      {"close",
       [this] {
         play("tap btClose\n");
         EXPECT_EQ(coins(), 1000) << "at once";
         advance(kFade);
       }},
      {"back key", [this] { stack->peekContent()->finish(), advance(kFade); }},
      {"with the map", [this] { stack->gameObject_stop(); }},
      {"with the program", [this] { killAndStart(); }},
  };
  for (const auto& [way, leave] : kWays) {
    sellBoosts();
    open<PopupBoosts>({.index = 1});
    tap("btBoost1");
    tap("btBoost3");
    EXPECT_EQ(coins(), 0) << way;
    leave();
    EXPECT_EQ(coins(), 1000) << way;
    stack->gameObject_start();
  }
}

TEST_F(PopupBoostsTest, PlayTakesTheBoostsIntoTheLevel) {
  const auto game = make<FakeGame>();
  app().modules.bind(gameScreenScriptFile, game);
  setLives(0);
  open<PopupBoosts>({.index = 1});
  tap("btBoost3");
  tap("btPlay");
  ASSERT_TRUE(isOnTop<PopupHeartsOffer>());
  tap("btClose");

  setLives(1);
  tap("btPlay");
  EXPECT_EQ(screen(), gameScreenScriptFile);
  EXPECT_EQ(game->boosts[BoostType::kBoostType1], false);
  EXPECT_EQ(game->boosts[BoostType::kBoostType2], std::nullopt);
  EXPECT_EQ(game->boosts[BoostType::kBoostType3], true);
  stack->popAllContents();
  EXPECT_EQ(coins(), 500);
  EXPECT_EQ(lives(), 1);
  killAndStart();
  EXPECT_EQ(coins(), 500);
}

TEST_F(PopupBoostsTest, OnlyALevelThatIsThereCostsItsBoosts) {
  struct BrokenGame final : Scene {
    void create(const Value&) override { throw Error("no level"); }
  };
  app().modules.bind(gameScreenScriptFile, make<BrokenGame>());
  open<PopupBoosts>({.index = 1});
  tap("btBoost1");
  tap("btPlay");
  EXPECT_EQ(screen(), homeScreenScriptFile);
  tap("btClose");
  EXPECT_EQ(coins(), 1000);

  open<PopupBoosts>({.index = 1});
  tap("btBoost1");
  play("tap btPlay\n");
  killAndStart();
  EXPECT_EQ(coins(), 1000);
}

TEST_F(PopupBoostsTest, AnyTouchClosesTheTutorial) {
  GameLevelsManager->getLevelForIndex(1)->boostTutorial =
      BoostTutorial{.levelIndex = 1, .message = "Try this!", .boostType = BoostType::kBoostType1};
  for (const char* place : {"5 5", "160 160", "72 280"}) {  // the shade, the box, the boost
    open<PopupBoosts>({.index = 1});
    ASSERT_TRUE(isOnTop<PopupBoostTutorial>());
    EXPECT_TRUE(GameLevelsManager->getLevelForIndex(1)->progress().isTutorialShown());
    play(std::string("tap ") + place + "\nwait 600\n");
    EXPECT_TRUE(isOnTop<PopupBoosts>()) << place;
    EXPECT_EQ(coins(), 1000);
    tap("btClose");
  }
}

}  // namespace
