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
  constexpr const char* kNames[] = {"boostBlaster", "boostWiper", "boostPotion"};
  Record record;
  for (std::size_t i = 0; i < std::size(kNames); ++i) {
    const auto type = static_cast<BoostType>(i);
    const std::optional<bool> chosen = boosts[type];
    record.set(entryFor(type, kNames), !chosen ? "nil" : *chosen ? "true" : "false");
  }
  return record;
}
