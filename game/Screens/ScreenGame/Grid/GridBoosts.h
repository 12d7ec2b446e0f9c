#pragma once

#include "Block.h"
#include "BoardRules.h"

class Grid;

/// What the board does by itself: before the first chain it brings in the boosts that were bought, after a win it fires
/// what lies there and counts the moves that are left.
class GridBoosts {
 public:
  explicit GridBoosts(Grid& board) : grid(board) {}

  void initBoosts();
  void initPostWinLoop();

  /// A chain of so many blocks makes a power-up.
  int powerUpTrigger() const { return trigger; }

 private:
  void applyBoosts();
  void placeWiper();
  void fireNext();
  void tally();

  Grid& grid;
  int trigger = kBlasterChain;
};
