#pragma once

#include "Popup.h"
#include "QVProducts.h"

/// The base of those in which something is bought. Whatever was bought while it is open shows in the counters.
class ShopPopup : public Popup {
 protected:
  using Popup::Popup;
  void onStart() override;
  /// With the sound of it. What the store answers comes later, perhaps when the popup has gone.
  static void buy(const Ref<Product>& product);
  /// Also what was bought elsewhere: the store answers when it likes.
  virtual void onBought(const Product& product) { (void)product; }

 private:
  void didBuyEventListener(const Ref<Product>& product);
};
