#include "QVShopTransaction.h"

#include "Console.h"
#include "EnumNames.h"
#include "NativeInterface.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVDummyStore.h"
#include "QVI18n.h"
#include "QVNotification.h"
#include "QVProducts.h"
#include "QVServiceHooks.h"
#include "QVUtil.h"

namespace {

constexpr const char* kStoreModules[] = {"QVNatives.QVAppleIAP", "QVPluginWrappers.QVGoogleIAPv3",
                                         "QVNatives.QVAmazonIAP", "QVNatives.QVWindowsPhoneIAP"};
constexpr char kDummyStoreModule[] = "QVPluginWrappers.QVDummyStore";

// Google's codes for a failure.
constexpr int kAlreadyOwned = 7;
constexpr int kUserCancelled = -1005;

constexpr double kCancellationDelay = 100;

constexpr char kNoPurchase[] = "QVShopTransaction Unavailable Purchase Description";

/// How long the player waits for the store to use up what was bought.
constexpr double kConsumptionTime = 90000;
constexpr char kConsumptionTimer[] = "consumptionTimer";

void showAlert(const std::string& title, const std::string& message) {
  app().native.showAlert(title, message, {QVI18n->t("QVShopTransaction Confirm")});
}

bool servesGoogle() { return QVConfigSelectorByStore->getCurrentStore() == Store::kGoogle; }

}  // namespace

StoreTransactions::StoreTransactions() {
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "resume") given.mayComeAgain();
  });
  init();
}

void StoreTransactions::init() {
  check(!QVConfigSelectorByStore->getMultipleStoresDetected(), "ERROR : QVShopTransaction - Multiple stores enabled!");
  const std::optional<Store> current = QVConfigSelectorByStore->getCurrentStore();
  check(current.has_value(), "ERROR : QVShopTransaction - No stores enabled!");

  const char* const module = DummyStore::isMeantToBeUsed() ? kDummyStoreModule : entryFor(*current, kStoreModules);
  storeModule = Ref<StoreModule>(app().modules.require(configQV->libPath + module).peek<StoreModule>());
  check(storeModule != nullptr, "ERROR : QVShopTransaction - Failed to load store module!");
  given.mayComeAgain();
  safeCall([&] {
    storeModule->init(*current, [self = Weak<StoreTransactions>(this)](const Record& transaction) {
      if (const Ref<StoreTransactions> alive = self.lock()) alive->onTransaction(transaction);
    });
  });
}

bool StoreTransactions::isIAPEnabled() const { return QVConfigSelectorByStore->getCurrentStore().has_value(); }

// --- products ------------------------------------------------------------------------------------------------------

void StoreTransactions::loadOnlineProducts(const std::vector<std::string>& iAPProductsList) {
  if (isLoadingProducts) return;
  if (iAPProductsList.empty()) {
    return app().console.print("Warning :: QVProducts :: Trying to load online IAP with empty list");
  }
  isLoadingProducts = true;
  storeModule->loadProducts(iAPProductsList, [self = Weak<StoreTransactions>(this)](const Record& products) {
    const Ref<StoreTransactions> alive = self.lock();
    if (!alive) return;
    alive->isLoadingProducts = false;
    OnlineProducts listed;
    for (const Value& product : products.items()) {
      const auto identifier = product["productIdentifier"].as<std::string>();
      if (!identifier) continue;
      listed[*identifier] = {.title = product["title"].as<std::string>(),
                             .description = product["description"].as<std::string>(),
                             .price = numberOf(product["price"]),
                             .localizedPrice = product["localizedPrice"].as<std::string>(),
                             .priceAmountMicros = numberOf(product["priceAmountMicros"]),
                             .priceCurrencyCode = product["priceCurrencyCode"].as<std::string>()};
    }
    if (listed.empty()) return;
    alive->onlineProductList = std::move(listed);
    QVNotification->notify(kNotificationLoadedOnlineProducts);
  });
}

// --- requests ------------------------------------------------------------------------------------------------------

/// The note of an older purchase has to be gone before the player pays: the next start may be the one that hears of it.
/// While nothing can be saved, nothing is sold; nobody is asked to pay when the disk works again some time later.
void StoreTransactions::purchaseProductById(const std::string& productId) {
  if (!storeModule->canMakePurchases()) return refuse(kNoPurchase);
  const std::size_t older = given.expectNew(productId);
  const auto isWaiting = std::make_shared<bool>(true);
  whenSaved([productId, isWaiting](StoreTransactions& self) {
    if (std::exchange(*isWaiting, false)) self.storeModule->purchase(productId);
  });
  const auto giveUp = [this, productId, older, isWaiting] {
    if (!std::exchange(*isWaiting, false)) return;
    for (std::size_t i = 0; i < older; ++i) given.add({{"productIdentifier", productId}});  // they may come again
    refuse(kNoPurchase);
  };
  startTimer(0, giveUp, false);
}

void StoreTransactions::restorePurchases() {
  if (!storeModule->canMakePurchases()) return refuse("QVShopTransaction Unavailable Restore Description");
  given.mayComeAgain();
  storeModule->restore();
}

/// The next request may find the store ready.
void StoreTransactions::refuse(const char* message) {
  showAlert(QVI18n->t("QVShopTransaction Alert Title"), QVI18n->t(message));
  QVNotification->notify(kNotificationTransactionCancelled);
  init();
}

