#include "ShapeMatch.h"

#include <algorithm>

namespace {

/// The cells of the shape in their order.
std::vector<GridCell> cellsOf(const ShapeConfiguration& shape) {
  std::vector<GridCell> cells(static_cast<std::size_t>(shape.length()));
  for (std::size_t row = 0; row < shape.map.size(); ++row) {
    for (std::size_t col = 0; col < shape.map[row].size(); ++col) {
      const int place = shape.map[row][col];
      if (place > 0) cells[static_cast<std::size_t>(place) - 1] = {static_cast<int>(col), static_cast<int>(row)};
    }
  }
  return cells;
}

/// The same figure with its first cell at 0, 0.
std::vector<GridCell> fromFirst(std::vector<GridCell> cells) {
  const GridCell first = cells.front();
  for (GridCell& cell : cells) cell = {cell.col - first.col, cell.row - first.row};
  return cells;
}

}  // namespace

bool matchesShape(const ShapeConfiguration& shape, const std::vector<GridCell>& linked) {
  std::vector<GridCell> cells = cellsOf(shape);
  if (cells.empty() || cells.size() != linked.size()) return false;
  const std::vector<GridCell> forward = fromFirst(linked);
  const std::vector<GridCell> backward = fromFirst({linked.rbegin(), linked.rend()});
  for (int turn = 0; turn < 8; ++turn) {
    for (GridCell& cell : cells) {  // a quarter turn, and a mirror image half-way through
      cell = turn == 4 ? GridCell{cell.row, cell.col} : GridCell{-cell.row, cell.col};
    }
    const std::vector<GridCell> turned = fromFirst(cells);
    if (turned == forward || turned == backward) return true;
  }
  return false;
}
