#include "QVShop.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "Database.h"
#include "LibraryModules.h"
#include "NativeInterface.h"
#include "PlugIns.h"
#include "QVConfiguration.h"
#include "QVCredits.h"
#include "QVI18n.h"
#include "QVNotification.h"
#include "QVServiceHooks.h"
#include "QVShopTransaction.h"
#include "QVTableToDisk.h"
#include "TestApplication.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr char kCoins[] = "kCreditCoins", kLives[] = "kCreditGifts", kNoAds[] = "kCreditNoAds";
constexpr char kPack[] = "kProductCoinsPack1", kHeart[] = "kProductHeartsPack1", kRemoveAds[] = "kProductRemoveAds";
constexpr int kCancelled = 0, kFirstButton = 1, kSecondButton = 2;

const QVProductsConfig kProducts = {
    {{.name = kRemoveAds, .productId = ".removeads", .purchaseCredits = {{kNoAds, 100}}},
     {.name = kPack, .productId = ".coinpack1", .consumable = true, .purchaseCredits = {{kCoins, 5000}}},
     {.name = kHeart,
      .consumable = true,
      .purchaseCredits = {{kLives, 1}},
      .chargeCredits = CreditList{{kCoins, 300}}}}};

struct QVShopTest : TestApplication {
  QVShopTest() { startLibrary({.google = true}); }

  void startLibrary(const StoreFlags& store) {
    addLibraryModules();
    app().modules.add("QVConfig.QVProductsConfig", [] { return Value(kProducts); });
    app().modules.add("QVConfig.QVCreditsConfig", [] { return Value(QVCreditsConfig{{{kCoins, 1000}, {kLives, 5}}}); });
    QVStore.bind(store);
    QVServiceHooks->sendEventHit.replace(
        [this](const EventHit& hit) { hits.push_back(hit.category + " " + hit.action); });
    QVServiceHooks->sendPurchaseHit.replace([this](const PurchaseHit& hit) {
      hits.push_back("purchase " + hit.productId + " " + numberText(hit.price) + " " + hit.currencyCode);
    });
    for (const Signal& signal :
         std::initializer_list<Signal>{kNotificationDidBuy, kNotificationDidNotBuy, kNotificationProductNotAvailable,
                                       kNotificationWillBuyIAP, kNotificationDidSell, kNotificationDidRefund}) {
      QVNotification->register_(signal, [this, signal](std::optional<Ref<Product>> product) {
        told.push_back(std::string(signal.text()).substr(std::string("ShopNotification").size()) + " " +
                       (product ? (*product)->name : "-"));
      });
    }
  }

  void buyFromStore(const char* product) { QVShop->buy(QVProducts->getProduct(product), {.isIAP = true}); }
  void answer(int button) {
    ASSERT_TRUE(app().native.answerAlert(button)) << "no alert with button " << button;
    advance(1);  // the answer comes with the next frame
  }
  std::string openAlert() { return app().native.alert() ? app().native.alert()->message : ""; }
  bool isBlocked() { return app().native.isActivityIndicatorShown(); }
  std::int64_t coins() { return QVCredits->getCredits(kCoins); }
  std::vector<std::string> takeTold() { return std::exchange(told, {}); }

  std::vector<std::string> told, hits;
};

// --- the whole road, against the sandbox store ---

