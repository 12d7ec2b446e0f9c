#include "GridSpace.h"

#include <algorithm>

#include "Grid.h"
#include "Random.h"

namespace {

struct Step {
  int col, row;
};
constexpr Step kAround[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {-1, -1}, {1, -1}, {-1, 1}, {1, 1}};
constexpr std::size_t kStraight = 4;  // the first of them

}  // namespace

GridSpace::GridSpace(const GridParams& params)
    : columns(params.columns + params.columnsOffset),
      rows(params.rows + params.rowsOffset),
      firstColumn(params.columnsOffset + 1),
      firstRow(params.rowsOffset + 1),
      spawnRow(params.rowsOffset),
      blockWidth(params.blockWidth),
      blockHeight(params.blockHeight),
      cells(static_cast<std::size_t>(columns * rows)) {}

void GridSpace::put(Block& block, int col, int row) {
  const Ref<Block> moved(&block);
  if (holds(block)) {
    cells[indexOf(block.col, block.row)] = {};
  } else {
    ++counts[static_cast<std::size_t>(block.type)];
  }
  block.col = col;
  block.row = row;
  cells[indexOf(col, row)] = moved;
}

void GridSpace::exchange(Block& one, Block& other) {
  std::swap(cells[indexOf(one.col, one.row)], cells[indexOf(other.col, other.row)]);
  std::swap(one.col, other.col);
  std::swap(one.row, other.row);
}

void GridSpace::remove(const Block& block) {
  if (!holds(block)) return;
  --counts[static_cast<std::size_t>(block.type)];
  cells[indexOf(block.col, block.row)] = {};
}

std::vector<Ref<Block>> GridSpace::all() const {
  std::vector<Ref<Block>> blocks;
  blocks.reserve(cells.size());
  std::ranges::copy_if(cells, std::back_inserter(blocks), [](const Ref<Block>& block) { return block != nullptr; });
  return blocks;
}

std::vector<Ref<Block>> GridSpace::allOf(BlockType type) const {
  std::vector<Ref<Block>> blocks = all();
  std::erase_if(blocks, [type](const Ref<Block>& block) { return block->type != type; });
  return blocks;
}

std::vector<Ref<Block>> GridSpace::getAdjacentBlocks(const Block& block, bool ignoreDiagonals) const {
  std::vector<Ref<Block>> adjacent;
  for (const Step& step : std::span(kAround).first(ignoreDiagonals ? kStraight : std::size(kAround))) {
    const int col = block.col + step.col, row = block.row + step.row;
    Block* const neighbour = isVisible(col, row) ? at(col, row) : nullptr;
    if (neighbour) adjacent.emplace_back(neighbour);
  }
  return adjacent;
}

Ref<Block> GridSpace::randomBlock(int draws, const std::function<bool(const Block&)>& isWanted) const {
  for (int i = 0; i < draws; ++i) {
    const int col = static_cast<int>(app().random.whole(firstColumn, columns));
    const int row = static_cast<int>(app().random.whole(firstRow, rows));
    Block* const block = at(col, row);
    if (block && isWanted(*block)) return Ref<Block>(block);
  }
  return {};
}
