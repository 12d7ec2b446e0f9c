#pragma once

#include "BoardVocabulary.h"

// The numbers by which the board is played. Both the real board and the plain one, on which bots try out levels
// (tools/levels), go by them.

inline constexpr int kShortestChain = 3;

struct BlockScore {
  int points = 0;       ///< of a chain as short as may be
  int pointsExtra = 0;  ///< of each block more, and of each that a blast takes
};
constexpr BlockScore scoreOf(BlockType type) {
  if (kDoubleBlockTypes.contains(type)) return {150, 200};
  if (kMatchableBlocks.contains(type)) return {100, 150};
  return {};
}
inline constexpr int kShapeScore = 500;
inline constexpr int kPointsPerMove = 1000;  ///< for those that are left after a win

/// A chain of so many makes a blaster; with the boost that makes it easier, of one less.
inline constexpr int kBlasterChain = 9, kEasyBlasterChain = 8;

/// A block of a type that there are too many of is drawn again, so many times at most.
inline constexpr int kDrawsAgain = 10;

// When nothing can be linked, blocks change places, batch after batch.
inline constexpr int kSwaps = 10;  ///< in a batch
inline constexpr int kBatches = 10;
inline constexpr int kDrawsForSwap = 100;  ///< for each of the two
