#include "PopupGate.h"

#include "PopupCoinsOffer.h"
#include "PopupTest.h"

namespace {

using testing::ElementsAre;

struct PopupGateTest : PopupTest {
  PopupGateTest() {
    QVFB.bind(network);
    QVSettings->write(kLastLevelReached, 3);
    savedInfos().set("lockedWithGate", true);
    QVSettings->save();
  }
  static Record savedInfos() { return GameLevelsManager->getLevelForIndex(3)->savedInfos; }
  static bool isLocked() { return savedInfos()["lockedWithGate"].holds(); }
  void openGate(int price) {
    open<PopupGate>({.gatePrice = price, .unlockGate = [this] { ++unlocked; }});
  }

  int unlocked = 0;
  const Ref<EventLog> analytics = EventLog::ofProgram();
  const Ref<FakeNetwork> network = make<FakeNetwork>();
};

TEST_F(PopupGateTest, OpensForItsPrice) {
  setCoins(1999);
  openGate(2000);
  tap("btShop");
  ASSERT_TRUE(isOnTop<PopupCoinsOffer>());
  EXPECT_EQ(analytics->events.front(), "openedGateWithCoins");
  EXPECT_TRUE(isLocked());
  tap("btClose");

  setCoins(2000);
  tap("btShop");
  EXPECT_EQ(coins(), 0);
  EXPECT_EQ(unlocked, 1);
  EXPECT_EQ(analytics->last["success"].get(""), "true");
  EXPECT_TRUE(stack->isEmpty());
  killAndStart();
  EXPECT_EQ(coins(), 0);
  EXPECT_FALSE(isLocked());
}

TEST_F(PopupGateTest, OpensForAShare) {
  openGate(2000);
  tap("btShare");
  tap("btShare");
  ASSERT_EQ(network->requests.size(), 1u);
  network->answer(0, false);
  EXPECT_TRUE(isLocked());
  tap("btShare");
  network->answer(1, true);
  advance(kFade);
  EXPECT_FALSE(isLocked());
  EXPECT_EQ(unlocked, 1);
  EXPECT_TRUE(stack->isEmpty());
  EXPECT_THAT(analytics->events, ElementsAre("openedGateWithShare"));
}

TEST_F(PopupGateTest, ShareThatIsAnsweredLateOpensTheGateAndClosesNothing) {
  openGate(2000);
  tap("btShare");
  tap("btClose");
  open<PopupCoinsOffer>();
  network->answer(0, true);
  advance(kFade);
  EXPECT_FALSE(isLocked());
  EXPECT_EQ(unlocked, 1);
  EXPECT_TRUE(isOnTop<PopupCoinsOffer>());
}

TEST_F(PopupGateTest, GateThatWasPaidForIsNotOpenedAgainByAShare) {
  setCoins(3000);
  openGate(2000);
  tap("btShare");
  tap("btShop");
  network->answer(0, true);
  EXPECT_EQ(unlocked, 1);
  EXPECT_EQ(coins(), 1000);
}

}  // namespace
