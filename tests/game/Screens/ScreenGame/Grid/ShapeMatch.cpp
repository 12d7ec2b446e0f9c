#include "ShapeMatch.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "ShapesConfigurations.h"

namespace {

/// How many chains of the shape's length complete it, of all that a finger can draw from one cell.
int countMatches(const ShapeConfiguration& shape, std::vector<GridCell> linked = {{0, 0}}) {
  if (static_cast<int>(linked.size()) == shape.length()) return matchesShape(shape, linked);
  int matches = 0;
  for (int cols = -1; cols <= 1; ++cols) {
    for (int rows = -1; rows <= 1; ++rows) {
      const GridCell next = {linked.back().col + cols, linked.back().row + rows};
      if (std::ranges::find(linked, next) != linked.end()) continue;
      linked.push_back(next);
      matches += countMatches(shape, linked);
      linked.pop_back();
    }
  }
  return matches;
}

}  // namespace

TEST(ShapeMatch, AcceptsEveryTurnAndBothEndsAndNothingElse) {
  EXPECT_EQ(countMatches(ShapesConfigurations[0]), 8) << "V";
  EXPECT_EQ(countMatches(ShapesConfigurations[1]), 8) << "L";
  EXPECT_EQ(countMatches(ShapesConfigurations[2]), 4) << "line of three";
  EXPECT_EQ(countMatches(ShapesConfigurations[3]), 4) << "line of four";
}
