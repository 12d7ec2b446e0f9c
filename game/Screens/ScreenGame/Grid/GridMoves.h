#pragma once

#include <vector>

#include "Block.h"

class Grid;

/// Knows whether there is a chain to be drawn. Shows one to a player who waits, and shuffles a board that has none.
class GridMoves {
 public:
  explicit GridMoves(Grid& board) : grid(board) {}

  /// All falls have ended: the player's turn, unless there is nothing to do but shuffle.
  void boardSettled();

  /// A block and those of its kind around it that make a chain with it; empty when there are none.
  std::vector<Ref<Block>> findMove() const;
  bool checkIfHasMovesAvailable() const { return !findMove().empty(); }
  /// From now on a hint comes whenever the player has touched nothing for a while.
  void restartHintTimer();
  void findAndShowHint();

  void shuffleGrid();
  /// Ends a shuffle whole, its banner too.
  void endShuffle();

 private:
  void swapSomeBlocks();
  void swapEnded();
  void finishShuffle();
  void removeBanner();

  Grid& grid;
  Ref<Image> shuffleWarning;  ///< the banner, from its first to its last moment
  bool isShuffling = false;
  int swapping = 0;  ///< blocks that are on their way
  int batches = 0;
};
