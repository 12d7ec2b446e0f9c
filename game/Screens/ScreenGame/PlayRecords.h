#pragma once

#include "GameLevels.h"
#include "QVHighScoresManager.h"

// What several screens tell of a play.

/// The best score of a level; nothing before its first play has ended.
inline std::optional<int> highScoreOf(const LevelRecord& level) {
  return QVHighScoresManager->getHighScoresForCategory(level.highScoreCategory)[1].as<int>();
}

/// "nil" is a boost that the level doesn't offer.
inline Record boostsForAnalytics(const Boosts& boosts) {
  const auto text = [&](BoostType type) {
    const std::optional<bool> chosen = boosts[type];
    return std::string(!chosen ? "nil" : *chosen ? "true" : "false");
  };
  return {{"boostBlaster", text(BoostType::kBoostType1)},
          {"boostWiper", text(BoostType::kBoostType2)},
          {"boostPotion", text(BoostType::kBoostType3)}};
}
