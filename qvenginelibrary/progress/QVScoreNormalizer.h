#pragma once

#include "Handle.h"

/// How a game's scores compare with those that the ladder was made for. A game need not have it.
struct ScoreConfiguration {
  double scale = 1;
};
inline constexpr Handle<ScoreConfiguration> configQVScore{"configQVScore"};

/// Puts numbers of all sizes into a few groups, for the statistics.
namespace QVScoreNormalizer {

double normalize(double score);
/// A number below 20, and a text such as "25+" from there on.
Value normalizePlayCount(double playCount);

}  // namespace QVScoreNormalizer
