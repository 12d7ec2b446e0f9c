#include "PopupHeartsOffer.h"

#include "CoinsHolder.h"
#include "Constants.h"
#include "NextLife.h"
#include "PopupCoinsOffer.h"
#include "QVShop.h"

namespace {

constexpr double kNextLifeY = -75, kTextY = 5, kPriceY = 55, kGetY = 105;
constexpr double kPriceX = 40, kCoinX = 62;  // the right end of the words, the middle of the coin

}  // namespace

PopupHeartsOffer::PopupHeartsOffer(ContentStack& host, Params)
    : ShopPopup(host), life(QVProductManager->getProduct(kProductHeartsPack1)) {
  constexpr Frame kFrame = {.width = 300, .height = 330};
  insertShade();
  insertBox("NO MORE LIVES :(", kFrame);
  insert(make<NextLife>())->y = kNextLifeY;
  insert(QVStyle->newLineSpacedText("PopupDescription", {.label = "Get more lives\nto keep playing!", .y = kTextY}));
  const std::string price = std::to_string(life->chargedCreditsOfType(kCreditCoins));
  insert(QVStyle->newText("PopupDescription",
                          {.label = "ONE LIFE FOR " + price, .x = kPriceX, .y = kPriceY, .anchorX = 1}));
  insert(newTurningCoin(kCoinX - kCoinInPicture, kPriceY));
  insert(QVStyle->newButton("popupGetButton", {.y = kGetY, .id = "btGet", .onRelease = [this] { buyLife(); }}));
  insertCloseButton(kFrame);
}

void PopupHeartsOffer::buyLife() {
  if (!life->hasEnoughChargedCredits()) {
    stack.push<PopupCoinsOffer>();
    return;
  }
  buy(life);
}

void PopupHeartsOffer::onBought(const Product& product) {
  if (product.name == kProductHeartsPack1) finish();
}
