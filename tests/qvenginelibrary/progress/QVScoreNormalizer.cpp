#include "QVScoreNormalizer.h"

#include "LibraryModules.h"
#include "TestApplication.h"

namespace {

struct QVScoreNormalizerTest : TestApplication {};

TEST_F(QVScoreNormalizerTest, GroupsScoresAndPlayCounts) {
  const std::pair<double, double> scores[] = {{0, 1}, {41, 45}, {12000, 1000}};
  for (const auto& [score, group] : scores) EXPECT_EQ(QVScoreNormalizer::normalize(score), group);
  const std::pair<double, Value> playCounts[] = {{0, 0},      {19, 19},    {19.5, 19},    {20, "20+"},
                                                 {24, "20+"}, {99, "50+"}, {100, "100+"}, {5000, "100+"}};
  for (const auto& [count, group] : playCounts) EXPECT_EQ(QVScoreNormalizer::normalizePlayCount(count), group) << count;

  app().modules.add("configQVScore", [] { return Value(ScoreConfiguration{.scale = 10}); });
  EXPECT_EQ(QVScoreNormalizer::normalize(41), 50);
}

}  // namespace
