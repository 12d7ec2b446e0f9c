#pragma once

#include <optional>
#include <vector>

#include "GameLevels.h"

class Grid;

/// What new blocks are: drawn by the chances of the level's wave, within its limits and the number of its pills.
class GridRefill {
 public:
  explicit GridRefill(Grid& board) : grid(board) {}

  void setBlocks(const Wave& wave);
  /// At the start of a play; absent is no limit.
  void setPills(std::optional<int> maxPills) { pillsLeft = maxPills; }
  void countPill() {
    if (pillsLeft) --*pillsLeft;
  }

  /// What comes into a cell.
  BlockType draw(int row) const;
  /// One of the wave's colours.
  BlockType drawColour() const;

 private:
  bool mayHavePills() const { return !pillsLeft || *pillsLeft > 0; }
  bool isTooMany(BlockType type, int row) const;
  std::optional<BlockType> drawMissing() const;
  BlockType drawByChance() const;

  Grid& grid;
  std::vector<BlockType> colours;
  std::vector<Wave::Chance> blockChances;
  std::map<BlockType, Wave::Limit> blockLimits;
  std::optional<int> pillsLeft;
};
