#include "MapHud.h"

#include "CoinsHolder.h"
#include "Constants.h"
#include "HeartsHolder.h"
#include "MapConstants.h"
#include "PopupCoinsShop.h"
#include "PopupHeartsShop.h"
#include "QVAds.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVShop.h"

namespace {

constexpr double kHomeX = 35, kHomeY = 35;  // from the corner
constexpr double kRemoveAdsMargin = 5;

}  // namespace

MapHud::MapHud(Ref<ContentStack> stack) : LivingGroup(kGameObjectNotifications) {
  insert(make<CoinsHolder>([stack] { stack->push<PopupCoinsShop>(); }));
  insert(make<HeartsHolder>([stack] { stack->push<PopupHeartsShop>(); }));
  insert(QVStyle->newButton("homeButton",
                            {.x = screenLeft + kHomeX, .y = screenBottom - kHomeY, .id = "btHome", .onRelease = [] {
                               QVNotification->notify(kHomeButtonNotification);
                             }}));
  if (!QVAds->hasNoAdsCredits()) insertRemoveAdsButton();
}

void MapHud::insertRemoveAdsButton() {
  removeAdsButton = insert(QVStyle->newButton(
      "removeAdsButton", {.id = "btRemoveAds", .onRelease = [] {
                            QVAudio->playSound(kSFXButton);
                            QVShop->buy(QVProductManager->getProduct(kProductRemoveAds), {.isIAP = true});
                          }}));
  removeAdsButton->x = screenRight - removeAdsButton->width() / 2 - kRemoveAdsMargin;
  removeAdsButton->y = screenBottom - removeAdsButton->height() / 2 - kRemoveAdsMargin;
}

void MapHud::onStart() { listen(kNotificationDidBuy, &MapHud::didBuyCallBack); }

void MapHud::didBuyCallBack(const Ref<Product>& product) {
  if (product->name == kProductRemoveAds && removeAdsButton) std::exchange(removeAdsButton, nullptr)->destroy();
}
