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
  tap("btShop#2");
  ASSERT_TRUE(isOnTop<PopupCoinsOffer>());
  EXPECT_EQ(analytics->events.front(), "openedGateWithCoins");
  EXPECT_TRUE(isLocked());
  tap("btClose");

  setCoins(2000);
  tap("btShop#2");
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
  tap("btShop#1");
  tap("btShop#1");
  ASSERT_EQ(network->requests.size(), 1u);
  network->answer(0, false);
  EXPECT_TRUE(isLocked());
  tap("btShop#1");
  network->answer(1, true);
  advance(kFade);
  EXPECT_FALSE(isLocked());
  EXPECT_EQ(unlocked, 1);
  EXPECT_TRUE(stack->isEmpty());
  EXPECT_THAT(analytics->events, ElementsAre("openedGateWithShare"));
}

TEST_F(PopupGateTest, ShareThatIsAnsweredLateOpensTheGateAndClosesNothing) {
  openGate(2000);
  tap("btShop#1");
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
  tap("btShop#1");
  tap("btShop#2");
  network->answer(0, true);
  EXPECT_EQ(unlocked, 1);
  EXPECT_EQ(coins(), 1000);
}

/// The whole way, from the button to the network of a phone.
struct GateOnAPhone : PopupTest {
  GateOnAPhone() {
    stack = {};
    ApplicationSettings settings = testSettings();
    settings.facts = SystemFacts::ofMachine("android");
    restart(std::move(settings));
  }
  void openGate() {
    start();
    openStack();
    QVSettings->write(kLastLevelReached, 3);
    GameLevelsManager->getLevelForIndex(3)->savedInfos.set("lockedWithGate", true);
    open<PopupGate>({.gatePrice = 2000, .unlockGate = [this] { ++unlocked; }});
  }
  int unlocked = 0;
};

TEST_F(GateOnAPhone, IsOpenedByOneShareThatIsMade) {
  const auto network = FakeSocialNetwork::install();
  openGate();
  tap("btShop#1");
  network->session("loginCancelled");
  tap("btShop#1");
  network->logIn();
  for (const char* answer : {"closed", "success?post_id=1"}) {
    EXPECT_EQ(unlocked, 0);
    EXPECT_EQ(network->questions.back().text, "dialog feed");
    const std::size_t asked = network->questions.size() - 1;
    network->answer(asked, {{"response", answer}});
    network->answer(asked, {{"response", "success?post_id=1"}});
    if (unlocked == 0) tap("btShop#1");
  }
  advance(kFade);
  EXPECT_EQ(unlocked, 1);
  EXPECT_TRUE(stack->isEmpty());
}

TEST_F(GateOnAPhone, StaysUsableWithoutANetwork) {
  openGate();
  for (int i = 0; i < 2; ++i) tap("btShop#1");
  EXPECT_EQ(unlocked, 0);
  tap("btClose");
  EXPECT_TRUE(stack->isEmpty());
}

TEST_F(PopupTest, AGateOfTheSimulatorAsksWhetherItWasShared) {
  QVSettings->write(kLastLevelReached, 3);
  GameLevelsManager->getLevelForIndex(3)->savedInfos.set("lockedWithGate", true);
  int unlocked = 0;
  open<PopupGate>({.gatePrice = 2000, .unlockGate = [&] { ++unlocked; }});
  play("tap btShop#1\nanswer 2\nwait 100\n");
  EXPECT_EQ(unlocked, 0);
  play("tap btShop#1\nanswer 1\nwait 1000\n");
  EXPECT_EQ(unlocked, 1);
  EXPECT_TRUE(stack->isEmpty());
}

}  // namespace
