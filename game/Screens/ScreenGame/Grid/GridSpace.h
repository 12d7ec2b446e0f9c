#pragma once

#include <array>
#include <functional>
#include <vector>

#include "Block.h"

struct GridParams;

/// The cells of the board, columns and rows from 1. New blocks come in the lowest of the hidden rows above.
class GridSpace {
 public:
  explicit GridSpace(const GridParams& params);

  const int columns, rows;          ///< of all cells
  const int firstColumn, firstRow;  ///< of those that can be seen
  const int spawnRow;
  const double blockWidth, blockHeight;

  double gridWidth() const { return columns * blockWidth; }
  double gridHeight() const { return rows * blockHeight; }
  bool has(int col, int row) const { return col >= 1 && col <= columns && row >= 1 && row <= rows; }
  bool isVisible(int col, int row) const { return has(col, row) && col >= firstColumn && row >= firstRow; }

  /// Nothing in an empty cell, and beyond the edges.
  Block* at(int col, int row) const { return has(col, row) ? cells[indexOf(col, row)].get() : nullptr; }
  bool isEmpty(int col, int row) const { return has(col, row) && !at(col, row); }
  bool holds(const Block& block) const { return at(block.col, block.row) == &block; }

  /// The top left corner of a cell.
  Point positionForCoordinates(int col, int row) const { return {(col - 1) * blockWidth, (row - 1) * blockHeight}; }
  /// The middle of the cell that the block is in, or was in last.
  Point centreOf(const Block& block) const {
    const Point corner = positionForCoordinates(block.col, block.row);
    return {corner.x + blockWidth / 2, corner.y + blockHeight / 2};
  }

  // These move no picture.

  /// Takes the block out of its old cell, if it has one, and into another, which is empty.
  void put(Block& block, int col, int row);
  void exchange(Block& one, Block& other);
  void remove(const Block& block);
  int blocksCount(BlockType type) const { return counts[static_cast<std::size_t>(type)]; }

  /// All blocks column by column, each from the top. The board may change while they are walked.
  std::vector<Ref<Block>> all() const;
  std::vector<Ref<Block>> allOf(BlockType type) const;
  /// Those in the visible cells around a block.
  std::vector<Ref<Block>> getAdjacentBlocks(const Block& block, bool ignoreDiagonals = false) const;
  /// One of those in the visible cells that pass the test; nothing when chance finds none in so many draws.
  Ref<Block> randomBlock(int draws, const std::function<bool(const Block&)>& isWanted) const;

 private:
  std::size_t indexOf(int col, int row) const { return static_cast<std::size_t>((col - 1) * rows + row - 1); }

  std::vector<Ref<Block>> cells;
  std::array<int, std::size(kBlockTypeNames)> counts{};
};