TEST_F(QVShopTest, ACoinPackIsBoughtAgainAndAgain) {
  (void)*QVShop;
  advance(100);  // the products are listed
  for (int bought = 1; bought <= 2; ++bought) {
    buyFromStore(kPack);
    EXPECT_TRUE(isBlocked());
    EXPECT_THAT(takeTold(), ElementsAre("WillBuyIAP kProductCoinsPack1"));
    answer(kFirstButton);
    advance(100);
    EXPECT_THAT(takeTold(), ElementsAre("DidBuy kProductCoinsPack1"));
    EXPECT_EQ(coins(), 1000 + 5000 * bought);
    EXPECT_EQ(QVProducts->getProduct(kPack)->getPurchaseCount(), bought);
    EXPECT_FALSE(isBlocked());  // the store has let go of it
  }
  EXPECT_THAT(hits, ElementsAre("QV-In App Purchase Request", "QV-In App Purchase Purchase", "QV-Product IAP",
                                "purchase .coinpack1 0.99 USD", "QV-In App Purchase Request",
                                "QV-In App Purchase Purchase", "QV-Product IAP", "purchase .coinpack1 0.99 USD"));

  restart();
  startLibrary({.google = true});
  EXPECT_EQ(coins(), 11000);
  EXPECT_EQ(QVProducts->getProduct(kPack)->getPurchaseCount(), 2);
}

TEST_F(QVShopTest, APurchaseBeforeTheListWaitsForIt) {
  buyFromStore(kPack);
  EXPECT_TRUE(isBlocked());
  EXPECT_EQ(openAlert(), "");
  advance(100);
  EXPECT_THAT(takeTold(), ElementsAre("WillBuyIAP kProductCoinsPack1", "WillBuyIAP kProductCoinsPack1"));
  answer(kFirstButton);
  advance(100);
  EXPECT_THAT(takeTold(), ElementsAre("DidBuy kProductCoinsPack1"));
}

TEST_F(QVShopTest, WhoeverBuysMayLetGoOfTheProduct) {
  Ref<Product> pack = QVProducts->getProduct(kPack);
  QVNotification->register_(kNotificationWillBuyIAP, [&] { pack = nullptr; });  // as a popup that closes
  QVShop->buy(pack, {.isIAP = true});
  advance(100);
  answer(kFirstButton);
  advance(100);
  EXPECT_EQ(coins(), 6000);
}

TEST_F(QVShopTest, ThePlayerCancels) {
  (void)*QVShop;
  advance(100);
  for (const int button : {kSecondButton, kCancelled}) {
    buyFromStore(kPack);
    answer(button);
    advance(90);
    EXPECT_THAT(takeTold(), ElementsAre("WillBuyIAP kProductCoinsPack1"));
    advance(100);
    EXPECT_THAT(takeTold(), ElementsAre("DidNotBuy kProductCoinsPack1"));
    EXPECT_EQ(openAlert(), "");
    EXPECT_FALSE(isBlocked());
  }
  EXPECT_EQ(coins(), 1000);
}

TEST_F(QVShopTest, AnAnswerAfterTheTimeOutStillCounts) {
  (void)*QVShop;
  advance(100);
  buyFromStore(kPack);
  advance(89900, 100);
  EXPECT_TRUE(isBlocked());
  advance(200);
  EXPECT_THAT(takeTold(), ElementsAre("WillBuyIAP kProductCoinsPack1", "DidNotBuy kProductCoinsPack1"));
  EXPECT_FALSE(isBlocked());
  answer(kFirstButton);
  advance(100);
  EXPECT_THAT(takeTold(), ElementsAre("DidBuy kProductCoinsPack1"));
  EXPECT_EQ(coins(), 6000);
}

