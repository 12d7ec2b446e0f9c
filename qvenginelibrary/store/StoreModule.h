#pragma once

#include <functional>
#include <string>
#include <vector>

#include "QVConfigSelectorByStore.h"

/// A store that the program sells through. Its answers come later, or inside the call.
class StoreModule : public Counted {
 public:
  /// Hears of every transaction, as the store describes it: `state` ("purchased", "restored", "failed", "cancelled" or
  /// "consumed"), `productIdentifier`, `isError`, `errorType`, `errorString`, and what else the store adds. A
  /// `purchaseToken` is the same whenever one purchase is delivered, and that of no other: with it, none is ever given
  /// twice.
  using TransactionListener = std::function<void(const Record& transaction)>;
  /// Hears the list of products, each with `productIdentifier`, `title`, `description`, `price`, `localizedPrice` and,
  /// from some stores, `priceAmountMicros` and `priceCurrencyCode`.
  using ProductsListener = std::function<void(const Record& products)>;

  virtual bool canMakePurchases() const = 0;
  virtual void init(Store currentStore, TransactionListener listener) = 0;
  virtual void loadProducts(const std::vector<std::string>& productList, ProductsListener listener) = 0;
  virtual void purchase(const std::string& productId) = 0;
  /// Delivers what the player owns once more, as transactions.
  virtual void restore() = 0;
  /// Tells the store that a transaction has been dealt with.
  virtual void finishTransaction(const Record& transaction) = 0;
  /// Uses up what was bought, so that it can be bought again. The store then delivers a transaction in state
  /// "consumed". False when this store knows no such step.
  virtual bool consumePurchase(const std::string& productId) {
    (void)productId;
    return false;
  }
};
