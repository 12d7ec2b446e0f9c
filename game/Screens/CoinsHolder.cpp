#include "CoinsHolder.h"

#include "Constants.h"
#include "QVCredits.h"
#include "QVShop.h"
#include "Sheets.h"

namespace {

constexpr double kFromRight = 65, kFromTop = 25;
constexpr double kCoinX = -8;

std::string coins() { return std::to_string(QVCredits->getCredits(kCreditCoins)); }

}  // namespace

Ref<Sprite> newTurningCoin(double x, double y) {
  auto coin = QVStyle->newSprite(
      {.imageSheet = kMapHudSheet,
       .x = x,
       .y = y,
       .sequences = {
           {.name = "coinIdleSequence", .frames = numberedImageNames("hud_coin_icon%d", 1, 6), .time = 800}}});
  coin->play();
  return coin;
}

CoinsHolder::CoinsHolder(Callback<> onRelease, GameObjectNotifications signals)
    : LivingGroup(std::move(signals)),
      coinsButton(insert(QVStyle->newButton(
          "coinsShopButton",
          {.label = coins(), .id = "btCoins", .onRelease = [onRelease = std::move(onRelease)] { onRelease(); }}))) {
  x = screenRight - kFromRight;
  y = screenTop + kFromTop;
  insert(newTurningCoin(kCoinX));
}

void CoinsHolder::updateCoinsAmount() { coinsButton->setLabel(coins()); }

void CoinsHolder::onStart() {
  updateCoinsAmount();
  listen(kUpdateCoinsAmount, &CoinsHolder::updateCoinsAmount);
  listen(kNotificationDidBuy, &CoinsHolder::updateCoinsAmount);  // with no shop open any more
}