TEST_F(QVShopTest, WhatLastsIsBoughtOnce) {
  (void)*QVShop;
  advance(100);
  buyFromStore(kRemoveAds);
  answer(kFirstButton);
  advance(100);
  EXPECT_EQ(QVCredits->getCredits(kNoAds), 100);
  EXPECT_FALSE(isBlocked());
  takeTold();

  buyFromStore(kRemoveAds);
  EXPECT_EQ(openAlert(), QVI18n->t("QVShop Already Bougth Description"));
  EXPECT_THAT(takeTold(), ElementsAre("DidNotBuy kProductRemoveAds"));
  answer(kFirstButton);

  // The player's data were lost, and the store still knows.
  QVCredits->setCredits(kNoAds, 0);
  buyFromStore(kRemoveAds);
  advance(200);
  EXPECT_EQ(openAlert(), QVI18n->t("QVShopTransaction AlreadyOwned Description"));
  EXPECT_THAT(takeTold(), ElementsAre("WillBuyIAP kProductRemoveAds", "DidNotBuy kProductRemoveAds"));
  answer(kFirstButton);

  hits.clear();
  QVShop->restore();
  QVShop->restore();
  advance(100);
  EXPECT_THAT(takeTold(), ElementsAre("DidBuy kProductRemoveAds"));
  EXPECT_THAT(hits, ElementsAre("QV-In App Purchase Restore", "QV-Product IAP"));
  EXPECT_EQ(QVCredits->getCredits(kNoAds), 100);

  QVShop->restore();  // still the first one
  advance(100);
  EXPECT_THAT(takeTold(), IsEmpty());
  advance(10000, 100);
  QVShop->restore();
  EXPECT_TRUE(isBlocked());
  advance(100);
  EXPECT_THAT(takeTold(), ElementsAre("DidBuy kProductRemoveAds"));
  advance(10000, 100);
  EXPECT_FALSE(isBlocked());
}

TEST_F(QVShopTest, AnErrorInAScreenCostsNobodyAPurchase) {
  (void)*QVShop;
  advance(100);
  QVNotification->register_(kNotificationDidBuy, [] { throw Error("a broken screen"); });
  buyFromStore(kPack);
  answer(kFirstButton);
  advance(100);
  EXPECT_THAT(takePrinted(), HasSubstr("a broken screen"));
  buyFromStore(kPack);
  EXPECT_THAT(openAlert(), HasSubstr(".coinpack1"));  // the first one was used up
}

TEST_F(QVShopTest, TheIndicatorCanStayHidden) {
  (void)*QVShop;
  advance(100);
  QVShop->buy(QVProducts->getProduct(kPack), {.isIAP = true, .isIndicatorHidden = true});
  EXPECT_FALSE(isBlocked());
}

// --- with credits ---

TEST_F(QVShopTest, ALifeCostsCoins) {
  const auto heart = QVProducts->getProduct(kHeart);
  for (int i = 0; i < 3; ++i) QVShop->buy(heart);
  EXPECT_EQ(coins(), 100);
  EXPECT_EQ(QVCredits->getCredits(kLives), 8);
  EXPECT_THAT(takeTold(),
              ElementsAre("DidBuy kProductHeartsPack1", "DidBuy kProductHeartsPack1", "DidBuy kProductHeartsPack1"));
  QVShop->buy(heart);
  EXPECT_EQ(openAlert(), QVI18n->t("QVShop No Credits Description"));
  EXPECT_THAT(takeTold(), ElementsAre("DidNotBuy kProductHeartsPack1"));
  EXPECT_EQ(coins(), 100);
}

TEST_F(QVShopTest, TheStoreHelpsOutWithCoins) {
  QVCredits->setCredits(kCoins, 0);
  (void)*QVShop;
  advance(100);
  const auto heart = QVProducts->getProduct(kHeart);
  const auto offer = [&](int button) {
    QVShop->buy(heart, {.offerIAP = kPack, .offerMSG = "Coins?"});
    EXPECT_EQ(openAlert(), "Coins?");
    answer(button);
    return takeTold();
  };
  EXPECT_THAT(offer(kCancelled), IsEmpty());
  EXPECT_THAT(offer(kFirstButton), ElementsAre("DidNotBuy kProductCoinsPack1"));
  EXPECT_THAT(offer(kSecondButton), ElementsAre("WillBuyIAP kProductCoinsPack1"));
  answer(kFirstButton);
  advance(100);
  EXPECT_EQ(coins(), 5000);

  takeTold();
  QVShop->displayCreditsOffer(heart, {.message = "A life?"});
  answer(kSecondButton);
  EXPECT_THAT(takeTold(), ElementsAre("DidBuy kProductHeartsPack1"));
}

