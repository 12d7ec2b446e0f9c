#include "PopupPause.h"

#include "Places.h"
#include "PopupConfirmation.h"
#include "PopupOutOfMoves.h"
#include "PopupTest.h"
#include "PopupTutorial.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// What stands over a level in play.
struct InLevelPopups : PopupTest {
  InLevelPopups() {
    listenTo(kResumeNotification);
    listenTo(kExitGameNotification);
    listenTo(kMoreMovesNotification);
    listenTo(kGiveUpNotification);
  }
  const std::string toMap = std::string("kExitGameNotification ") + mapScreenScriptFile;
  const Ref<EventLog> analytics = EventLog::ofProgram();
};

TEST_F(InLevelPopups, PauseAsksBeforeALifeIsLost) {
  open<PopupPause>({.hasLostLife = false});
  tap("btMap");
  EXPECT_THAT(heard, ElementsAre(toMap));
  EXPECT_THAT(analytics->events, IsEmpty());
  stack->popAllContents();

  heard.clear();
  open<PopupPause>({.hasLostLife = true});
  tap("btMap");
  EXPECT_TRUE(isOnTop<PopupConfirmation>());
  tap("btClose");
  EXPECT_TRUE(isOnTop<PopupPause>());
  EXPECT_THAT(heard, IsEmpty());
  tap("btMap");
  tap("btExit");
  EXPECT_THAT(heard, ElementsAre(toMap));
  EXPECT_THAT(analytics->events, ElementsAre("quitLevel"));
}

TEST_F(InLevelPopups, PauseResumesAtOnce) {
  open<PopupPause>();
  play("tap btResume\n");
  EXPECT_THAT(heard, ElementsAre("kResumeNotification"));
  play("wait 600\n");
  EXPECT_TRUE(stack->isEmpty());
}

TEST_F(InLevelPopups, TutorialTurnsAPageWithEachNewTouch) {
  open<PopupPause>();
  tap("btTutorial");
  ASSERT_TRUE(isOnTop<PopupTutorial>());
  play("tap 5 5\n");  // beside the box
  for (std::size_t page = 1; page < configQVStyle->tutorial.size(); ++page) {
    play("press 160 200\nmove 170 210\nrelease\nwait 600\n");
    ASSERT_TRUE(isOnTop<PopupTutorial>()) << page;
  }
  EXPECT_FALSE(QVSettings->read("didShowTutorial", false));
  play("tap 160 200\nwait 600\n");
  EXPECT_TRUE(isOnTop<PopupPause>());
  EXPECT_TRUE(QVSettings->read("didShowTutorial", false));
}

TEST_F(InLevelPopups, MovesAreDearerEachTime) {
  for (const auto& [continueCount, price] : {std::pair(1, 1500), {2, 2000}, {3, 2500}, {4, 2500}}) {
    heard.clear();
    setCoins(price - 1);
    open<PopupOutOfMoves>({.continueCount = continueCount});
    tap("btContinue");
    EXPECT_EQ(coins(), price - 1);
    EXPECT_THAT(heard, IsEmpty());
    tap("btClose");  // the offer of coins

    setCoins(price);
    tap("btContinue");
    EXPECT_EQ(coins(), 0);
    EXPECT_THAT(heard, ElementsAre("kMoreMovesNotification 7"));
    EXPECT_TRUE(stack->isEmpty());
  }
}

TEST_F(InLevelPopups, GivesUpOnceThePopupHasGone) {
  open<PopupOutOfMoves>();
  play("tap btGiveUp\nwait 300\n");
  EXPECT_THAT(heard, IsEmpty());
  play("wait 300\n");
  EXPECT_THAT(heard, ElementsAre("kGiveUpNotification"));
  EXPECT_TRUE(stack->isEmpty());
}

}  // namespace