/// What was used up is never delivered again, so this waits as a finished purchase does. The player waits for the
/// store, but not for a disk that fails.
void StoreTransactions::consumePurchase(const std::string& productId) {
  startTimer(kConsumptionTimer, 0, [this] { hideIndicator(); });
  whenSaved([productId](StoreTransactions& self) { self.askToConsume(productId); });
}

void StoreTransactions::askToConsume(const std::string& productId) {
  startTimer(kConsumptionTimer, kConsumptionTime, [this] { hideIndicator(); });
  bool isUnderWay = false;
  app().guard([&] {
    isUnderWay = storeModule->consumePurchase(productId);
    if (!isUnderWay) given.forget(productId);  // in this store, a finished purchase never comes again
  });
  if (!isUnderWay) hideIndicator();
}

void StoreTransactions::hideIndicator() {
  stopTimer(kConsumptionTimer);
  app().native.setActivityIndicator(false);
}

// --- answers -------------------------------------------------------------------------------------------------------

/// Some stores deliver what they owe while they are started, and that is before the shop is there.
void StoreTransactions::startDelivering() {
  isDelivering = true;
  const std::vector<Record> owed = std::exchange(undelivered, {});
  for (const Record& transaction : owed) app().guard([&] { onTransaction(transaction); });
}

void StoreTransactions::onTransaction(const Record& transaction) {
  if (!isDelivering) return undelivered.push_back(transaction);
  const std::string state = transaction["state"].get("");
  if (state != "purchased" && state != "restored") {
    app().guard([&] { close(transaction, state); });
    return storeModule->finishTransaction(transaction);
  }
  if (given.comesAgain(transaction)) {
    endAgain(transaction["productIdentifier"].get(""));
  } else if (!complete(transaction, state == "restored" || logAsRestore)) {
    return;
  }
  whenSaved([transaction](StoreTransactions& self) { self.storeModule->finishTransaction(transaction); });
}

/// The store has not heard yet that this one is used up. Whoever waits for a new one hears that there is none.
void StoreTransactions::endAgain(const std::string& productId) {
  app().guard([&] { QVNotification->notify(kNotificationTransactionCancelled, productId); });
  consumePurchase(productId);
}

bool StoreTransactions::complete(const Record& transaction, bool isRestored) {
  const std::string productId = transaction["productIdentifier"].get("");
  const std::optional<Record> outer = std::exchange(notYetGiven, transaction);
  bool isHeard = false;
  app().guard([&] {
    QVNotification->notify(kNotificationTransactionComplete, productId);
    isHeard = true;
  });
  const bool isGiven = !std::exchange(notYetGiven, outer);
  if (!isHeard && !isGiven) {
    hideIndicator();
    return false;
  }
  app().guard([&] { logPurchase(productId, isRestored); });
  return true;
}

void StoreTransactions::setGiven(bool isOnce) {
  const std::optional<Record> purchase = std::exchange(notYetGiven, {});
  if (purchase && isOnce) given.add(*purchase);
}

void StoreTransactions::whenSaved(std::function<void(StoreTransactions&)> function) {
  const auto call = [self = Weak<StoreTransactions>(this), function = std::move(function)] {
    if (const Ref<StoreTransactions> alive = self.lock()) function(*alive);
  };
  given.whenSaved([call] { QVProducts->whenSaved(call); });
}

void StoreTransactions::close(const Record& transaction, const std::string& state) {
  if (state == "failed" && (platform->ios || servesGoogle())) {
    fail(transaction);
  } else if (state == "cancelled" || transaction["isError"].holds()) {
    QVNotification->notify(kNotificationTransactionCancelled, transaction["productIdentifier"].as<std::string>());
  } else if (state == "consumed") {
    given.forget(transaction["productIdentifier"].get(""));
    hideIndicator();
  }
}

void StoreTransactions::fail(const Record& transaction) {
  startTimer(kCancellationDelay, [productId = transaction["productIdentifier"].as<std::string>()] {
    QVNotification->notify(kNotificationTransactionCancelled, productId);
  });
  showFailure(transaction);
}

void StoreTransactions::showFailure(const Record& transaction) const {
  const int type = servesGoogle() ? transaction["errorType"].get(0) : 0;
  if (type == kUserCancelled) return;
  if (type == kAlreadyOwned) {
    return showAlert(QVI18n->t("QVShopTransaction AlreadyOwned Title"),
                     QVI18n->t("QVShopTransaction AlreadyOwned Description"));
  }
  showAlert(QVI18n->t("QVShopTransaction Failed"), transaction["errorString"].get(""));
}

void StoreTransactions::logPurchase(const std::string& productId, bool isRestored) const {
  QVServiceHooks->sendEventHit(
      {.category = "QV-In App Purchase", .action = isRestored ? "Restore" : "Purchase", .label = productId});
  QVServiceHooks->sendEventHit({.category = "QV-Product", .action = "IAP", .label = productId});
  if (isRestored || !onlineProductList) return;
  const auto listed = onlineProductList->find(productId);
  if (listed == onlineProductList->end()) return;

  PurchaseHit hit{.productId = productId, .price = 0, .currencyCode = "USD"};
  if (servesGoogle()) {
    hit.price = listed->second.amount().value_or(0);
    hit.currencyCode = listed->second.priceCurrencyCode.value_or("");
  } else if (QVConfigSelectorByStore->getCurrentStore() != Store::kApple) {
    return;
  }
  attempt([&] { QVServiceHooks->logPurchase(hit); }, "Could't log purchase on AppsFlyer: %s");
  attempt([&] { QVServiceHooks->sendPurchaseHit(hit); }, "Could't log purchase on GA: %s");
}
