#include "ShapesConfigurations.h"

const ShapeConfiguration ShapesConfigurations[4] = {
    {.map = {{1, 0, 3}, {0, 2, 0}}, .image = "icon_shape1"},
    {.map = {{1, 0}, {2, 3}}, .image = "icon_shape2"},
    {.map = {{1, 2, 3}}, .image = "icon_shape3"},
    {.map = {{1, 2, 3, 4}}, .image = "icon_shape4"},
};

int ShapeConfiguration::length() const {
  int cells = 0;
  for (const std::vector<int>& row : map) {
    for (const int cell : row) cells += cell > 0;
  }
  return cells;
}
