#include "ScreenGame.h"

#include <gmock/gmock.h>

#include "Constants.h"
#include "GiftsManager.h"
#include "Places.h"
#include "PlayedLevel.h"
#include "PopupCoinsShop.h"
#include "PopupGameOverFail.h"
#include "PopupGameOverWin.h"
#include "PopupOutOfMoves.h"
#include "PopupPause.h"
#include "QVCredits.h"
#include "QVSettings.h"
#include "TutorialOverlay.h"

namespace {

class ScreenGameTest : public PlayedLevel {
 protected:
  ScreenGameTest() { play("tap btPlay\nwait 2600\ntap 160 240\nwait 600\n"); }
  static std::int64_t coins() { return QVCredits->getCredits(kCreditCoins); }
};

TEST_F(ScreenGameTest, WhoeverPlaysAtOnceNeedsNoExplanation) {
  app().stage.insert(make<TutorialOverlay>(LevelTutorial{.text = "Link three!"}));
  play("wait 100\ntap 160 240\nwait 600\n");
  EXPECT_FALSE(find<TutorialOverlay>());
}

TEST_F(ScreenGameTest, AnExplanationFitsTheBoardAndDarkensTheScreenToItsEdge) {
  for (const int height : {480, 692}) {
    ApplicationSettings settings = testSettings();
    settings.facts->windowHeight = height;
    restart(settings);
    start();
    const auto overlay = app().stage.insert(make<TutorialOverlay>(LevelTutorial{
        .images = {{.name = kShade, .y = 100, .yScale = 1.3}, {.name = "tut_ingame2_3", .boardY = -22}}}));
    EXPECT_GE(overlay->child(2)->contentBounds().yMax, screenBottom);
    EXPECT_EQ(overlay->child(3)->y - centerY, 13);
  }
}

TEST_F(ScreenGameTest, AWinIsRewardedAndOpensTheNextLevel) {
  ASSERT_EQ(screen(), gameScreenScriptFile);
  const std::int64_t coinsBefore = coins();
  playUntil<PopupGameOverWin>();
  ASSERT_TRUE(isOpen<PopupGameOverWin>());
  EXPECT_EQ(coins(), coinsBefore + 150) << "three stars";
  EXPECT_EQ(GiftsManager->numberOfGifts(), kMaxGifts) << "the life came back";
  EXPECT_EQ(QVSettings->read(kLastLevelReached).get(0), 2);
  EXPECT_FALSE(GameLevelsManager->getLevelForIndex(2)->locked);
}

// The player has been told of the win, whatever happens then.
TEST_F(ScreenGameTest, AWinCountsWhenTheProgramIsLeftBeforeItIsCounted) {
  const std::int64_t coinsBefore = coins();
  playUntilOver();
  app().suspend();
  EXPECT_EQ(coins(), coinsBefore + 150);
  startAgain();
  EXPECT_EQ(QVSettings->read(kLastLevelReached).get(0), 2);
  EXPECT_EQ(coins(), coinsBefore + 150);
}

/// The program is killed between the stars and the coins for them.
TEST_F(ScreenGameTest, AWinIsKeptWithItsRewardOrNotAtAll) {
  const std::int64_t coinsBefore = coins();
  bool isCopied = false;
  QVNotification->register_(kStarsChangedNotification, [&] {
    if (!find<Game>()->isOver() || std::exchange(isCopied, true)) return;
    copyDocuments("killed");
  });
  playUntilOver();
  ASSERT_TRUE(isCopied);
  startFrom("killed");
  EXPECT_EQ(coins(), coinsBefore);
  EXPECT_FALSE(GameLevelsManager->getLevelForIndex(1)->progress().isCompleted());
}

TEST_F(ScreenGameTest, WithoutMovesThePlayerGoesOnOrGivesUp) {
  QVCredits->setCredits(kCreditCoins, 1600);
  makeMove();
  EXPECT_EQ(GiftsManager->numberOfGifts(), kMaxGifts - 1);
  for (int i = 0; i < 600 && !grid().isAtRest(); ++i) advance(50, 50);
  grid().movesLeft = 1;
  makeMove();
  advance(450);
  EXPECT_FALSE(isOpen<PopupOutOfMoves>()) << "the board is still falling";
  advance(5000);
  ASSERT_TRUE(isOpen<PopupOutOfMoves>());
  play("tap btContinue\nwait 1200\n");
  EXPECT_EQ(grid().movesLeft, 7);
  EXPECT_EQ(coins(), 100);
  grid().movesLeft = 1;
  makeMove();
  advance(5000);
  ASSERT_TRUE(isOpen<PopupOutOfMoves>());
  play("tap btGiveUp\nwait 1500\n");
  EXPECT_TRUE(isOpen<PopupGameOverFail>());
  EXPECT_EQ(GiftsManager->numberOfGifts(), kMaxGifts - 1);
}

TEST_F(ScreenGameTest, AHintComesWhenTheBoardIsLeftAlone) {
  const auto isHintShown = [] { return app().stage.describe().find("powercircle") != std::string::npos; };
  app().touches.feed(TouchPhase::kBegan, {160, 240});
  app().touches.feed(TouchPhase::kEnded, {160, 240});
  for (int i = 0; i < 2; ++i) {
    advance(i == 0 ? 9900 : 8800, 50);
    EXPECT_FALSE(isHintShown());
    advance(200, 50);
    EXPECT_TRUE(isHintShown());
    advance(1000, 50);
  }
}

/// Its news has left when the blasts begin, and the result comes with the last move.
TEST_F(ScreenGameTest, AWinIsCountedStepByStep) {
  const auto isShown = [](const char* text) { return app().stage.describe().find(text) != std::string::npos; };
  QVNotification->notify(kGridExtraMovesBonus, 10000);
  QVNotification->notify(kGridRemovedOozeNotification);  // the goal is looked at
  ASSERT_TRUE(find<Game>()->isOver());
  grid().movesLeft = 2;
  advance(1950);
  EXPECT_FALSE(isShown("\"+1000\""));
  for (int i = 0; i < 100 && !isShown("\"+1000\""); ++i) advance(20, 20);
  advance(350);
  EXPECT_FALSE(isOpen<PopupGameOverWin>());
  advance(100);
  EXPECT_TRUE(isOpen<PopupGameOverWin>());
}

TEST_F(ScreenGameTest, TheLoseAnimationTellsWhenItHasBeenSeen) {
  int told = 0;
  for (int i = 0; i < 2; ++i) find<Game>()->makeLoseAnimation([&] { ++told; });
  advance(3200);
  EXPECT_EQ(told, 0);
  advance(200);
  EXPECT_EQ(told, 1) << "there is one for a play";
}

TEST_F(ScreenGameTest, PauseHoldsTheBoard) {
  play("tap btPause\nwait 600\n");
  ASSERT_TRUE(isOpen<PopupPause>());
  EXPECT_EQ(grid().gameObject_state(), GameObjectState::kStatePaused);
  EXPECT_EQ(find<HudGoal>()->gameObject_state(), GameObjectState::kStatePaused);
  play("tap btResume\nwait 1200\n");
  EXPECT_EQ(grid().gameObject_state(), GameObjectState::kStateAlive);
  makeMove();
  EXPECT_EQ(grid().moves, 1);
}

TEST_F(ScreenGameTest, TheBackKeyDoesNothing) {
  find<ContentStack>()->push<PopupCoinsShop>();
  play("wait 600\nkey back\nwait 1200\n");
  EXPECT_TRUE(isOpen<PopupCoinsShop>());
  play("tap btClose\nwait 600\nkey back\nwait 1200\n");
  EXPECT_EQ(screen(), gameScreenScriptFile);
}

// A pill that is on its way goes on, and may be the last.
TEST_F(ScreenGameTest, AWinDuringAPauseIsShownAfterIt) {
  play("tap btPause\nwait 600\n");
  QVNotification->notify(kGridExtraMovesBonus, 10000);
  QVNotification->notify(kGridRemovedOozeNotification);  // the goal is looked at
  EXPECT_TRUE(find<Game>()->isOver());
  advance(10000);
  ASSERT_TRUE(isOpen<PopupPause>());
  play("tap btResume\nwait 1200\n");
  playUntil<PopupGameOverWin>();
  EXPECT_TRUE(isOpen<PopupGameOverWin>());
}

TEST_F(ScreenGameTest, ARestartTakesWhatWasOnItsWayToTheGoal) {
  const std::size_t shown = find<Game>()->numChildren();
  grid().removeBlocks({grid().space.all().front()});
  EXPECT_EQ(find<Game>()->numChildren(), shown + 2) << "a block and its trail";
  QVNotification->notify(kRestartNotification);
  advance(2000);
  EXPECT_EQ(find<Game>()->numChildren(), shown + 1) << "trails are kept";
}

TEST_F(ScreenGameTest, ARestartTakesTheStarsOfTheLastPlay) {
  QVNotification->notify(kStarsChangedNotification, kMostStars, kMostStars);
  EXPECT_EQ(find<StateImage>()->imageState(), StateKey(true));
  QVNotification->notify(kRestartNotification);
  EXPECT_EQ(find<StateImage>()->imageState(), StateKey(false));
}

}  // namespace
