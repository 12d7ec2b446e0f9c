#include "PopupCoinsOffer.h"

#include "Constants.h"
#include "PopupReports.h"
#include "QVShop.h"
#include "Sheets.h"

namespace {

constexpr double kPictureY = -60, kTextY = 15, kGetY = 90;

}  // namespace

PopupCoinsOffer::PopupCoinsOffer(ContentStack& host, Params) : ShopPopup(host) {
  constexpr Frame kFrame = {.width = 300, .height = 300};
  insertShade();
  insertBox("NOT ENOUGH COINS!", kFrame);
  insert(QVStyle->newImage({.name = "icon_nocoins", .imageSheet = kPopupSheet, .y = kPictureY}));
  insert(
      QVStyle->newLineSpacedText("PopupDescription", {.label = "Oh, no! You don't\nhave enough coins!", .y = kTextY}));
  insert(QVStyle->newButton("popupGetButton", {.y = kGetY, .id = "btGet", .onRelease = [] {
                                                 buy(QVProductManager->getProduct(kProductCoinsPack1));
                                               }}));
  insertCloseButton(kFrame);
}

void PopupCoinsOffer::onStart() {
  ShopPopup::onStart();
  reportOfShop("noMoreLivesPopupOpened");
}
