#pragma once

#include <span>

#include "Colors.h"
#include "Geometry.h"

// How the map is laid out: what stands on each of its screens, and where. Places count from the middle of a screen.

/// One of the ways through a map screen, and where its levels lie, the lowest first.
struct PathInfo {
  std::span<const Point> levelsPositions;
  Point gatePosition{};  ///< before its fourth level; only the third way has room for a gate

  int totalLevels() const { return static_cast<int>(levelsPositions.size()); }
};

struct MapScreenPattern {
  struct Item {
    const char* name;  ///< in the sheet of the map
    double x, y;       ///< on a drawing of four times the size
    double xScale = 1;

    Point place() const { return {x / 4 - 162, y / 4 - 239.75}; }
  };

  const char* name;
  int pathType;  ///< from 1 to 5
  ColorTheme color;
  std::span<const Item> items;

  const PathInfo& path() const;
};

namespace Patterns {

/// As many screens as the levels need. The first is the uppermost; the player begins on the last.
int layerCount();
/// By its number from 1; nothing beyond the map.
const MapScreenPattern* layer(int index);

/// The first level of a map screen.
int startLevel(int index);
/// The map screen of a level. One beyond the last level is on the uppermost; 0 for one before the first.
int getMapScreenByLevel(int level);

}  // namespace Patterns
