#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "QVTimer.h"
#include "StoreModule.h"

// Both carry the store's name of the product, if the store told it.
inline constexpr char kNotificationTransactionComplete[] = "NotificationTransactionComplete";
inline constexpr char kNotificationTransactionCancelled[] = "NotificationTransactionCancelled";
inline constexpr char kNotificationLoadedOnlineProducts[] = "NotificationLoadedOnlineProducts";

/// A product as the store lists it. Not every store says everything.
struct ListedProduct {
  std::optional<std::string> title{}, description{};
  std::optional<double> price{};
  std::optional<std::string> localizedPrice{};  ///< with its currency, as the store writes it
  std::optional<double> priceAmountMicros{};    ///< in millionths
  std::optional<std::string> priceCurrencyCode{};

  /// The same in whole coins.
  std::optional<double> amount() const {
    return priceAmountMicros ? std::optional(*priceAmountMicros / 1e6) : std::nullopt;
  }
};

/// Stands between the shop and the store of this build: asks for products, purchases and restores, and tells by
/// notifications what came of them.
class StoreTransactions : public Counted, public TimerControls {
 public:
  StoreTransactions();

  /// Chooses the store and starts it.
  void init();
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
  void complete(const Value& productId, bool isRestored);
  /// What ends a purchase otherwise.
  void close(const Record& transaction, const std::string& state);
  void fail(const Record& transaction);
  void showFailure(const Record& transaction) const;
  void refuse(const char* message);
  void logPurchase(const std::string& productId, bool isRestored) const;

  Ref<StoreModule> storeModule;
  std::optional<OnlineProducts> onlineProductList;
  bool isLoadingProducts = false;
  bool logAsRestore = false;
};

inline constexpr Handle<StoreTransactions> QVShopTransaction{"qvenginelibrary.QVShopTransaction"};
