#pragma once

#include <span>
#include <vector>

/// Cells in the order in which a chain has to link them, from either end, however it is turned or mirrored.
struct ShapeConfiguration {
  std::vector<std::vector<int>> map{};  ///< rows from the top: 1 is the first cell, 0 none
  const char* image = "";               ///< its frame in the sheet of the HUD

  int length() const;
};

/// A shape that a level asks for, and how often it still does.
struct ShapeGoal {
  const ShapeConfiguration* shapeConfiguration = nullptr;
  int amount = 0;
};

/// A V, an L, and straight lines of three and of four.
extern const ShapeConfiguration ShapesConfigurations[4];
