#include "QVShop.h"

#include "Console.h"
#include "NativeInterface.h"
#include "QVConfiguration.h"
#include "QVI18n.h"
#include "QVNotification.h"
#include "QVServiceHooks.h"
#include "QVShopTransaction.h"

namespace {

constexpr double kLoadOnlineTimeoutTime = 15000;
constexpr double kPurchaseTimeoutTime = 90000;
constexpr double kRestoreTime = 10000;
constexpr char kLoadingProductsTimer[] = "loadingProductsTimer";
constexpr char kPurchaseTransactionTimer[] = "purchaseTransactionTimer";

constexpr int kLaterButton = 1, kConfirmButton = 2;

void showAlert(const char* title, const char* message, NativeInterface::AlertListener listener = {}) {
  app().native.showAlert(QVI18n->t(title), QVI18n->t(message), {QVI18n->t("QVShop Confirm")}, std::move(listener));
}

/// The caller's own words are shown as they are.
std::string wordsOr(const std::string& words, const char* key) { return words.empty() ? QVI18n->t(key) : words; }

void showOffer(const std::string& title, const std::string& message, NativeInterface::AlertListener listener) {
  app().native.showAlert(title, message, {QVI18n->t("QVShop Offer Later"), QVI18n->t("QVShop Offer Confirm")},
                         std::move(listener));
}

void sendEventHit(const char* category, const std::string& action, const std::string& label,
                  std::optional<double> value = {}) {
  QVServiceHooks->sendEventHit({.category = category, .action = action, .label = label, .value = value});
}

void sendPurchaseHit(const Product& product) {
  if (product.disableAnalytics) return;
  const CreditList price = product.chargeCredits.value_or(CreditList());
  const CreditAmount first = price.empty() ? CreditAmount{.name = "Free"} : price.front();
  sendEventHit("QV-Product", first.name, product.name, static_cast<double>(first.quantity.value_or(0)));
}

}  // namespace

Shop::Shop() {
  QVNotification->register_(kNotificationLoadedOnlineProducts, *this, &Shop::productsLoaded);
  QVNotification->register_(kNotificationTransactionComplete, *this, &Shop::transactionComplete);
  QVNotification->register_(kNotificationTransactionCancelled, *this, &Shop::transactionCancelled);
  QVShopTransaction->loadOnlineProducts(QVProducts->getIAPProductsList());
  // The store may owe the player something. Whoever hears of that can use the shop already.
  QVShop.bind(Ref<Shop>(this));
  QVShopTransaction->startDelivering();
}

void Shop::buy(const Ref<Product>& product, const ShopParams& params) {
  if (!product) return notAvailable(product);
  if (!product->consumable && product->alreadyBoughtProduct()) {
    showAlert("QVShop Already Bougth Title", "QVShop Already Bougth Description");
    return didNotBuy(product);
  }
  if (params.isIAP) return buyWithIAP(product, params.isIndicatorHidden);
  buyWithCredits(product, params.offerIAP, params.offerMSG);
}

void Shop::notAvailable(const Ref<Product>& product) {
  app().native.setActivityIndicator(false);
  showAlert("QVShop Error", "QVShop Not Available",
            [product](const AlertEvent&) { QVNotification->notify(kNotificationProductNotAvailable, product); });
}

void Shop::didNotBuy(const Ref<Product>& product) {
  app().native.setActivityIndicator(false);
  QVNotification->notify(kNotificationDidNotBuy, product);
}

// --- with credits --------------------------------------------------------------------------------------------------

void Shop::buyWithCredits(const Ref<Product>& product, const std::string& offerIAP, const std::string& offerMSG) {
  if (product->hasEnoughChargedCredits()) {
    QVProducts->buyProduct(*product);
    sendPurchaseHit(*product);
    QVNotification->notify(kNotificationDidBuy, product);
    return;
  }
  const Ref<Product> offered = offerIAP.empty() ? product : QVProducts->getProduct(offerIAP);
  if (offered && offered->productIsIAP() && QVShopTransaction->isIAPEnabled()) {
    return displayIAPOffer(offered, {.message = offerMSG});
  }
  showAlert("QVShop Alert Title", "QVShop No Credits Description");
  didNotBuy(product);
}

void Shop::displayIAPOffer(const Ref<Product>& product, const ShopOffer& offer) {
  showOffer(wordsOr(offer.title, "QVShop Alert Title"), wordsOr(offer.message, "QVShop Offer iAP Description"),
            [this, product](const AlertEvent& answer) {
              if (answer.index == kLaterButton) {
                sendEventHit("QV-IAP Offer", "Refused", product->name);
                didNotBuy(product);
              } else if (answer.index == kConfirmButton) {
                sendEventHit("QV-IAP Offer", "Accepted", product->name);
                buyWithIAP(product);
              }
            });
}

void Shop::displayCreditsOffer(const Ref<Product>& product, const ShopOffer& offer) {
  showOffer(wordsOr(offer.title, "QVShop Offer Credits Title"),
            wordsOr(offer.message, "QVShop Offer Credits Description"),
            [this, product, offer](const AlertEvent& answer) {
              if (answer.index == kLaterButton) {
                sendEventHit("QV-Credits Offer", "Refuse", product->name);
                didNotBuy(product);
              } else if (answer.index == kConfirmButton) {
                sendEventHit("QV-Credits Offer", "Accept", product->name);
                buyWithCredits(product, offer.offerIAP, offer.offerMSG);
              }
            });
}