TEST_F(QVShopTest, ThingsAreGivenBack) {
  const auto heart = QVProducts->getProduct(kHeart);
  heart->extraCredits = {{"kStickers", 2}};
  QVShop->buy(heart);
  QVShop->sellWithCredits(heart);
  EXPECT_EQ(coins(), 1000);
  EXPECT_EQ(QVCredits->getCredits("kStickers"), 2);
  QVShop->buy(heart);
  QVShop->refundWithCredits(heart);
  EXPECT_EQ(QVCredits->getCredits("kStickers"), 2);
  QVCredits->setCredits("kStickers", 1);
  takeTold();
  QVShop->refundWithCredits(heart);  // the extra is spent
  EXPECT_THAT(takeTold(), IsEmpty());
  EXPECT_EQ(coins(), 1000);
}

// --- other stores, and stores in trouble ---

struct FakeStore : StoreModule {
  bool canMakePurchases() const override { return isOpen; }
  void init(Store, TransactionListener given) override {
    listener = std::move(given);
    for (int i = 0; owed && i < timesOwed; ++i) deliver("purchased", owed);
  }
  void loadProducts(const std::vector<std::string>&, ProductsListener given) override { products = std::move(given); }
  void purchase(const std::string& productId) override { asked.push_back(productId); }
  void restore() override {}
  void finishTransaction(const Record& transaction) override { finished.push_back(transaction["state"].get("")); }
  bool consumePurchase(const std::string&) override { return consume(); }

  void list(const std::vector<std::string>& identifiers) {
    Record listed;
    for (const std::string& identifier : identifiers) listed.append(Record{{"productIdentifier", identifier}});
    products(listed);
  }
  void deliver(const char* state, const char* productId, bool isError = false) {
    listener({{"state", state}, {"productIdentifier", productId}, {"isError", isError}, {"purchaseToken", token}});
  }

  bool isOpen = true;
  const char* owed = nullptr;  ///< a product that it delivers inside `init`
  int timesOwed = 1;
  const char* token = "";  ///< of what it delivers
  std::function<bool()> consume = [] { return false; };
  TransactionListener listener;
  ProductsListener products;
  std::vector<std::string> asked, finished;
};

struct FakeStoreTest : QVShopTest {
  FakeStoreTest() {
    startAgain();
    (void)*QVShop;
  }
  void startAgain() { startAgain(testSettings()); }
  void startAgain(ApplicationSettings settings) {
    restart(std::move(settings));
    startLibrary({.microsoft = true});
    app().modules.add("qvenginelibrary.QVNatives.QVWindowsPhoneIAP", [this] { return Value(store); });
  }
  /// Where all documents lie in one database, which another program may hold.
  void startAgainOnDevice() {
    ApplicationSettings settings = testSettings();
    settings.facts->environment = "device";
    startAgain(settings);
    app().modules.add("QVConfig.QVTableToDiskConfig",
                      [] { return Value(QVTableToDiskConfig{.primary = "qvenginelibrary.QVTableToDB"}); });
  }
  Ref<Database> holdDocuments() const {
    const auto other = make<Database>(documents + "/tables.db");
    EXPECT_EQ(other->execute("BEGIN EXCLUSIVE"), DatabaseCode::kOk);
    return other;
  }
  Ref<FakeStore> store = make<FakeStore>();
};

TEST_F(FakeStoreTest, AListThatNeverComes) {
  buyFromStore(kPack);
  advance(14900, 100);
  EXPECT_TRUE(isBlocked());
  advance(200);
  EXPECT_FALSE(isBlocked());
  EXPECT_EQ(openAlert(), QVI18n->t("QVShop Not Available"));
  answer(kFirstButton);
  EXPECT_THAT(takeTold(), ElementsAre("WillBuyIAP kProductCoinsPack1", "ProductNotAvailable kProductCoinsPack1"));

  store->list({});  // says nothing
  buyFromStore(kPack);
  store->list({".removeads"});
  EXPECT_EQ(openAlert(), QVI18n->t("QVShop Not Available"));
  EXPECT_FALSE(isBlocked());
  EXPECT_THAT(store->asked, IsEmpty());
}

