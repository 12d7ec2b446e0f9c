#include "PaidBoosts.h"

#include "CoinsHolder.h"
#include "Constants.h"
#include "QVCredits.h"

namespace {

constexpr char kCreditPaidForBoosts[] = "kCreditPaidForBoosts";

void hold(std::int64_t coins) {
  if (coins != 0) {
    QVCredits->addCredits(kCreditPaidForBoosts, coins, true);
    QVCredits->removeCredits(kCreditCoins, coins);
  }
  QVNotification->notify(kUpdateCoinsAmount);
}

}  // namespace

void PaidBoosts::pay(int coins) { hold(coins); }
void PaidBoosts::giveBack(int coins) { hold(-coins); }
void PaidBoosts::giveAllBack() { hold(-QVCredits->getCredits(kCreditPaidForBoosts)); }
void PaidBoosts::spend() {
  if (QVCredits->getCredits(kCreditPaidForBoosts) > 0) QVCredits->setCredits(kCreditPaidForBoosts, 0);
}