void Shop::sellWithCredits(const Ref<Product>& product) {
  if (!product->hasPurchasedCredits()) return;
  QVProducts->sellProduct(*product);
  QVNotification->notify(kNotificationDidSell, product);
}

void Shop::refundWithCredits(const Ref<Product>& product) {
  if (!product->hasPurchasedCredits() || !product->hasExtraCredits()) return;
  QVProducts->refundProduct(*product);
  QVNotification->notify(kNotificationDidRefund, product);
}

// --- through the store ---------------------------------------------------------------------------------------------

/// Whoever hears of the purchase may end the caller's own reference to the product. The timers start before the store
/// is asked: it may answer at once, and the answer stops them.
void Shop::buyWithIAP(Ref<Product> product, bool isIndicatorHidden) {
  if (!product->productIsIAP() || !QVShopTransaction->isIAPEnabled()) return notAvailable(product);
  const std::string productId = *product->productId;
  QVNotification->notify(kNotificationWillBuyIAP, product);
  sendEventHit("QV-In App Purchase", "Request", productId);

  const auto& listed = QVShopTransaction->getOnlineProductsList();
  if (QVStore->bypassOnlineProducts || (listed && listed->contains(productId))) {
    startBlockingTimer(kPurchaseTransactionTimer, kPurchaseTimeoutTime, isIndicatorHidden,
                       [this, product] { didNotBuy(product); });
    QVShopTransaction->purchaseProductById(productId);
  } else if (!listed) {
    pendingProduct = product;
    startBlockingTimer(kLoadingProductsTimer, kLoadOnlineTimeoutTime, isIndicatorHidden, [this, product] {
      pendingProduct = nullptr;
      notAvailable(product);
    });
    QVShopTransaction->loadOnlineProducts(QVProducts->getIAPProductsList());
  } else {
    notAvailable(product);
  }
}

void Shop::startBlockingTimer(const char* name, double delay, bool isIndicatorHidden, TimerCallback callback) {
  if (!isIndicatorHidden) app().native.setActivityIndicator(true);
  startTimer(name, delay, std::move(callback), false);
}

void Shop::productsLoaded() {
  stopTimer(kLoadingProductsTimer);
  if (const Ref<Product> waiting = std::exchange(pendingProduct, nullptr)) buyWithIAP(waiting);
}

/// Also when the player was told long ago that nothing was bought: the store has taken the money.
void Shop::transactionComplete(const std::string& productId) {
  stopTimer(kPurchaseTransactionTimer);
  const Ref<Product> product = QVProducts->getProductForId(productId);
  if (!product) {
    app().console.print("ERROR : QVShop : transactionComplete - product for id " + productId + " not found!");
    return app().native.setActivityIndicator(false);
  }

  const bool canBeGivenAgain =
      !product->limitRestore && QVConfigSelectorByStore->getCurrentStore() != Store::kMicrosoft;
  if (product->consumable || product->getPurchaseCount() == 0 || canBeGivenAgain) {
    QVProducts->buyProduct(*product, true);
    QVShopTransaction->setGiven(product->consumable);
    app().guard([&] { QVNotification->notify(kNotificationDidBuy, product); });
  } else {
    app().console.print("QVShop :: WARNING :: Purchasing non consumable item more than once");
  }

  if (product->consumable) {
    QVShopTransaction->consumePurchase(productId);
  } else {
    app().native.setActivityIndicator(false);
  }
}

void Shop::transactionCancelled(const std::optional<std::string>& productId) {
  stopTimer(kPurchaseTransactionTimer);
  didNotBuy(productId ? QVProducts->getProductForId(*productId) : nullptr);
}

void Shop::restore() {
  if (isRestoring) return;
  setRestoreMode(true);
  startTimer(
      kRestoreTime, [this] { setRestoreMode(false); }, false);
  QVShopTransaction->restorePurchases();
}

void Shop::setRestoreMode(bool isOn) {
  isRestoring = isOn;
  app().native.setActivityIndicator(isOn);
  QVShopTransaction->setLogAsRestore(isOn);
}

// --- prices --------------------------------------------------------------------------------------------------------

std::optional<std::string> Shop::getLocalizedIAPPrice(const std::string& productId) {
  const auto& listed = QVShopTransaction->getOnlineProductsList();
  if (!listed) {
    QVShopTransaction->loadOnlineProducts(QVProducts->getIAPProductsList());
    return std::nullopt;
  }
  const auto found = listed->find(productId);
  return found == listed->end() ? std::nullopt : found->second.localizedPrice;
}

std::optional<std::string> Shop::getLocalizedIAPPrice(const Product& product) {
  return product.productId ? getLocalizedIAPPrice(*product.productId) : std::nullopt;
}

std::optional<double> Shop::getLocalizedIAPPriceValue(const Product& product) const {
  const auto& listed = QVShopTransaction->getOnlineProductsList();
  if (!listed || !product.productId) return std::nullopt;
  const auto found = listed->find(*product.productId);
  if (found == listed->end()) return std::nullopt;
  const std::optional<Store> store = QVConfigSelectorByStore->getCurrentStore();
  if (store == Store::kApple) return found->second.price;
  return store == Store::kGoogle ? found->second.amount() : std::nullopt;
}
