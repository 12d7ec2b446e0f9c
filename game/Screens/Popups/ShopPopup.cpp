#include "ShopPopup.h"

#include "CoinsHolder.h"
#include "PopupReports.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVShop.h"

void ShopPopup::onStart() { listen(kNotificationDidBuy, &ShopPopup::didBuyEventListener); }

void ShopPopup::buy(const Ref<Product>& product) {
  QVAudio->playSound(kSFXButtonBuy);
  QVShop->buy(product, {.isIAP = product->productIsIAP()});
}

void ShopPopup::didBuyEventListener(const Ref<Product>& product) {
  QVNotification->notify(kUpdateCoinsAmount);
  reportAddedCoins(*product);
  onBought(*product);
}
