#pragma once

#include "ShopPopup.h"

/// Offers a pack of coins to a player who has too few. The popup that asked for them waits beneath.
class PopupCoinsOffer : public ShopPopup {
 public:
  struct Params {};
  explicit PopupCoinsOffer(ContentStack& host, Params = {});

 protected:
  void onStart() override;
  void onBought(const Product&) override { finish(); }
};
