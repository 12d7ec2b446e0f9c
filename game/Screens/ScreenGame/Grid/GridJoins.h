#pragma once

#include <vector>

#include "Chain.h"
#include "ShapesConfigurations.h"

class Grid;

/// What becomes of a chain when the finger lifts: a shape of the level, a white creature, a blast, or nothing. What is
/// something costs a move, and damages the lumps beside it.
class GridJoins {
 public:
  explicit GridJoins(Grid& board) : grid(board) {}

  void setShapes(const std::vector<ShapeGoal>& shapes) { shapeConfigurations = shapes; }
  /// The place of the first shape that the chain completes, from 1; 0 when there is none.
  int findShape(const Chain& chain) const;

  void endPath(const Ref<Chain>& chain);
  /// As if it had never been drawn.
  void drop(const Ref<Chain>& chain);

  void damageWall(Block& wall);
  /// Collects the pills that lie at the bottom of their columns. Whether there was none.
  bool verify();

 private:
  struct Tokens {
    int blasters = 0;
    bool hasWiper = false;
  };

  void damageWalls(const Chain& chain);
  void joinPath(const Ref<Chain>& chain, const Tokens& tokens);
  void joined(const Ref<Chain>& chain, const Tokens& tokens);
  void completeShapePath(const Ref<Chain>& chain);
  void shapeArrived(const Ref<Chain>& chain);

  Grid& grid;
  std::vector<ShapeGoal> shapeConfigurations;  ///< a completed one keeps its place, with nothing left to do
};
