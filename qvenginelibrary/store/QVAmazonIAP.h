#pragma once

#include "PlugInStore.h"

/// The Amazon store. Without its plug-in every operation does nothing.
class AmazonStore final : public PlugInStore {
 public:
  AmazonStore() : PlugInStore("QVNAmazonIAP") {}

  bool canMakePurchases() const override { return static_cast<bool>(plugIn); }
  void init(Store currentStore, TransactionListener listener) override;
  void loadProducts(const std::vector<std::string>& productList, ProductsListener listener) override;
  void purchase(const std::string& productId) override { plugIn.call("purchase", productId); }
  void finishTransaction(const Record&) override {}
  bool consumePurchase(const std::string&) override { return false; }
};
