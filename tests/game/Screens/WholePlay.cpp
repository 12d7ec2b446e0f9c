#include <gmock/gmock.h>

#include "Constants.h"
#include "GiftsManager.h"
#include "Places.h"
#include "PlayedLevel.h"
#include "PopupBoosts.h"
#include "PopupCoinsOffer.h"
#include "PopupGameOverFail.h"
#include "PopupGameOverWin.h"
#include "PopupHeartsOffer.h"
#include "PopupOutOfMoves.h"
#include "QVCredits.h"
#include "QVSettings.h"

namespace {

/// What the player has.
struct Balance {
  std::int64_t hearts, coins;
  int level = 2;  ///< the last that was reached

  bool operator==(const Balance&) const = default;
  friend std::ostream& operator<<(std::ostream& stream, const Balance& balance) {
    return stream << balance.hearts << " hearts, " << balance.coins << " coins, level " << balance.level;
  }
};

struct Step {
  const char* what;
  std::function<void()> go;
  Balance balance;
  std::optional<Balance> afterKill{};  ///< where it differs
};

class WholePlay : public PlayedLevel {
 protected:
  static Balance balance() {
    return {QVCredits->getCredits(kCreditGifts), QVCredits->getCredits(kCreditCoins),
            QVSettings->read(kLastLevelReached, 1)};
  }
  template <class T>
  static void expectOpen() {
    EXPECT_TRUE(isOpen<T>());
  }

  void move() {
    makeMove();
    for (int i = 0; i < 600 && !grid().isAtRest(); ++i) advance(50, 50);
  }
  void useUpMoves() {
    grid().movesLeft = 1;
    makeMove();
    advance(6000, 50);
    expectOpen<PopupOutOfMoves>();
  }
  /// Enters the first level from the map, and leaves it when it has cost a heart.
  void loseAHeart() {
    play("tap btLevel1\nwait 1000\ntap btPlay\nwait 3000\ntap 160 240\nwait 600\n");
    move();
    play("tap btPause\nwait 1000\ntap btMap\nwait 1000\ntap btExit\nwait 2000\n");
  }
};

// The whole road of a player, and what a program finds that is killed after any of its steps.
TEST_F(WholePlay, EveryBalanceIsRightAndStaysRightWhenTheProgramIsKilled) {
  const auto script = [this](const char* lines) { return [this, lines] { play(lines); }; };
  const Step kSteps[] = {
      {"first start", [] {}, {5, 1000, 1}},
      {"play on the home screen", script("tap btPlay\nwait 3000\n"), {5, 1000, 1}},
      {"tutorial read", script("tap 160 240\nwait 600\n"), {5, 1000, 1}},
      {"first move", [this] { move(); }, {4, 1000, 1}},
      {"goal reached", [this] { playUntilOver(); }, {5, 1150}},
      {"moves counted", [this] { playUntil<PopupGameOverWin>(), expectOpen<PopupGameOverWin>(); }, {5, 1150}},
      {"won again",
       [this] {
         play("tap btRetry\nwait 1000\n");
         playUntil<PopupGameOverWin>();
         expectOpen<PopupGameOverWin>();
       },
       {5, 1180}},
      {"another try", [this] { play("tap btRetry\nwait 1000\n"), move(); }, {4, 1180}},
      {"out of moves", [this] { useUpMoves(); }, {4, 1180}},
      {"too few coins for more",
       [this] { play("tap btContinue\nwait 1000\n"), expectOpen<PopupCoinsOffer>(); },
       {4, 1180}},
      {"store asks", script("tap btGet\nwait 1000\n"), {4, 1180}},
      {"coins bought", script("answer 1\nwait 1000\n"), {4, 6180}},
      {"moves bought", script("tap btContinue\nwait 1000\n"), {4, 4680}},
      {"out of moves again", [this] { useUpMoves(); }, {4, 4680}},
      {"given up", [this] { play("tap btGiveUp\nwait 2000\n"), expectOpen<PopupGameOverFail>(); }, {4, 4680}},
      {"yet another try", [this] { play("tap btRetry\nwait 1000\n"), move(); }, {3, 4680}},
      {"pause", script("tap btPause\nwait 1000\n"), {3, 4680}},
      {"left for the map", script("tap btMap\nwait 1000\ntap btExit\nwait 2000\n"), {3, 4680}},
      {"boosts paid",
       [this] {
         GameLevelsManager->getLevelForIndex(1)->unlockedBoosts = {BoostType::kBoostType1, BoostType::kBoostType2};
         play("tap btLevel1\nwait 1000\ntap btBoost1\ntap btBoost2\nwait 500\n");
       },
       {3, 3680},
       {{3, 4680}}},
      {"boosts given back", script("tap btClose\nwait 1000\n"), {3, 4680}},
      {"boosts played", script("tap btLevel1\nwait 1000\ntap btBoost1\nwait 500\ntap btPlay\nwait 2000\n"), {3, 4180}},
      {"left before a move",
       script("tap 160 240\nwait 1000\ntap btPause\nwait 1000\ntap btMap\nwait 2000\n"),
       {3, 4180}},
      {"all hearts lost",
       [this] {
         for (int i = 0; i < 3; ++i) loseAHeart();
       },
       {0, 4180}},
      {"no heart to play with",
       [this] { play("tap btLevel1\nwait 1000\ntap btPlay\nwait 1000\n"), expectOpen<PopupHeartsOffer>(); },
       {0, 4180}},
      {"heart bought", [this] { play("tap btGet\nwait 1000\n"), expectOpen<PopupBoosts>(); }, {1, 3880}},
      {"coins bought on the map",
       script("tap btClose\nwait 1000\ntap btCoins\nwait 1000\ntap btShop#2\nwait 1000\nanswer 1\nwait 1000\n"),
       {1, 18880}},
  };
  for (const Step& step : kSteps) {
    SCOPED_TRACE(step.what);
    ASSERT_NO_THROW(step.go());
    EXPECT_EQ(balance(), step.balance);
    copyDocuments(step.what);
  }
  for (const Step& step : kSteps) {
    startFrom(step.what);
    EXPECT_EQ(balance(), step.afterKill.value_or(step.balance)) << step.what << ", and killed";
    killAndStart();
    EXPECT_EQ(balance(), step.afterKill.value_or(step.balance)) << step.what << ", and killed twice";
  }
}

}  // namespace
