#pragma once

#include <vector>

#include "Block.h"

class Grid;

/// Lets the blocks fall and new ones come in, a row at a time, until all is at rest.
///
/// A pass moves every block that can by one row; the next begins in the moment in which its last block arrives, not in
/// the frame that notices it, so that a long fall is one even movement.
class GridFalls {
 public:
  explicit GridFalls(Grid& board);

  /// Lets fall what can, now or as soon as the blocks that are falling have arrived.
  void fill();
  /// It was taken off while it fell.
  void forget(const Block& block);
  void forgetAll();

  /// How long a block takes for so many columns and rows.
  double calculateGridAnimationTime(double columns, double rows) const;

  void pause();
  void resume();

 private:
  struct Slide {
    Ref<Block> block;
    Point from, to;
    double begin, time;

    double end() const { return begin + time; }
  };

  void advance();
  void run(double now);
  bool move(double now);
  void beginPass(double begin);
  bool canSlideInto(int col, int row) const;
  void slide(Block& block, int col, int row, double begin);

  void settle();

  Grid& grid;
  std::vector<Slide> movingBlocks;
  double lastEnd = 0;  ///< of the pass under way
  double pausedAt = 0;
  bool isRunning = false;
};
