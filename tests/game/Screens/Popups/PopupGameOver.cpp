#include "PopupGameOver.h"

#include "Places.h"
#include "PopupGameOverFail.h"
#include "PopupGameOverWin.h"
#include "PopupHeartsOffer.h"
#include "PopupTest.h"
#include "QVAds.h"
#include "QVContentStack.h"
#include "QVRating.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct FakeAdverts final : Adverts {
  bool showInterstitialIfNoCredits(const std::string& screen) override { return wanted.push_back(screen), true; }
  void ignorePendingInterstitial() override { wanted.clear(); }
  std::vector<std::string> wanted;
};

struct PopupGameOverTest : PopupTest {
  PopupGameOverTest() {
    QVAds.bind(adverts);
    listenTo(kNextLevelNotification);
    listenTo(kRestartNotification);
    listenTo(kExitGameNotification);
  }
  const Ref<FakeAdverts> adverts = make<FakeAdverts>();
};

TEST_F(PopupGameOverTest, WinLeadsOnAsThePlaySays) {
  for (const bool mapShouldAnimate : {true, false}) {
    heard.clear();
    open<PopupGameOverWin>({.level = 3, .result = {.stars = 3, .mapShouldAnimate = mapShouldAnimate}});
    tap("btNext");
    EXPECT_THAT(heard, ElementsAre(std::string("kNextLevelNotification ") + (mapShouldAnimate ? "true" : "false")));
    EXPECT_TRUE(stack->isEmpty());
  }
  setLives(0);
  heard.clear();
  open<PopupGameOverWin>();
  tap("btRetry");
  EXPECT_THAT(heard, ElementsAre("kRestartNotification"));
}

TEST_F(PopupGameOverTest, FirstWinMayAskForARating) {
  const auto questions = [] { return QVRating->contentStack->getAmountContents(); };
  stack->push<PopupGameOverWin>({.level = 16, .result = {.firstWin = true}});
  advance(400);
  EXPECT_EQ(questions(), 0u);
  advance(200);
  EXPECT_EQ(questions(), 1u);
  open<PopupGameOverWin>({.level = 24, .result = {.firstWin = false}});
  open<PopupGameOverWin>({.level = 17, .result = {.firstWin = true}});
  EXPECT_EQ(questions(), 1u);
}

TEST_F(PopupGameOverTest, AFirstWinCountsThoughTheScreenEnds) {
  stack->push<PopupGameOverWin>({.level = 16, .result = {.firstWin = true}});
  advance(100);
  stack->popAllContents();
  EXPECT_EQ(QVRating->contentStack->getAmountContents(), 1u);
}

TEST_F(PopupGameOverTest, RetryAfterALossNeedsALife) {
  open<PopupGameOverFail>();
  EXPECT_THAT(adverts->wanted, IsEmpty());
  stack->popAllContents();

  setLives(0);
  setCoins(300);
  open<PopupGameOverFail>();
  EXPECT_THAT(adverts->wanted, ElementsAre("GameOverScreen"));
  tap("btRetry");
  EXPECT_THAT(heard, IsEmpty());
  ASSERT_TRUE(isOnTop<PopupHeartsOffer>());
  tap("btGet");
  EXPECT_EQ(lives(), 1);
  EXPECT_EQ(coins(), 0);
  ASSERT_TRUE(isOnTop<PopupGameOverFail>());
  tap("btRetry");
  EXPECT_THAT(heard, ElementsAre("kRestartNotification"));
  EXPECT_TRUE(stack->isEmpty());
  EXPECT_THAT(adverts->wanted, IsEmpty());
}

TEST_F(PopupGameOverTest, LossLeadsToTheMap) {
  open<PopupGameOverFail>();
  tap("btClose");
  EXPECT_THAT(heard, ElementsAre(std::string("kExitGameNotification ") + mapScreenScriptFile));
  EXPECT_TRUE(stack->isEmpty());
}

}  // namespace
