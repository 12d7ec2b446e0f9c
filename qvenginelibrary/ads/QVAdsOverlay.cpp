#include "QVAdsOverlay.h"

#include "AdCloseButton.h"
#include "QVAds.h"
#include "QVConfiguration.h"
#include "QVShop.h"
#include "QVStyle.h"
#include "Shapes.h"

namespace {

constexpr Colour kShade{0, 190.0 / 255};
constexpr double kMargin = 5, kCloseSize = 26;
constexpr double kRemoveWidth = 100, kRemoveHeight = 25, kLabelUp = 2;
constexpr Bounds kFrame{0, 0, 320, 320};

/// Nothing when there is none.
Ref<Product> removeAdsProduct() {
  const auto config = gameConfiguration<QVAdsConfig>("QVAdsConfig");
  return config ? QVProducts->getProduct(config->removeAdsProductName) : nullptr;
}

}  // namespace

void AdsOverlay::create(const Value&) {
  view->insert(make<Rect>(centerX, centerY, screenWidth, screenHeight))->fill = kShade;
  const Point corner{screenRight - kMargin - kCloseSize / 2, screenBottom - kMargin - kCloseSize / 2};
  view->insert(newAdCloseButton("adsOverlayCloseBtn", corner, kCloseSize, [this] { closeOverlay(); }));

  const Ref<Product> product = removeAdsProduct();
  if (!product || product->alreadyBoughtProduct()) return;
  view->insert(QVStyle->newButton(ButtonStyle{.width = kRemoveWidth,
                                              .height = kRemoveHeight,
                                              .font = "HelveticaNeue-Bold",
                                              .fontSize = 14,
                                              .labelYOffset = -kLabelUp,
                                              .shape = ButtonShape::kRoundedRectangle},
                                  {.label = "Remove Ads",
                                   .x = screenLeft + kMargin + kRemoveWidth / 2,
                                   .y = screenBottom - kMargin - kRemoveHeight / 2,
                                   .id = "adsOverlayRemoveAdsBtn",
                                   .onRelease = [this] { buy(); }}));
}

void AdsOverlay::enter(const Value&) { QVAds->showFullWebView(kFrame); }

void AdsOverlay::closeOverlay() {
  QVAds->hideFull();
  app().scenes.hideOverlay();
}

/// Whatever comes of it, and be it at once, the overlay closes.
void AdsOverlay::buy() {
  listen(kNotificationProductNotAvailable, &AdsOverlay::endPurchase);
  listen(kNotificationDidBuy, &AdsOverlay::endPurchase);
  listen(kNotificationDidNotBuy, &AdsOverlay::endPurchase);
  QVShop->buy(removeAdsProduct(), {.isIAP = true});
}

void AdsOverlay::endPurchase() {
  stopListening();
  closeOverlay();
}
