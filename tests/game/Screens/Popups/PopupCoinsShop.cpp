#include "PopupCoinsShop.h"

#include "PopupCoinsOffer.h"
#include "PopupHeartsOffer.h"
#include "PopupHeartsShop.h"
#include "PopupTest.h"
#include "QVShop.h"

namespace {

using testing::ElementsAre;

struct Shops : PopupTest {
  Shops() {
    setCoins(0);
    (void)*QVShop;
    advance(100);  // the store lists its products
  }
  /// Says yes to the store.
  void pay() { play("answer 1\nwait 1200\n"); }
  const Ref<EventLog> analytics = EventLog::ofProgram();
};

TEST_F(Shops, CoinsAreBoughtInTheStore) {
  open<PopupCoinsShop>();
  int expected = 0;
  for (const auto& [button, amount] : {std::pair("btShop#1", 5000), {"btShop#2", 15000}, {"btShop#4", 80000}}) {
    tap(button);
    pay();
    expected += amount;
    EXPECT_EQ(coins(), expected);
  }
  EXPECT_THAT(analytics->events, ElementsAre("addedCoins5000", "addedCoins15000", "addedCoins80000"));
  EXPECT_TRUE(isOnTop<PopupCoinsShop>());
}

TEST_F(Shops, OffersGoWithWhatTheySell) {
  open<PopupHeartsOffer>();
  tap("btGet");
  ASSERT_TRUE(isOnTop<PopupCoinsOffer>());
  tap("btGet");
  pay();
  EXPECT_EQ(coins(), 5000);
  ASSERT_TRUE(isOnTop<PopupHeartsOffer>());
  tap("btGet");
  EXPECT_EQ(coins(), 4700);
  EXPECT_EQ(lives(), 6);
  EXPECT_TRUE(stack->isEmpty());
}

// The store answers when it likes.
TEST_F(Shops, PurchaseThatIsAnsweredLateTakesNothingElseAway) {
  const Ref<Product> pack = QVProducts->getProduct(kProductCoinsPack1);
  open<PopupHeartsShop>();
  open<PopupCoinsOffer>();
  play("tap btClose\nwait 250\n");
  for (int i = 0; i < 2; ++i) QVNotification->notify(kNotificationDidBuy, pack);
  advance(kFade);
  EXPECT_TRUE(isOnTop<PopupHeartsShop>());
}

TEST_F(Shops, LivesAreBoughtOneAfterAnother) {
  setCoins(900);
  open<PopupHeartsShop>();
  for (int i = 0; i < 3; ++i) tap("btShop");
  EXPECT_EQ(lives(), 8);
  EXPECT_EQ(coins(), 0);
  EXPECT_TRUE(isOnTop<PopupHeartsShop>());
  tap("btShop");
  EXPECT_TRUE(isOnTop<PopupCoinsOffer>());
  EXPECT_EQ(stack->peekContent(2), nullptr);
}

TEST_F(Shops, OneLeadsToTheOther) {
  open<PopupCoinsShop>();
  tap("btHearts");
  EXPECT_TRUE(isOnTop<PopupHeartsShop>());
  tap("btCoins");
  EXPECT_TRUE(isOnTop<PopupCoinsShop>());
  EXPECT_EQ(stack->peekContent(2), nullptr);
  tap("btClose");
  EXPECT_TRUE(stack->isEmpty());
}

TEST_F(Shops, ShareGivesCoinsOnce) {
  const auto network = make<FakeNetwork>();
  QVFB.bind(network);
  const auto shop = open<PopupCoinsShop>({.offersShare = true});
  tap("btShop#5");
  tap("btShop#5");
  ASSERT_EQ(network->requests.size(), 1u);
  network->answer(0, false);
  EXPECT_EQ(coins(), 0);

  tap("btShop#5");
  tap("btClose");
  open<PopupCoinsShop>({.offersShare = true});
  tap("btShop#5");
  ASSERT_EQ(network->requests.size(), 3u);
  network->answer(1, true);
  network->answer(2, true);
  EXPECT_EQ(coins(), 100);
  EXPECT_ANY_THROW(tap("btShop#5"));
}

}  // namespace
