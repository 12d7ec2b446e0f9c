#include "QVMath.h"

#include "LibraryModules.h"
#include "QVNormalizer.h"
#include "Shapes.h"
#include "TestApplication.h"

class Maths : public TestApplication {};

TEST_F(Maths, PointsInShapes) {
  const Point a{0, 0}, b{10, 0}, c{0, 10}, d{10, 10};
  for (const Point inside : {a, b, c, Point{5, 5}}) EXPECT_TRUE(pPointInTriangle(inside, a, b, c));
  EXPECT_FALSE(pPointInTriangle({6, 5}, a, b, c));
  EXPECT_TRUE(pPointInRect({9, 9}, a, b, d, c));
  EXPECT_FALSE(pPointInRect({11, 9}, a, b, d, c));
  EXPECT_FALSE(pPointInCircle({3, 4}, a, 5));
  EXPECT_TRUE(pPointInCircle({3, 3.9}, a, 5));
}

TEST_F(Maths, DistancesToLinesAndBoxes) {
  EXPECT_EQ(distanceBetweenTwoPoints({1, 1}, {4, 5}), 5);
  EXPECT_EQ(closestPointOnLineSegment({20, 3}, {0, 0}, {10, 0}), (Point{10, 0}));
  EXPECT_EQ(distanceToLineSegment({5, 3}, {0, 0}, {10, 0}), 3);
  EXPECT_EQ(distanceToRect({-5, 5}, {0, 0, 10, 10}), 5);
  EXPECT_EQ(distanceToRect({5, 9}, {0, 0, 10, 10}), 1);
  EXPECT_TRUE(rectIntersectsRect({0, 0, 10, 10}, {10, 0, 20, 10}));
  EXPECT_FALSE(rectIntersectsRect({0, 0, 10, 10}, {0, 11, 10, 20}));
  const Ref<Rect> box = app().stage.insert(make<Rect>(50, 60, 20, 10));
  EXPECT_EQ(getObjectRect(*box), (Bounds{40, 55, 60, 65}));
}

TEST_F(Maths, WeightedDraws) {
  struct Entry {
    char number;
    double freq;
  };
  const Entry entries[] = {{'A', 30}, {'B', 0}, {'C', 70}, {'D', 0}};
  int drawnA = 0;
  for (int i = 0; i < 10000; ++i) {
    const auto drawn = drawNumberFromDistribution(entries);
    ASSERT_TRUE(drawn == 'A' || drawn == 'C');
    drawnA += drawn == 'A';
  }
  EXPECT_NEAR(drawnA, 3000, 200);
  const std::vector<Entry> none{{'A', 0}};
  EXPECT_EQ(drawNumberFromDistribution(none), std::nullopt);
}

TEST_F(Maths, TheSameSeedGivesTheSameDraws) {
  setRandomSeed(7);
  const double first = app().random.real();
  setRandomSeed();
  EXPECT_NE(app().random.real(), first);
  setRandomSeed(7);
  EXPECT_EQ(app().random.real(), first);
  for (int i = 0; i < 100; ++i) {
    const double drawn = normalRandom(0, 10);
    EXPECT_TRUE(drawn > 0 && drawn < 10);
  }
}

TEST_F(Maths, VectorsPrimesAndBits) {
  Point vector{3, 4};
  EXPECT_EQ(vectorNorm(vector), 5);
  normalizeVector(vector);
  EXPECT_EQ(vector, (Point{0.6, 0.8}));
  rotateVector(vector, std::numbers::pi / 2);
  EXPECT_NEAR(vector.x, -0.8, 1e-12);
  EXPECT_NEAR(vector.y, 0.6, 1e-12);

  EXPECT_EQ(factorial(0), 1);
  EXPECT_EQ(factorial(5), 120);
  EXPECT_EQ(nextPrime[0], 2);
  EXPECT_EQ(nextPrime[1], 2);
  EXPECT_EQ(nextPrime[13], 17);
  EXPECT_EQ(nextPrime[112], 113);

  EXPECT_EQ(bitMask({true, false, true}), 5U);
  EXPECT_TRUE(getBit(5, 3));
  EXPECT_EQ(setBit(5, 2, true), 7U);
  EXPECT_EQ(setBit(5, 53, true), 5 + (Bits{1} << 52));
  EXPECT_EQ(andBit(5, 1, false), 4U);
  EXPECT_EQ(orBit(5, 2, true), 7U);
  EXPECT_EQ(xorBit(5, 1, true), 4U);
  EXPECT_EQ(xandBit(5, 2, false), 7U);
  EXPECT_FALSE(getBit(5, 65));
  EXPECT_EQ(setBit(5, 66, true), 5U);
  EXPECT_EQ(bitRange(5, 3), (std::vector<std::pair<int, bool>>{{1, true}, {2, false}, {3, true}}));
  EXPECT_THROW(bitRange(5, 3, 2), Error);
  EXPECT_TRUE(bitRange(5, 0).empty());
}

TEST_F(Maths, NumbersOnALadder) {
  struct Case {
    double value, scale, ceiling, floor;
  };
  for (const auto& [value, scale, ceiling, floor] :
       {Case{-3, 1, 1, 0}, Case{0.5, 1, 1, 0}, Case{20, 1, 20, 20}, Case{21, 1, 25, 20}, Case{99, 1, 100, 90},
        Case{901, 1, 1000, 900}, Case{5000, 1, 1000, 1000}, Case{201, 10, 250, 200}, Case{249, 10, 250, 200}}) {
    EXPECT_EQ(normalizeCeil(value, scale), ceiling) << value;
    EXPECT_EQ(normalizeFloor(value, scale), floor) << value;
  }
  const double levels[] = {5, 10};
  EXPECT_EQ(normalizeCeil(7, 1, levels), 10);
  EXPECT_EQ(normalizeFloor(7, 1, levels), 5);
}
