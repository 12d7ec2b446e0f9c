#include "PopupHeartsShop.h"

#include "CoinsHolder.h"
#include "Constants.h"
#include "HeartsHolder.h"
#include "NextLife.h"
#include "PopupCoinsOffer.h"
#include "PopupCoinsShop.h"
#include "QVShop.h"
#include "Sheets.h"

namespace {

constexpr double kBoxY = 25;
constexpr double kRowHeight = 124, kAboveRow = 45, kBelowRow = 200;
constexpr double kPictureX = -75, kTextX = 52, kTextY = -25, kBuyX = 52, kBuyY = 22;  // in the row
constexpr double kNextLifeY = 95;                                                     // below the row

}  // namespace

PopupHeartsShop::PopupHeartsShop(ContentStack& host, Params)
    : ShopPopup(host), life(QVProductManager->getProduct(kProductHeartsPack1)) {
  constexpr Frame kFrame = {.y = kBoxY, .width = 300, .height = kAboveRow + kRowHeight + kBelowRow};
  constexpr double kRowY = kFrame.top() + kAboveRow + kRowHeight / 2;
  insertShade();
  insertBox("GET MORE LIVES?", kFrame);
  insertInPlace(make<CoinsHolder>([this] { finish([&host = stack] { host.push<PopupCoinsShop>(); }); }));
  insertInPlace(make<HeartsHolder>());
  insertLife(kRowY);
  insert(make<NextLife>())->y = kRowY + kRowHeight / 2 + kNextLifeY;
  insertCloseButton(kFrame);
}

void PopupHeartsShop::insertLife(double rowY) {
  const auto row = insertRow("heartsShopButtonBox", rowY, kRowHeight);
  row->insert(QVStyle->newImage({.name = "icon_morelife", .imageSheet = kPopupSheet, .x = kPictureX}));
  row->insert(QVStyle->newText("coinsShopText", {.label = "Get an extra Life.", .x = kTextX, .y = kTextY}));
  row->insert(QVStyle->newButton("buyCoinsButton", {.label = std::to_string(life->chargedCreditsOfType(kCreditCoins)),
                                                    .x = kBuyX,
                                                    .y = kBuyY,
                                                    .id = "btShop",
                                                    .onRelease = [this] { buyLife(); }}));
}

void PopupHeartsShop::buyLife() {
  if (!life->hasEnoughChargedCredits()) {
    finish([&host = stack] { host.push<PopupCoinsOffer>(); });
    return;
  }
  buy(life);
}
