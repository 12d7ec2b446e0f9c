#include "ShopPopup.h"

#include "CoinsHolder.h"
#include "PopupReports.h"
#include "QVShop.h"

void ShopPopup::onStart() { QVNotification->register_(kNotificationDidBuy, *this, &ShopPopup::didBuyEventListener); }
void ShopPopup::onStop() { QVNotification->deregister(kNotificationDidBuy, *this, &ShopPopup::didBuyEventListener); }

void ShopPopup::didBuyEventListener(const Ref<Product>& product) {
  QVNotification->notify(kUpdateCoinsAmount);
  reportAddedCoins(*product);
  onBought(*product);
}
