#pragma once

#include <map>

#include "QVTimer.h"
#include "StoreModule.h"

/// Pretends to sell, in debug builds that ask for it.
class DummyStore final : public StoreModule, public TimerControls {
 public:
  bool canMakePurchases() const override { return isMeant; }
  void init(Store currentStore, TransactionListener listener) override;
  void loadProducts(const std::vector<std::string>& productList, ProductsListener listener) override;
  void purchase(const std::string& productId) override;
  void restore() override;
  void finishTransaction(const Record&) override {}

  /// Whether this build is one of them.
  static bool isMeantToBeUsed();

 private:
  void confirm(const std::string& productId);
  void deliver(const char* state, const std::string& productId) const;

  const bool isMeant = isMeantToBeUsed();
  TransactionListener transactionListener;
  std::map<std::string, bool> isConsumable;  // of every product that was asked for
};
