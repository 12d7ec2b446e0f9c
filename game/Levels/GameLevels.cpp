#include "GameLevels.h"

#include "Constants.h"
#include "LevelDesign.h"

LevelTutorial explained(std::string text, std::vector<LevelTutorial::Picture> images) {
  images.insert(images.begin(), {.name = kShade, .y = 100, .xScale = 600, .yScale = 1.3});
  return {.text = std::move(text), .images = std::move(images)};
}

LevelRecord& levelFor(int index) {
  LevelRecord* level = GameLevelsManager->getLevelForIndex(index);
  check(level != nullptr, "there is no level " + std::to_string(index));
  return *level;
}

std::vector<LevelRecord> gameLevels() {
  std::vector<LevelRecord> levels;
  for (const auto& land : {blueLand(), redLand(), purpleLand(), greenLand()}) {
    levels.insert(levels.end(), land.begin(), land.end());
  }
  std::set<BoostType> unlockedBoosts;  // each from the level on that explains it
  for (std::size_t i = 0; i < levels.size(); ++i) {
    LevelRecord& level = levels[i];
    const int number = static_cast<int>(i) + 1;
    if (level.boostTutorial) {
      level.boostTutorial->levelIndex = number;
      unlockedBoosts.insert(level.boostTutorial->boostType);
    }
    level.unlockedBoosts = unlockedBoosts;
    level.locked = number > 1;
    level.highScoreCategory = kHighScoresCategoryPrefix + std::to_string(number);
  }
  return levels;
}
