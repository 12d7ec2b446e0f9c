#pragma once

#include <string>
#include <vector>

#include "GameLevels.h"

// What levels are written with. Each land has a file, in which every level stands whole: its idea, its pictures, its
// numbers. What follows from its place among the others is added when the list is built.
//
//     tools/levels tells how hard a level is: build/levels/levels 12 --plays 100

std::vector<LevelRecord> blueLand();
std::vector<LevelRecord> redLand();
std::vector<LevelRecord> purpleLand();
std::vector<LevelRecord> greenLand();

/// A colour of zIbbs: a number in a wave, a type of block in a goal.
class ZibbColour {
 public:
  explicit constexpr ZibbColour(int number) : number(number) {}
  constexpr operator int() const { return number; }
  constexpr operator BlockType() const { return kSingleBlockTypes[static_cast<std::size_t>(number) - 1]; }

 private:
  int number;
};
inline constexpr ZibbColour kBlue{1}, kGreen{2}, kRed{3}, kOrange{4}, kPurple{5}, kAqua{6};  // a to f in layouts
inline constexpr BlockType kWhite = BlockType::kDoubleBlockType1, kPill = BlockType::kBlockerBlockType2;

inline constexpr const ShapeConfiguration* kShapeV = &ShapesConfigurations[0];
inline constexpr const ShapeConfiguration* kShapeL = &ShapesConfigurations[1];
inline constexpr const ShapeConfiguration* kLineOfThree = &ShapesConfigurations[2];
inline constexpr const ShapeConfiguration* kLineOfFour = &ShapesConfigurations[3];

/// For an explanation of a new kind of goal: an arrow at the panel that shows it.
inline const LevelTutorial::Picture kGoalArrow{.name = "tutorial_arrow", .x = -65, .y = -200, .rotation = -45};

/// A text below the board, which stays in the light, and pictures on it.
LevelTutorial explained(std::string text, std::vector<LevelTutorial::Picture> images = {});
