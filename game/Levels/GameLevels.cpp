#include "GameLevels.h"

#include "Constants.h"

namespace {

constexpr char kShade[] = "tutorial_degrade";  // darkens the screen towards an edge

std::vector<LevelRecord> levels() {
  return {
      {.moves = 40,
       .threeStarsScore = 4000,
       .gridConfiguration = &Grid1,
       .goalParams = {.score = 4000},
       .waves = {{.blocks = {1, 2, 3}}},
       .tutorial = {{.text = "Make a line with 3 or more zIbbs of the same color to score points!",
                     .images = {{.name = kShade, .y = 100, .xScale = 600, .yScale = 1.3},
                                {.name = kShade, .y = -190, .xScale = 600, .yScale = -1.5},
                                {.name = "tut_ingame1_5", .x = 15}}}}},
      {.moves = 40,
       .threeStarsScore = 5000,
       .gridConfiguration = &Grid2,
       .goalParams = {.score = 5000},
       .waves = {{.blocks = {2, 3, 4}}},
       .locked = true,
       .tutorial = {{.text = "Combining zIbbs will create a white zIbb. Combining white zIbbs will unleash a special "
                             "attack!",
                     .images = {{.name = kShade, .y = 100, .xScale = 600, .yScale = 1.3},
                                {.name = kShade, .y = -170, .xScale = 600, .yScale = -1.5},
                                {.name = "tut_ingame2_3", .x = 16, .y = -22}}}}},
      {.moves = 20,
       .threeStarsScore = 8000,
       .gridConfiguration = &Grid3,
       .goalParams = {.score = 8000},
       .waves = {{.blocks = {1, 2, 4}}},
       .locked = true,
       .tutorial = {{.text = "Combining 9 or more zIbbs will create a Blaster zIbb.",
                     .images = {{.name = kShade, .y = 100, .xScale = 600, .yScale = 1.3},
                                {.name = kShade, .y = -170, .xScale = 600, .yScale = -1.5},
                                {.name = "tut_ingame3_9", .x = 12, .y = -23}}}}},
      {.moves = 24,
       .threeStarsScore = 19000,
       .gridConfiguration = &Grid4,
       .goalParams = {.score = 6000},
       .waves = {{.blocks = {2, 3, 4, 6}}},
       .locked = true,
       .tutorial = {{.text = "You have limited moves in each level! Complete this one in 24 moves.",
                     .images = {{.name = kShade, .y = 75, .xScale = 600, .yScale = 2},
                                {.name = "tutorial_arrow", .x = 65, .y = -200, .rotation = 45}}}}},
  };
}

/// Until they are made, the other levels of the map are like the fourth.
void fillUp(std::vector<LevelRecord>& list) {
  constexpr std::size_t kLevels = 75;
  LevelRecord level = list.back();
  level.tutorial = {};
  while (list.size() < kLevels) {
    const std::size_t index = list.size() + 1;
    const bool isBehindGate = index == 23 || index == 42 || index == 61;
    level.savedInfos = isBehindGate ? Record{{"lockedWithGate", true}, {"gatePrice", 1000}} : Record();
    list.push_back(level);
  }
}

}  // namespace

std::vector<LevelRecord> gameLevels() {
  std::vector<LevelRecord> list = levels();
  fillUp(list);
  for (std::size_t i = 0; i < list.size(); ++i) {
    list[i].highScoreCategory = kHighScoresCategoryPrefix + std::to_string(i + 1);
  }
  return list;
}
