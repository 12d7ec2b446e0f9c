#include "Tiers.h"

#include <span>

namespace {

/// Brackets of one width, up to where the next ones begin.
struct Steps {
  int first, width;
};

// The last of each is the top bracket, without an end.
constexpr Steps kCoins[] = {{0, 200}, {7000, 1000}, {10000, 10000}, {50000, 0}};
constexpr Steps kScores[] = {{0, 1000}, {30000, 2000}, {50000, 10000}, {100000, 0}};
constexpr Steps kPlayCounts[] = {{0, 5}, {100, 10}, {300, 100}, {1000, 1000}, {9000, 0}};

int tierOf(std::int64_t value, std::span<const Steps> table) {
  Steps steps = table.front();
  for (const Steps& next : table) {
    if (value >= next.first) steps = next;
  }
  if (value <= steps.first || steps.width == 0) return steps.first;
  return static_cast<int>(value - (value - steps.first) % steps.width);
}

}  // namespace

int getTierForCoins(std::int64_t coins) { return tierOf(coins, kCoins); }
int getTierForScore(int score) { return tierOf(score, kScores); }
int getTierForPlayCount(int playCount) { return tierOf(playCount, kPlayCounts); }
