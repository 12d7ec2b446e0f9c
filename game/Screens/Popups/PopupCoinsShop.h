#pragma once

#include "ShopPopup.h"

struct PopupCoinsShopParams {
  bool offersShare = false;  ///< also a few coins, once, for telling others of the game
};

/// Sells packs of coins.
class PopupCoinsShop : public ShopPopup {
 public:
  using Params = PopupCoinsShopParams;
  explicit PopupCoinsShop(ContentStack& host, const Params& params = {});

 private:
  void insertShareRow(double rowY);
  void share();
  void showShared();

  Ref<DisplayObject> shareRow, shareButton;     ///< before the share
  Ref<DisplayObject> sharedRow, sharedPicture;  ///< and after it
  bool facebookShareLocked = false;             ///< one is under way
};