TEST_F(FakeStoreTest, AClosedStoreDoesNotBlockTheGame) {
  store->list({".coinpack1"});
  store->isOpen = false;
  buyFromStore(kPack);
  EXPECT_EQ(openAlert(), QVI18n->t("QVShopTransaction Unavailable Purchase Description"));
  EXPECT_FALSE(isBlocked());
  EXPECT_THAT(takeTold(), ElementsAre("WillBuyIAP kProductCoinsPack1", "DidNotBuy -"));
  advance(91000, 100);
  EXPECT_THAT(takeTold(), IsEmpty());
}

TEST_F(FakeStoreTest, EveryTransactionIsFinished) {
  struct Case {
    const char* state;
    const char* productId;
    bool isError;
    std::vector<std::string> told;
  };
  const Case cases[] = {
      {"purchased", ".coinpack1", false, {"DidBuy kProductCoinsPack1"}},
      {"purchased", ".removeads", false, {"DidBuy kProductRemoveAds"}},
      {"restored", ".removeads", false, {}},  // this store gives it once
      {"purchased", ".unknown", false, {}},
      {"cancelled", ".coinpack1", false, {"DidNotBuy kProductCoinsPack1"}},
      {"failed", ".coinpack1", true, {"DidNotBuy kProductCoinsPack1"}},
      {"failed", ".coinpack1", false, {}},
      {"consumed", ".coinpack1", false, {}},
  };
  for (const Case& given : cases) {
    app().native.setActivityIndicator(true);
    store->deliver(given.state, given.productId, given.isError);
    EXPECT_EQ(takeTold(), given.told) << given.state << given.productId;
    EXPECT_EQ(isBlocked(), given.state == std::string("failed") && !given.isError) << given.state << given.productId;
  }
  EXPECT_EQ(store->finished.size(), std::size(cases));
  EXPECT_THAT(takePrinted(), HasSubstr("Purchasing non consumable item more than once"));
}

TEST_F(FakeStoreTest, WhatCouldNotBeGivenIsDeliveredAgain) {
  const Callable broken =
      QVNotification->register_(kNotificationTransactionComplete, [] { throw Error("a broken service"); });
  app().native.setActivityIndicator(true);
  store->deliver("purchased", ".coinpack1");
  EXPECT_THAT(takePrinted(), HasSubstr("a broken service"));
  EXPECT_THAT(store->finished, IsEmpty());
  EXPECT_FALSE(isBlocked());
  QVNotification->deregister(kNotificationTransactionComplete, broken);
  store->deliver("purchased", ".coinpack1");
  EXPECT_EQ(coins(), 6000);
  EXPECT_THAT(store->finished, ElementsAre("purchased"));
}

TEST_F(FakeStoreTest, WhatWasGivenIsFinishedWhateverFailsAfterIt) {
  startAgain();
  // It is older than the shop, and so hears of the purchase after it.
  QVNotification->register_(kNotificationTransactionComplete, [] { throw Error("a broken service"); });
  (void)*QVShop;
  store->consume = []() -> bool { throw Error("no connection"); };
  app().native.setActivityIndicator(true);
  store->deliver("purchased", ".coinpack1");
  EXPECT_THAT(takePrinted(), AllOf(HasSubstr("a broken service"), HasSubstr("no connection")));
  EXPECT_EQ(coins(), 6000);
  EXPECT_THAT(store->finished, ElementsAre("purchased"));
  EXPECT_FALSE(isBlocked());
}

