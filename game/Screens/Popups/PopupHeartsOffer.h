#pragma once

#include "ShopPopup.h"

/// Offers a life for coins to a player who has none left.
class PopupHeartsOffer : public ShopPopup {
 public:
  struct Params {};
  explicit PopupHeartsOffer(ContentStack& host, Params = {});

 protected:
  void onBought(const Product& product) override;

 private:
  void buyLife();

  const Ref<Product> life;
};
