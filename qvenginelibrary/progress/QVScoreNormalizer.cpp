#include "QVScoreNormalizer.h"

#include "QVNormalizer.h"

namespace {

constexpr double kPlayCounts[] = {1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14,
                                  15, 16, 17, 18, 19, 20, 25, 30, 35, 40, 45, 50, 100};
constexpr double kFirstGroup = 20;

}  // namespace

double QVScoreNormalizer::normalize(double score) {
  return normalizeCeil(score, configQVScore.isKnown() ? configQVScore->scale : 1);
}

Value QVScoreNormalizer::normalizePlayCount(double playCount) {
  const double level = normalizeFloor(playCount, 1, kPlayCounts);
  return level < kFirstGroup ? Value(level) : Value(numberText(level) + "+");
}