TEST_F(FakeStoreTest, WhatTheStoreOwesWaitsForTheShop) {
  store->owed = ".coinpack1";
  startAgain();
  QVNotification->register_(kNotificationDidBuy,
                            [this] { told.push_back(QVShop.isLoaded() ? "the shop is there" : "too early"); });
  (void)*QVShopTransaction;
  EXPECT_EQ(coins(), 1000);
  (void)*QVShop;
  EXPECT_THAT(takeTold(), ElementsAre("the shop is there", "DidBuy kProductCoinsPack1"));
  EXPECT_EQ(coins(), 6000);
  EXPECT_THAT(store->finished, ElementsAre("purchased"));
}

TEST_F(FakeStoreTest, APurchaseIsFinishedWhenItIsSafe) {
  bool isConsumed = false;
  store->consume = [&] { return isConsumed = true; };
  for (const char* file : {"QVCreditsFile.json", "QVProductsFile.json"}) {
    const std::string obstacle = documents + "/" + file + "-new";
    std::filesystem::create_directory(obstacle);
    app().native.setActivityIndicator(true);
    store->deliver("purchased", ".coinpack1");
    EXPECT_THAT(takeTold(), ElementsAre("DidBuy kProductCoinsPack1"));
    advance(20);
    EXPECT_FALSE(isBlocked());  // the player can use the coins already
    EXPECT_FALSE(isConsumed);
    EXPECT_THAT(store->finished, IsEmpty());

    std::filesystem::remove(obstacle);
    application->suspend();
    application->resume();
    EXPECT_TRUE(std::exchange(isConsumed, false));
    EXPECT_THAT(std::exchange(store->finished, {}), ElementsAre("purchased"));
    store->deliver("consumed", ".coinpack1");
    store->finished.clear();
  }
  EXPECT_EQ(coins(), 11000);
}

TEST_F(FakeStoreTest, APurchaseIsGivenOnceHoweverOftenItIsDelivered) {
  store->consume = [] { return true; };  // it never hears of it
  store->owed = ".coinpack1";
  store->token = "first";
  for (int i = 0; i < 3; ++i) {
    startAgain();
    (void)*QVShop;
    EXPECT_EQ(coins(), 6000);
  }
  store->list({".coinpack1"});
  buyFromStore(kPack);
  takeTold();
  store->deliver("purchased", ".coinpack1");
  EXPECT_EQ(coins(), 6000);
  EXPECT_THAT(takeTold(), ElementsAre("DidNotBuy kProductCoinsPack1"));
  store->token = "second";
  store->deliver("purchased", ".coinpack1");
  EXPECT_EQ(coins(), 11000);
}

/// Where purchases have no token, whoever asked for another one may have paid for it.
TEST_F(FakeStoreTest, WithoutATokenARequestCountsAsANewPurchase) {
  store->consume = [] { return true; };
  store->owed = ".coinpack1";
  const auto coinsAfterStart = [this] {
    startAgain();
    (void)*QVShop;
    return coins();
  };
  EXPECT_EQ(coinsAfterStart(), 6000);
  EXPECT_EQ(coinsAfterStart(), 6000);
  store->list({".coinpack1"});
  buyFromStore(kPack);
  EXPECT_EQ(coinsAfterStart(), 11000);  // the answer was missed
}

/// The store answered the first request only after the player had paid for another one.
TEST_F(FakeStoreTest, TwoPurchasesWithoutATokenMayComeTogether) {
  store->list({".coinpack1"});
  for (int i = 0; i < 2; ++i) {
    buyFromStore(kPack);
    advance(91000, 100);
  }
  EXPECT_THAT(store->asked, ElementsAre(".coinpack1", ".coinpack1"));
  app().step(16, [this] {
    for (int i = 0; i < 2; ++i) store->deliver("purchased", ".coinpack1");
  });
  EXPECT_THAT(store->finished, ElementsAre("purchased", "purchased"));
  EXPECT_EQ(coins(), 1000 + 2 * 5000);
}

