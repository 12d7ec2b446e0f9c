#include "PopupGameOver.h"

#include "Places.h"
#include "PopupGameOverFail.h"
#include "PopupGameOverWin.h"
#include "PopupHeartsOffer.h"
#include "PopupTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct FakeRating final : RatingPrompt {
  void logEvent(const std::string& name, int value) override { events.push_back(name + " " + std::to_string(value)); }
  std::vector<std::string> events;
};
struct FakeAdverts final : Adverts {
  void showInterstitialIfNoCredits(const std::string& screen) override { wanted.push_back(screen); }
  void ignorePendingInterstitial() override { wanted.clear(); }
  std::vector<std::string> wanted;
};

struct PopupGameOverTest : PopupTest {
  PopupGameOverTest() {
    QVRating.bind(rating);
    QVAds.bind(adverts);
    listenTo(kNextLevelNotification);
    listenTo(kRestartNotification);
    listenTo(kExitGameNotification);
  }
  const Ref<FakeRating> rating = make<FakeRating>();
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
  stack->push<PopupGameOverWin>({.level = 16, .result = {.firstWin = true}});
  advance(400);
  EXPECT_THAT(rating->events, IsEmpty());
  advance(200);
  EXPECT_THAT(rating->events, ElementsAre("levelWin 16"));
  open<PopupGameOverWin>({.level = 16, .result = {.firstWin = false}});
  EXPECT_EQ(rating->events.size(), 1u);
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
