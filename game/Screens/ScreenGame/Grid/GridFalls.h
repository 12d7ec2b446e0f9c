#pragma once

#include <optional>
#include <vector>

#include "Block.h"

class Grid;

/// What made the holes that a `fill` is for. A traced board prints the number.
enum class FillCause { kAskedAgain, kJoin, kShape, kBlaster, kLine, kWiper, kShuffle, kNewPlay };

/// Lets the blocks fall and new ones come in, a row at a time, until all is at rest.
///
/// A pass moves every block that can by one row; the next begins in the moment in which its last block arrives, not in
/// the frame that notices it, so that a long fall is one even movement.
class GridFalls {
 public:
  explicit GridFalls(Grid& board);

  /// Lets fall what can, now or as soon as the blocks that are falling have arrived.
  void fill(FillCause cause);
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

  double now() const;
  void run();
  bool move();
  void beginPass(double begin);
  bool canSlideInto(int col, int row) const;
  void slide(Block& block, int col, int row, double begin);

  void settle();
  template <class... Values>
  void trace(const Values&... values) const;

  Grid& grid;
  std::vector<Slide> movingBlocks;
  double lastEnd = 0;  ///< of the pass under way
  std::optional<double> pausedAt;
  double pausedTime = 0;  ///< in all
  bool isRunning = false;
};