/// The next start could take what was bought then for an older purchase, and not give it.
TEST_F(FakeStoreTest, NobodyPaysWhileNothingCanBeSaved) {
  store->list({".coinpack1"});
  const std::string obstacle = documents + "/QVGivenPurchasesFile.json-new";
  std::filesystem::create_directory(obstacle);
  buyFromStore(kPack);
  advance(20);
  EXPECT_EQ(openAlert(), QVI18n->t("QVShopTransaction Unavailable Purchase Description"));
  EXPECT_THAT(takeTold(), ElementsAre("WillBuyIAP kProductCoinsPack1", "DidNotBuy -"));
  std::filesystem::remove(obstacle);
  application->suspend();
  application->resume();
  EXPECT_THAT(store->asked, IsEmpty());
  buyFromStore(kPack);
  EXPECT_THAT(store->asked, ElementsAre(".coinpack1"));
}

/// Nothing of that start is stored, neither the coins nor the note that they were given.
TEST_F(FakeStoreTest, WhatIsBoughtWhileTheDocumentsCannotBeReadIsDeliveredAgain) {
  startAgainOnDevice();
  QVCredits->setCredits(kCoins, 54321);
  startAgainOnDevice();
  const Ref<Database> other = holdDocuments();
  EXPECT_EQ(coins(), 1000);
  other->execute("COMMIT");
  for (const int expected : {1000 + 5000, 54321 + 5000}) {
    (void)*QVShop;
    EXPECT_THAT(store->finished, IsEmpty());
    store->deliver("purchased", ".coinpack1");
    EXPECT_EQ(coins(), expected);
    if (expected == 1000 + 5000) startAgainOnDevice();
  }
  EXPECT_THAT(store->finished, ElementsAre("purchased"));
}

TEST_F(FakeStoreTest, AStoreThatNeverConfirmsTheConsumption) {
  store->consume = [] { return true; };
  app().native.setActivityIndicator(true);
  store->deliver("purchased", ".coinpack1");
  advance(89900, 100);
  EXPECT_TRUE(isBlocked());
  advance(200, 100);
  EXPECT_FALSE(isBlocked());
  EXPECT_EQ(coins(), 6000);
  EXPECT_THAT(takeTold(), ElementsAre("DidBuy kProductCoinsPack1"));
}

TEST_F(QVShopTest, ThePricesOfTheStore) {
  const auto pack = QVProducts->getProduct(kPack);
  EXPECT_EQ(QVShop->getLocalizedIAPPrice(*pack), std::nullopt);
  advance(100);
  EXPECT_EQ(QVShop->getLocalizedIAPPrice(*pack), "$0.99");
  EXPECT_EQ(QVShop->getLocalizedIAPPriceValue(*pack), 0.99);
  EXPECT_EQ(QVShop->getLocalizedIAPPrice(*QVProducts->getProduct(kHeart)), std::nullopt);
}

TEST_F(QVShopTest, TheAmazonStore) {
  restart();
  std::optional<Callable> listener;
  std::vector<std::string> bought;
  app().plugIns.add("QVNAmazonIAP", {{"init", [&](Callable given) { listener = given; }},
                                     {"loadItems",
                                      [](Record, Callable answer) {
                                        answer(Record{{"productIdentifier", ".coinpack1"}});
                                      }},
                                     {"purchase", [&](std::string product) { bought.push_back(product); }}});
  startLibrary({.amazon = true});
  for (const char* status : {"SUCCESSFUL", "ALREADY_ENTITLED", "FAILED"}) {
    buyFromStore(kPack);
    (*listener)(Record{{"prodId", ".coinpack1"}, {"status", status}});
    EXPECT_FALSE(isBlocked());  // here nothing has to be used up
  }
  EXPECT_EQ(bought.size(), 3u);
  EXPECT_EQ(coins(), 11000);
}

