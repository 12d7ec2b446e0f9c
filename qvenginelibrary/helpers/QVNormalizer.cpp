#include "QVNormalizer.h"

#include <algorithm>

namespace {

constexpr double kLadder[] = {1,   2,   3,   4,   5,   6,   7,   8,   9,   10,  11,  12,  13,  14,  15,
                              16,  17,  18,  19,  20,  25,  30,  35,  40,  45,  50,  60,  70,  80,  90,
                              100, 120, 140, 160, 180, 200, 300, 400, 500, 600, 700, 800, 900, 1000};

}  // namespace

constinit const std::span<const double> kDefaultLevels = kLadder;

double normalizeCeil(double value, double scale, std::span<const double> levels) {
  const auto level = std::ranges::lower_bound(levels, value / scale);
  return scale * (level == levels.end() ? levels.back() : *level);
}

double normalizeFloor(double value, double scale, std::span<const double> levels) {
  const auto above = std::ranges::upper_bound(levels, value / scale);
  return above == levels.begin() ? 0 : scale * *(above - 1);
}
