#pragma once

#include <array>
#include <initializer_list>
#include <optional>

#include "EnumNames.h"

// What levels, the board and the screens around it speak of. The names go into files and logs.

/// That a level can give.
inline constexpr int kMostStars = 3;

/// What a level asks for.
enum class GoalKind {
  kGoalScore,    // reach a score
  kGoalMatch,    // match so many blocks of some types
  kGoalCollect,  // bring the pills down and out
  kGoalShape,    // complete link shapes
  kGoalOoze,     // clear the ooze
};
inline constexpr const char* kGoalKindNames[] = {"kGoalScore", "kGoalMatch", "kGoalCollect", "kGoalShape", "kGoalOoze"};
constexpr Names<GoalKind> namesOf(GoalKind) { return kGoalKindNames; }

/// What the player can buy before a level. The first two are also the power-ups of the board.
enum class BoostType {
  kBoostType1,  // blaster
  kBoostType2,  // wiper
  kBoostType3,  // easy combine
};
inline constexpr const char* kBoostTypeNames[] = {"kBoostType1", "kBoostType2", "kBoostType3"};
constexpr Names<BoostType> namesOf(BoostType) { return kBoostTypeNames; }

enum class BlockType {
  kSingleBlockType1,  // the six colours of creatures
  kSingleBlockType2,
  kSingleBlockType3,
  kSingleBlockType4,
  kSingleBlockType5,
  kSingleBlockType6,
  kDoubleBlockType1,  // the white creature, made by joining singles
  kWallBlockType1,    // wall
  kDestructableWallBlockType1,
  kBlockerBlockType2,  // pill
};
inline constexpr const char* kBlockTypeNames[] = {
    "kSingleBlockType1", "kSingleBlockType2", "kSingleBlockType3", "kSingleBlockType4",           "kSingleBlockType5",
    "kSingleBlockType6", "kDoubleBlockType1", "kWallBlockType1",   "kDestructableWallBlockType1", "kBlockerBlockType2"};
constexpr Names<BlockType> namesOf(BlockType) { return kBlockTypeNames; }

/// The colours of creatures, which come first. The n-th is colour n of a level's waves.
inline constexpr auto kSingleBlockTypes = [] {
  std::array<BlockType, static_cast<std::size_t>(BlockType::kDoubleBlockType1)> colours{};
  for (std::size_t i = 0; i < colours.size(); ++i) colours[i] = static_cast<BlockType>(i);
  return colours;
}();

/// Some of the types: `if (kMovableBlocks.contains(block.type)) ...`
class BlockTypes {
 public:
  constexpr BlockTypes(std::initializer_list<BlockType> members) {
    for (const BlockType member : members) isMember[static_cast<std::size_t>(member)] = true;
  }
  constexpr BlockTypes(std::span<const BlockType> members, BlockType further) : BlockTypes({further}) {
    for (const BlockType member : members) isMember[static_cast<std::size_t>(member)] = true;
  }
  constexpr bool contains(BlockType type) const { return isMember[static_cast<std::size_t>(type)]; }

 private:
  std::array<bool, std::size(kBlockTypeNames)> isMember{};
};

inline constexpr BlockTypes kDoubleBlockTypes = {BlockType::kDoubleBlockType1};
inline constexpr BlockTypes kWallBlockTypes = {BlockType::kWallBlockType1, BlockType::kDestructableWallBlockType1};
inline constexpr BlockTypes kBlockerBlockTypes = {BlockType::kBlockerBlockType2};
/// Those that can be linked.
inline constexpr BlockTypes kMatchableBlocks(kSingleBlockTypes, BlockType::kDoubleBlockType1);
inline constexpr BlockTypes kMovableBlocks = kMatchableBlocks;

/// What the player chose for a play. Absent is a boost that the level doesn't offer, false one that was not taken.
struct Boosts {
  std::optional<bool> chosen[std::size(kBoostTypeNames)]{};

  std::optional<bool>& operator[](BoostType type) { return chosen[static_cast<std::size_t>(type)]; }
  const std::optional<bool>& operator[](BoostType type) const { return chosen[static_cast<std::size_t>(type)]; }
  bool has(BoostType type) const { return (*this)[type].value_or(false); }
};
