#include "Tiers.h"

#include <gtest/gtest.h>

TEST(Tiers, AreTheLowerEndsOfTheirBrackets) {
  const struct {
    int value, coins, score, playCount;
  } kCases[] = {
      {0, 0, 0, 0},
      {104, 0, 0, 100},
      {399, 200, 0, 300},
      {999, 800, 0, 900},
      {6999, 6800, 6000, 6000},
      {7999, 7000, 7000, 7000},
      {9500, 9000, 9000, 9000},
      {19999, 10000, 19000, 9000},
      {31999, 30000, 30000, 9000},
      {49999, 40000, 48000, 9000},
      {75000, 50000, 70000, 9000},
      {1000000, 50000, 100000, 9000},
  };
  for (const auto& [value, coins, score, playCount] : kCases) {
    EXPECT_EQ(getTierForCoins(value), coins) << value;
    EXPECT_EQ(getTierForScore(value), score) << value;
    EXPECT_EQ(getTierForPlayCount(value), playCount) << value;
  }
}
