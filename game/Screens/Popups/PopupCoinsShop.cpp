#include "PopupCoinsShop.h"

#include "CoinsHolder.h"
#include "Constants.h"
#include "GameConfiguration.h"
#include "HeartsHolder.h"
#include "PopupHeartsShop.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVFB.h"
#include "QVShop.h"
#include "Sheets.h"

namespace {

constexpr struct {
  const char *type, *imageName;
  bool off = false;  // marks it as a bargain
} kPacks[] = {
    {kProductCoinsPack1, "coin_pack1"},
    {kProductCoinsPack2, "coin_pack2"},
    {kProductCoinsPack3, "coin_pack3"},
    {kProductCoinsPack4, "coin_pack4"},
};

constexpr double kBoxY = 25, kAboveRows = 45, kBelowRows = 20;
constexpr double kRowStep = 70;
constexpr double kPictureX = -95, kTextX = -10, kButtonX = 80;  // in a row
constexpr double kTextWidth = 90;
constexpr double kOffX = -115, kOffY = -20;

}  // namespace

PopupCoinsShop::PopupCoinsShop(ContentStack& host, const Params& params) : ShopPopup(host) {
  const auto rows = static_cast<double>(std::size(kPacks) + (params.offersShare ? 1 : 0));
  const Frame frame = {.y = kBoxY, .width = 300, .height = kAboveRows + rows * kRowStep + kBelowRows};
  insertShade();
  insertBox("GET MORE COINS?", frame);
  insertInPlace(make<CoinsHolder>());
  insertInPlace(make<HeartsHolder>([this] { finish([&host = stack] { host.push<PopupHeartsShop>(); }); }));

  double rowY = frame.top() + kAboveRows + kRowStep / 2;
  for (const auto& [type, imageName, off] : kPacks) {
    const Ref<Product> pack = QVProductManager->getProduct(type);
    const auto row = insertRow("coinShopButtonBox", rowY);
    const std::string coins = std::to_string(pack->purchasedCreditsOfType(kCreditCoins));
    row->insert(QVStyle->newImage({.name = imageName, .imageSheet = kPopupSheet, .x = kPictureX}));
    row->insert(QVStyle->newText("coinsShopText", {.label = coins + " coins", .x = kTextX}));
    row->insert(
        QVStyle->newButton("buyiAPButton", {.x = kButtonX, .id = "btShop", .onRelease = [pack] { buy(pack); }}));
    if (off) row->insert(QVStyle->newImage({.name = "off", .imageSheet = kPopupSheet, .x = kOffX, .y = kOffY}));
    rowY += kRowStep;
  }
  if (params.offersShare) insertShareRow(rowY);
  insertCloseButton(frame);
}

// --- coins for a share -----------------------------------------------------------------------------------------------

void PopupCoinsShop::insertShareRow(double rowY) {
  shareRow = insertRow("coinShopButtonBox", rowY);
  sharedRow = insertRow("coinShopButton2Box", rowY);
  insert(QVStyle->newImage({.name = "coin_pack_facebook", .imageSheet = kPopupSheet, .x = kPictureX, .y = rowY}));
  insert(QVStyle->newMultilineText(
      "coinsShopText",
      {.label = "Share on facebook", .x = kTextX, .y = rowY, .width = kTextWidth, .align = Alignment::kCentre}));
  shareButton = insert(QVStyle->newButton(
      "coinsShopFacebookButton", {.x = kButtonX, .y = rowY, .id = "btShop", .onRelease = [this] { share(); }}));
  sharedPicture = insert(QVStyle->newImage({.name = "bt_shared", .imageSheet = kPopupSheet, .x = kButtonX, .y = rowY}));
  showShared();
}

void PopupCoinsShop::showShared() {
  const bool isShared = QVSettings->read(kFacebookCoinPackKey, false);
  shareRow->isVisible = shareButton->isVisible = !isShared;
  sharedRow->isVisible = sharedPicture->isVisible = isShared;
}

/// The answer may come when the popup has gone, and the coins are due all the same; but only once.
void PopupCoinsShop::share() {
  if (facebookShareLocked) return;
  QVAudio->playSound(kSFXButtonBuy);
  facebookShareLocked = true;
  const auto settle = [popup = Weak<PopupCoinsShop>(this)](const SocialEvent& answer) {
    if (popup) popup->facebookShareLocked = false;
    if (answer.isError) return;
    if (!QVSettings->read(kFacebookCoinPackKey, false)) {
      QVProducts->purchaseCreditsForProduct(*QVProductManager->getProduct(kProductFacebookCoinsPack));
      QVSettings->write(kFacebookCoinPackKey, true);
      QVNotification->notify(kUpdateCoinsAmount);
    }
    if (popup) popup->showShared();
  };
  QVFB->postToWall({.requestParams = socialNetwork().shareInfo, .callback = settle});
}
