#pragma once

#include "ShopPopup.h"

/// Sells lives for coins, one after another.
class PopupHeartsShop : public ShopPopup {
 public:
  struct Params {};
  explicit PopupHeartsShop(ContentStack& host, Params = {});

 private:
  void insertLife(double rowY);
  void buyLife();

  const Ref<Product> life;
};
