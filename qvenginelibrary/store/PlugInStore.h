#pragma once

#include "NativeBridge.h"
#include "StoreModule.h"

/// A store that comes with the system, as a plug-in with the operations of a store module. Those that it lacks do
/// nothing.
class PlugInStore : public StoreModule {
 public:
  explicit PlugInStore(const char* plugInName, const char* windowsPhoneModule = "")
      : plugIn(plugInName, windowsPhoneModule) {}

  bool canMakePurchases() const override { return plugIn["canMakePurchases"].holds(); }
  void init(Store currentStore, TransactionListener listener) override;
  void loadProducts(const std::vector<std::string>& productList, ProductsListener listener) override;
  void purchase(const std::string& productId) override { plugIn.call("purchase", listOf({productId})); }
  void restore() override { plugIn.call("restore"); }
  void finishTransaction(const Record& transaction) override { plugIn.call("finishTransaction", transaction); }
  bool consumePurchase(const std::string& productId) override;

 protected:
  /// Hands the transaction of every event that the plug-in sends to the listener, as long as this store is there.
  Callable transactionsFor(TransactionListener listener);
  static Record listOf(const std::vector<std::string>& texts);

  const NativeBridge plugIn;
};

/// The store of Apple's systems.
class AppleStore final : public PlugInStore {
 public:
  AppleStore() : PlugInStore("store") {}
};