TEST_F(QVShopTest, TheWindowsPhoneStore) {
  restart();
  std::optional<Callable> listener;
  std::vector<std::string> asked;
  app().plugIns.add("IAPWrapper",
                    {{"canMakePurchases", true},
                     {"init", [&](std::string, Callable given) { listener = given; }},
                     {"loadProducts",
                      [](Record, Callable answer) {
                        answer(Record{{"products", Record::list({Record{{"productIdentifier", ".coinpack1"}}})}});
                      }},
                     {"purchase", [&](Record products) { asked.push_back(products[1].get("")); }},
                     {"consumePurchase", [](std::string) {}}});
  startLibrary({.microsoft = true});
  buyFromStore(kPack);
  EXPECT_THAT(asked, ElementsAre(".coinpack1"));
  (*listener)(Record{{"transaction", Record{{"state", "purchased"}, {"productIdentifier", ".coinpack1"}}}});
  EXPECT_EQ(coins(), 6000);
  EXPECT_FALSE(isBlocked());  // the store never says that something was used up
}

TEST_F(QVShopTest, TheDummyStore) {
  restart();
  addLibraryModules();
  configQV.bind(LibraryConfiguration{.debug = true});
  startLibrary({.google = true, .dummystore = true});
  buyFromStore(kPack);
  advance(2800);
  EXPECT_EQ(openAlert(), "");
  advance(800);
  EXPECT_EQ(openAlert(), "Confirm purchase for '.coinpack1'");
  answer(kFirstButton);
  EXPECT_EQ(coins(), 6000);
}

TEST_F(QVShopTest, ABuildHasOneStore) {
  for (const auto& [flags, message] : {std::pair(StoreFlags{}, "No stores enabled!"),
                                       std::pair(StoreFlags{.apple = true, .google = true}, "Multiple")}) {
    restart();
    startLibrary(flags);
    try {
      (void)*QVShop;
      ADD_FAILURE() << message;
    } catch (const Error& error) {
      EXPECT_THAT(error.what(), HasSubstr(message));
    }
  }
}

TEST_F(FakeStoreTest, APurchaseThatWaitsForTheDiskIsGivenOnceHoweverOftenThePlayerAsks) {
  startAgainOnDevice();
  (void)*QVShop;
  store->list({".coinpack1"});
  buyFromStore(kPack);
  advance(20);
  const Ref<Database> other = holdDocuments();  // or the disk is full
  store->deliver("purchased", ".coinpack1");
  store->owed = ".coinpack1";  // as it isn't finished, the store delivers it whenever it is started
  for (int i = 0; i < 3; ++i) {
    buyFromStore(kPack);
    advance(40);
    app().native.answerAlert(kFirstButton);
  }
  EXPECT_EQ(store->asked.size(), 1u);
  EXPECT_EQ(coins(), 6000);
}

TEST_F(FakeStoreTest, WhatIsNotFinishedMayComeAgainWheneverTheProgramResumesOrThePlayerRestores) {
  startAgainOnDevice();
  (void)*QVShop;
  store->list({".coinpack1"});
  buyFromStore(kPack);
  advance(20);
  const Ref<Database> other = holdDocuments();  // or the disk is full
  store->deliver("purchased", ".coinpack1");
  application->suspend();
  application->resume();
  store->deliver("purchased", ".coinpack1");
  QVShop->restore();
  store->deliver("restored", ".coinpack1");
  EXPECT_EQ(coins(), 6000);
}

TEST_F(FakeStoreTest, TwoPurchasesWithoutATokenMayComeTogetherAgain) {
  startAgainOnDevice();
  (void)*QVShop;
  const std::string disk = documents + "/disk", file = "/tables.db";  // as it is before the store hears anything
  store->consume = [&] {
    if (!std::filesystem::exists(disk)) std::filesystem::copy_file(documents + file, disk);
    return false;
  };
  app().step(16, [this] {
    for (int i = 0; i < 2; ++i) store->deliver("purchased", ".coinpack1");
  });
  store->owed = ".coinpack1";
  store->timesOwed = 2;
  startAgainOnDevice();
  std::filesystem::rename(disk, documents + file);
  (void)*QVShop;
  EXPECT_EQ(coins(), 11000);
}

}  // namespace
