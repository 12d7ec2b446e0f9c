#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "GivenPurchases.h"
#include "QVNotification.h"
#include "QVTimer.h"
#include "StoreModule.h"

// The first two carry the store's name of the product; a store that refuses need not tell it.
inline constexpr Notification<std::string> kNotificationTransactionComplete{"NotificationTransactionComplete"};
inline constexpr Notification<std::optional<std::string>> kNotificationTransactionCancelled{
    "NotificationTransactionCancelled"};
inline constexpr Notification<> kNotificationLoadedOnlineProducts{"NotificationLoadedOnlineProducts"};

/// A product as the store lists it. Not every store says everything.
struct ListedProduct {
  std::optional<std::string> title{}, description{};
  std::optional<double> price{};
  std::optional<std::string> localizedPrice{};  ///< with its currency, as the store writes it
  std::optional<double> priceAmountMicros{};    ///< in millionths
  std::optional<std::string> priceCurrencyCode{};

  /// The price in whole coins.
  std::optional<double> amount() const {
    return priceAmountMicros ? std::optional(*priceAmountMicros / 1e6) : std::nullopt;
  }
};

/// Stands between the shop and the store of this build: asks for products, purchases and restores, and tells by
/// notifications what came of them. The store delivers a purchase again, at the next start at the latest, until it is
/// told that it is finished. It is told once the player has got what was paid for, safe on the disk.
class StoreTransactions : public Counted, public TimerControls {
 public:
  StoreTransactions();

  /// Chooses the store and starts it.
  void init();
  /// Until the shop is ready to give what was bought, nobody hears of purchases.
  void startDelivering();
  /// Says, inside the notification of a purchase, that the player has got it. An error after that cannot undo it. With
  /// `isOnce`, nobody hears of this purchase again, however often the store delivers it.
  void setGiven(bool isOnce);

  /// Asks the store for its data on products, by the names that it knows them by.
  void loadOnlineProducts(const std::vector<std::string>& iAPProductsList);
  using OnlineProducts = std::map<std::string, ListedProduct>;
  /// Nothing until the store has listed something.
  const std::optional<OnlineProducts>& getOnlineProductsList() const { return onlineProductList; }

  void purchaseProductById(const std::string& productId);
  void restorePurchases();
  /// Uses up what was bought, so that it can be bought again.
  void consumePurchase(const std::string& productId);
  bool isIAPEnabled() const;
  /// Whether purchases that come in now are counted as restored ones.
  void setLogAsRestore(bool isRestore) { logAsRestore = isRestore; }

 private:
  void onTransaction(const Record& transaction);
  /// Answers whether the purchase is over.
  bool complete(const Record& transaction, bool isRestored);
  /// What was given before.
  void endAgain(const std::string& productId);
  /// What ends a purchase otherwise.
  void close(const Record& transaction, const std::string& state);
  void fail(const Record& transaction);
  void showFailure(const Record& transaction) const;
  /// Calls the function when what the player has got lies on the disk, with the notes of it.
  void whenSaved(std::function<void(StoreTransactions&)> function);
  void askToConsume(const std::string& productId);
  void hideIndicator();
  void refuse(const char* message);
  void logPurchase(const std::string& productId, bool isRestored) const;

  Ref<StoreModule> storeModule;
  std::optional<OnlineProducts> onlineProductList;
  bool isDelivering = false;
  std::vector<Record> undelivered;    // until then
  std::optional<Record> notYetGiven;  // the purchase that is being told of
  GivenPurchases given;
  bool isLoadingProducts = false;
  bool logAsRestore = false;
};

inline constexpr Handle<StoreTransactions> QVShopTransaction{"qvenginelibrary.QVShopTransaction"};
