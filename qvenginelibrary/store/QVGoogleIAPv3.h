#pragma once

#include "PlugInStore.h"

/// Google Play. It sells one thing at a time: a purchase is ignored while another waits for its answer.
class GoogleStore final : public PlugInStore {
 public:
  GoogleStore();

  bool canMakePurchases() const override { return true; }
  void init(Store currentStore, TransactionListener listener) override;
  void purchase(const std::string& productId) override;
  bool consumePurchase(const std::string& productId) override;

 private:
  bool isBusy = false;
};
