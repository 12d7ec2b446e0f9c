#pragma once

#include "ContentStack.h"
#include "QVProducts.h"

/// What stands over the map: the coins, the lives, and the ways home and to a game without adverts.
class MapHud : public LivingGroup {
 public:
  explicit MapHud(Ref<ContentStack> stack);

 protected:
  void onStart() override;

 private:
  void insertRemoveAdsButton();
  void didBuyCallBack(const Ref<Product>& product);

  Ref<DisplayObject> removeAdsButton;
};
