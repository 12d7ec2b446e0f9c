#include "PaidBoosts.h"

#include "CoinsHolder.h"
#include "Constants.h"
#include "QVCredits.h"

namespace {

constexpr char kCreditPaidForBoosts[] = "kCreditPaidForBoosts";

void hold(std::int64_t coins) {
  QVCredits->addCredits(kCreditPaidForBoosts, coins, true);
  QVCredits->removeCredits(kCreditCoins, coins);
  QVNotification->notify(kUpdateCoinsAmount);
}

}  // namespace

void PaidBoosts::pay(int coins) { hold(coins); }
void PaidBoosts::giveBack(int coins) { hold(-coins); }
void PaidBoosts::giveAllBack() {
  if (const std::int64_t coins = QVCredits->getCredits(kCreditPaidForBoosts); coins > 0) hold(-coins);
}
void PaidBoosts::spend() {
  if (QVCredits->getCredits(kCreditPaidForBoosts) > 0) QVCredits->setCredits(kCreditPaidForBoosts, 0);
}
