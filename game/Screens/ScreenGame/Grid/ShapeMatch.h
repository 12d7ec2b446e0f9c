#pragma once

#include <vector>

#include "ShapesConfigurations.h"

struct GridCell {
  int col, row;
  bool operator==(const GridCell&) const = default;
};

/// Whether cells, in the order in which they were linked, are those of the shape: from either end, turned and mirrored
/// in any way, and wherever on the board.
bool matchesShape(const ShapeConfiguration& shape, const std::vector<GridCell>& linked);
