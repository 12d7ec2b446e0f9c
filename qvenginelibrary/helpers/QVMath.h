#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <numbers>
#include <optional>
#include <utility>
#include <vector>

#include "Application.h"
#include "Geometry.h"
#include "Random.h"

class DisplayObject;

inline constexpr double kRadiansToDegrees = 180 / std::numbers::pi;
inline constexpr double kDegreesToRadians = std::numbers::pi / 180;

// --- plane geometry ---

double distanceBetweenTwoPoints(Point a, Point b);
/// Edges and corners included.
bool pPointInTriangle(Point p, Point t1, Point t2, Point t3);
/// In a quadrilateral, its corners given in order.
bool pPointInRect(Point p, Point r1, Point r2, Point r3, Point r4);
/// The circle itself is outside.
bool pPointInCircle(Point p, Point centre, double radius);

/// Where the point's projection lies on the line: 0 at `p1`, 1 at `p2`.
double closestPointOnLineU(Point p, Point p1, Point p2);
Point closestPointOnLineSegment(Point p, Point p1, Point p2);
double distanceToLineSegment(Point p, Point p1, Point p2);
/// To the nearest side of a box with the opposite sides A-B and C-D, A facing C and B facing D.
double distanceToBox(Point p, Point a, Point b, Point c, Point d);
/// To the nearest side of a rectangle.
double distanceToRect(Point p, const Bounds& rectangle);
/// Rectangles that only touch intersect.
bool rectIntersectsRect(const Bounds& a, const Bounds& b);
/// The rectangle of an object's size in the content area, with the object's place in its middle.
Bounds getObjectRect(const DisplayObject& object);

double vectorNorm(Point vector);
void normalizeVector(Point& vector);
/// Turns the vector by an angle in radians.
Point& rotateVector(Point& vector, double angle);

// --- chance ---

/// Draws the `number` of one entry; the greater its `freq`, the likelier. Nothing when no entry has a weight.
///
///     struct BlockChance { BlockType number; double freq; };
template <class Distribution>
auto drawNumberFromDistribution(const Distribution& distribution) {
  std::optional<std::decay_t<decltype(std::begin(distribution)->number)>> drawn;
  double total = 0;
  for (const auto& entry : distribution) total += entry.freq;
  double rest = total * app().random.real();
  for (const auto& entry : distribution) {
    if (entry.freq <= 0) continue;
    drawn = entry.number;  // rounding may leave a rest after the last one
    if (rest <= entry.freq) break;
    rest -= entry.freq;
  }
  return drawn;
}

/// The mean of several draws between the two: mostly near the middle.
double normalRandom(double initial, double final, int count = 25);
/// A point on an ellipse with the half axes `a` and `b`, turned by `fi`, at an angle of `angleStart` and up to
/// `angleVar` more. All angles are in radians.
Point drawPointOnElipsis(double a, double b, double angleStart, double angleVar, double fi);
/// Without a seed, one from the wall clock that differs much from one moment to the next.
void setRandomSeed(std::optional<std::uint64_t> seed = {});

// --- whole numbers ---

double factorial(int n);

/// The smallest prime above each of the numbers from 0 to 112.
inline constexpr auto nextPrime = [] {
  std::array<int, 113> primes{};
  for (int number = 0; number < 113; ++number) {
    const auto isPrime = [](int candidate) {
      for (int divisor = 2; divisor * divisor <= candidate; ++divisor) {
        if (candidate % divisor == 0) return false;
      }
      return candidate > 1;
    };
    int& prime = primes[static_cast<std::size_t>(number)];
    for (prime = number + 1; !isPrime(prime);) ++prime;
  }
  return primes;
}();

// --- bits, counted from 1, the lowest, to 64; all others are clear and stay so ---

using Bits = std::uint64_t;

Bits bitMask(std::initializer_list<bool> flags);
constexpr Bits bitAt(int i) { return i >= 1 && i <= 64 ? Bits{1} << (i - 1) : 0; }
constexpr bool getBit(Bits bits, int i) { return (bits & bitAt(i)) != 0; }
constexpr Bits setBit(Bits bits, int i, bool value) { return value ? bits | bitAt(i) : bits & ~bitAt(i); }
constexpr Bits andBit(Bits bits, int i, bool value) { return setBit(bits, i, getBit(bits, i) && value); }
constexpr Bits orBit(Bits bits, int i, bool value) { return setBit(bits, i, getBit(bits, i) || value); }
constexpr Bits xandBit(Bits bits, int i, bool value) { return setBit(bits, i, getBit(bits, i) == value); }
constexpr Bits xorBit(Bits bits, int i, bool value) { return setBit(bits, i, getBit(bits, i) != value); }
/// The bits from the first to the last, each with its number. A last one before the first raises an error.
std::vector<std::pair<int, bool>> bitRange(Bits bits, int first, int last);
/// Those from 1 on; there may be none.
inline std::vector<std::pair<int, bool>> bitRange(Bits bits, int last) {
  if (last < 1) return {};
  return bitRange(bits, 1, last);
}
