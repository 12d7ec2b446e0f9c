#include "PopupReports.h"

#include <algorithm>

#include "Constants.h"
#include "GameLevels.h"
#include "QVAnalytics.h"
#include "QVSettings.h"

void reportOfLevel(const std::string& event) {
  const LevelRecord* level = GameLevelsManager->getLevel();
  if (level) QVAnalytics->logEvent(event, {{"level", level->index}, {"levelType", nameOf(level->type)}});
}

void reportOfShop(const std::string& event) {
  const LevelRecord* level = GameLevelsManager->getLevel();
  if (!level) return;
  QVAnalytics->logEvent(event, {{"lastLevelPlayedOrCurrentLevel", level->index},
                                {"lastLevelReached", QVSettings->read(kLastLevelReached)}});
}

void reportAddedCoins(const Product& bought) {
  const auto coins = std::ranges::find(bought.purchaseCredits, kCreditCoins, &CreditAmount::name);
  if (coins != bought.purchaseCredits.end()) reportOfShop("addedCoins" + std::to_string(coins->quantity.value_or(0)));
}
