#pragma once

#include <optional>
#include <string>

#include "QVNotification.h"
#include "QVProducts.h"
#include "QVTimer.h"

// What came of a purchase. Nobody may know which product is not to be had.
inline constexpr Notification<Ref<Product>> kNotificationDidBuy{"ShopNotificationDidBuy"};
inline constexpr Notification<std::optional<Ref<Product>>> kNotificationDidNotBuy{"ShopNotificationDidNotBuy"};
inline constexpr Notification<std::optional<Ref<Product>>> kNotificationProductNotAvailable{
    "ShopNotificationProductNotAvailable"};
inline constexpr Notification<Ref<Product>> kNotificationWillBuyIAP{"ShopNotificationWillBuyIAP"};
inline constexpr Notification<Ref<Product>> kNotificationDidSell{"ShopNotificationDidSell"};
inline constexpr Notification<Ref<Product>> kNotificationDidRefund{"ShopNotificationDidRefund"};

struct ShopParams {
  bool isIAP = false;      ///< pays the store instead of taking credits
  std::string offerIAP{};  ///< what the store offers to a player without enough credits; empty is the product itself
  std::string offerMSG{};  ///< and the words for it; empty are the usual ones
  bool isIndicatorHidden = false;  ///< leaves the screen free while the store is busy
};

struct ShopOffer {
  std::string message{}, title{};      ///< empty are the usual ones
  std::string offerIAP{}, offerMSG{};  ///< as above, of an offer for credits
};

/// Where everything is bought, with credits or through the store. The outcome comes as a notification, with credits
/// inside the call.
///
///     QVNotification->register_(kNotificationDidBuy, *this, &PopupCoins::showCoins);
///     QVShop->buy(pack, {.isIAP = pack->productIsIAP()});
class Shop : public Counted, public TimerControls {
 public:
  Shop();

  void buy(const Ref<Product>& product, const ShopParams& params = {});
  void buyWithCredits(const Ref<Product>& product, const std::string& offerIAP = {}, const std::string& offerMSG = {});
  /// Asks whether to buy the product in the store.
  void displayIAPOffer(const Ref<Product>& product, const ShopOffer& offer = {});
  /// Asks whether to buy it with credits.
  void displayCreditsOffer(const Ref<Product>& product, const ShopOffer& offer = {});
  // Both do nothing when the player has spent what the product gave.
  void sellWithCredits(const Ref<Product>& product);
  void refundWithCredits(const Ref<Product>& product);
  /// Gives what the product gives, for nothing.
  void unlockProduct(const Product& product) { QVProducts->purchaseCreditsForProduct(product); }
  /// Has the store deliver what the player owns once more.
  void restore();

  // Nothing until the store has listed its products; asking for the price makes it do so.
  std::optional<std::string> getLocalizedIAPPrice(const std::string& productId);
  std::optional<std::string> getLocalizedIAPPrice(const Product& product);
  std::optional<double> getLocalizedIAPPriceValue(const Product& product) const;

 private:
  void buyWithIAP(Ref<Product> product, bool isIndicatorHidden = false);
  void startBlockingTimer(const char* name, double delay, bool isIndicatorHidden, TimerCallback callback);
  void notAvailable(const Ref<Product>& product);
  void didNotBuy(const Ref<Product>& product);
  void productsLoaded();
  void transactionComplete(const std::string& productId);
  void transactionCancelled(const std::optional<std::string>& productId);
  void setRestoreMode(bool isOn);

  Ref<Product> pendingProduct;  // waits for the store's list
  bool isRestoring = false;
};

inline constexpr Handle<Shop> QVShop{"qvenginelibrary.QVShop"};
