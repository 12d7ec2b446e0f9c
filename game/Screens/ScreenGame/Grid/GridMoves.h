#pragma once

#include <vector>

#include "Block.h"
#include "QVTransitionImproved.h"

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
  /// The banner lies above everything, also above what covers a paused board.
  void hideBanner(bool isHidden) const {
    if (shuffleWarning) shuffleWarning->isVisible = !isHidden;
  }

 private:
  void swapSomeBlocks();
  void swapEnded();
  void finishShuffle();
  void fadeBanner(double alpha, double time, Callback<> onComplete);
  void removeBanner();

  Grid& grid;
  Ref<Image> shuffleWarning;  ///< the banner, from its first to its last moment
  Ref<Tween> fade;
  bool isShuffling = false;
  int swapping = 0;  ///< blocks that are on their way
  int batches = 0;
};
