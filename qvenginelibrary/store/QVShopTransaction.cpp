#include "QVShopTransaction.h"

#include "Console.h"
#include "NativeInterface.h"
#include "QVConfiguration.h"
#include "QVCredits.h"
#include "QVDevices.h"
#include "QVDummyStore.h"
#include "QVI18n.h"
#include "QVNotification.h"
#include "QVProducts.h"
#include "QVServiceHooks.h"
#include "QVUtil.h"

namespace {

// In the order of the stores.
constexpr const char* kStoreModules[] = {"QVNatives.QVAppleIAP", "QVPluginWrappers.QVGoogleIAPv3",
                                         "QVNatives.QVAmazonIAP", "QVNatives.QVWindowsPhoneIAP"};
constexpr char kDummyStoreModule[] = "QVPluginWrappers.QVDummyStore";

// Google's codes for a failure.
constexpr int kAlreadyOwned = 7;
constexpr int kUserCancelled = -1005;

constexpr double kCancellationDelay = 100;

/// How long the player waits for the store to use up what was bought.
constexpr double kConsumptionTime = 90000;
constexpr char kConsumptionTimer[] = "consumptionTimer";

void showAlert(const std::string& title, const std::string& message) {
  app().native.showAlert(title, message, {QVI18n->t("QVShopTransaction Confirm")});
}

/// The note is a credit of 1. It turns to -1 when the player wants to buy the product again: the store sells it only
/// when the one before is used up, so that what comes next was paid for anew.
std::string noteOf(const std::string& productId) { return "given " + productId; }
void forgetGiven(const std::string& productId) {
  if (QVCredits->getCredits(noteOf(productId)) != 0) QVCredits->setCredits(noteOf(productId), 0);
}
void setAskedAgain(const std::string& productId, bool isAsked) {
  const std::int64_t note = QVCredits->getCredits(noteOf(productId));
  if (isAsked ? note > 0 : note < 0) QVCredits->setCredits(noteOf(productId), -note);
}

bool servesGoogle() { return QVConfigSelectorByStore->getCurrentStore() == Store::kGoogle; }

}  // namespace

StoreTransactions::StoreTransactions() { init(); }

void StoreTransactions::init() {
  check(!QVConfigSelectorByStore->getMultipleStoresDetected(), "ERROR : QVShopTransaction - Multiple stores enabled!");
  const std::optional<Store> current = QVConfigSelectorByStore->getCurrentStore();
  check(current.has_value(), "ERROR : QVShopTransaction - No stores enabled!");

  const char* const module =
      DummyStore::isMeantToBeUsed() ? kDummyStoreModule : kStoreModules[static_cast<std::size_t>(*current)];
  storeModule = Ref<StoreModule>(app().modules.require(configQV->libPath + module).peek<StoreModule>());
  check(storeModule != nullptr, "ERROR : QVShopTransaction - Failed to load store module!");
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

void StoreTransactions::purchaseProductById(const std::string& productId) {
  if (!storeModule->canMakePurchases()) return refuse("QVShopTransaction Unavailable Purchase Description");
  setAskedAgain(productId, true);
  storeModule->purchase(productId);
}

void StoreTransactions::restorePurchases() {
  if (!storeModule->canMakePurchases()) return refuse("QVShopTransaction Unavailable Restore Description");
  storeModule->restore();
}

/// The next request may find the store ready.
void StoreTransactions::refuse(const char* message) {
  showAlert(QVI18n->t("QVShopTransaction Alert Title"), QVI18n->t(message));
  QVNotification->notify(kNotificationTransactionCancelled);
  init();
}

/// What was used up is never delivered again, so this waits as a finished purchase does. The player doesn't.
void StoreTransactions::consumePurchase(const std::string& productId) {
  const bool isAsked = whenSaved([productId](StoreTransactions& self) { self.askToConsume(productId); });
  if (!isAsked) hideIndicator();
}

void StoreTransactions::askToConsume(const std::string& productId) {
  startTimer(kConsumptionTimer, kConsumptionTime, [this] { hideIndicator(); });
  bool isUnderWay = false;
  app().guard([&] {
    isUnderWay = storeModule->consumePurchase(productId);
    if (!isUnderWay) forgetGiven(productId);  // in this store, a finished purchase is never delivered again
  });
  if (!isUnderWay) hideIndicator();
}

void StoreTransactions::hideIndicator() {
  stopTimer(kConsumptionTimer);
  app().native.setActivityIndicator(false);
}

void StoreTransactions::noteGiven(const std::string& productId) { QVCredits->setCredits(noteOf(productId), 1, true); }
bool StoreTransactions::isNotedAsGiven(const std::string& productId) const {
  return QVCredits->getCredits(noteOf(productId)) > 0;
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
  const std::string productId = transaction["productIdentifier"].get("");
  const bool isOver = complete(productId, state == "restored" || logAsRestore || isNotedAsGiven(productId));
  if (isOver) whenSaved([transaction](StoreTransactions& self) { self.storeModule->finishTransaction(transaction); });
}

bool StoreTransactions::complete(const std::string& productId, bool isRestored) {
  const int givenBefore = givenPurchases;
  bool isHeard = false;
  app().guard([&] {
    QVNotification->notify(kNotificationTransactionComplete, productId);
    isHeard = true;
  });
  if (!isHeard && givenPurchases == givenBefore) {
    hideIndicator();
    return false;
  }
  app().guard([&] { logPurchase(productId, isRestored); });
  return true;
}

bool StoreTransactions::whenSaved(std::function<void(StoreTransactions&)> function) {
  return QVProducts->whenSaved([self = Weak<StoreTransactions>(this), function = std::move(function)] {
    if (const Ref<StoreTransactions> alive = self.lock()) function(*alive);
  });
}

void StoreTransactions::close(const Record& transaction, const std::string& state) {
  const std::string productId = transaction["productIdentifier"].get("");
  if (state == "consumed") {
    forgetGiven(productId);
  } else {
    setAskedAgain(productId, false);
  }
  if (state == "failed" && (platform->ios || servesGoogle())) {
    fail(transaction);
  } else if (state == "cancelled" || transaction["isError"].holds()) {
    QVNotification->notify(kNotificationTransactionCancelled, transaction["productIdentifier"].as<std::string>());
  } else if (state == "consumed") {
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
