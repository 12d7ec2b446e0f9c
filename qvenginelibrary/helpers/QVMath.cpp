/*
 * Offers plane geometry, random draws and bit lists as free functions. Distances build on one
 * another: a point is projected onto a line, the projection is held within the segment, and a box
 * takes the nearest of its four sides. Random functions draw from the program's one generator, so
 * each call moves the sequence on for everybody. Angles are in radians.
 */
#include "QVMath.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "Clock.h"
#include "DisplayObject.h"
#include "Format.h"

namespace {

Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
double dot(Point a, Point b) { return a.x * b.x + a.y * b.y; }

}  // namespace

double distanceBetweenTwoPoints(Point a, Point b) { return vectorNorm(b - a); }

bool pPointInTriangle(Point p, Point t1, Point t2, Point t3) {
  const Point e0 = t3 - t1, e1 = t2 - t1, e2 = p - t1;
  const double d00 = dot(e0, e0), d01 = dot(e0, e1), d02 = dot(e0, e2), d11 = dot(e1, e1), d12 = dot(e1, e2);
  // The three corners must not lie on one line, or the divisor is 0.
  const double inverse = 1 / (d00 * d11 - d01 * d01);
  const double u = (d11 * d02 - d01 * d12) * inverse;
  const double v = (d00 * d12 - d01 * d02) * inverse;
  // u and v tell how far p lies along the sides to t3 and t2; the edges count as inside. For (1,1)
  // in (0,0), (4,0), (0,4) both are 0.25.
  return u >= 0 && v >= 0 && u + v <= 1;
}

bool pPointInRect(Point p, Point r1, Point r2, Point r3, Point r4) {
  // The corners go round the outline, so the first two triangles meet along the diagonal from r1
  // to r3.
  return pPointInTriangle(p, r1, r2, r3) || pPointInTriangle(p, r1, r3, r4) || pPointInTriangle(p, r2, r3, r4);
}

bool pPointInCircle(Point p, Point centre, double radius) {
  const Point offset = p - centre;
  // Comparing squares saves a root. A point exactly on the rim is outside.
  return dot(offset, offset) < radius * radius;
}

double closestPointOnLineU(Point p, Point p1, Point p2) {
  const Point line = p2 - p1;
  // 0 is at p1, 1 at p2, and values beyond lie outside the segment. The two points must differ.
  // For (13,4) on the line from (0,0) to (10,0) this is 1.3.
  return dot(p - p1, line) / dot(line, line);
}

Point closestPointOnLineSegment(Point p, Point p1, Point p2) {
  // Clamping moves such a point to the nearer end: 1.3 becomes 1, which gives (10,0) and a
  // distance of 5.
  const double u = std::clamp(closestPointOnLineU(p, p1, p2), 0.0, 1.0);
  return {p1.x + u * (p2.x - p1.x), p1.y + u * (p2.y - p1.y)};
}

double distanceToLineSegment(Point p, Point p1, Point p2) {
  return distanceBetweenTwoPoints(p, closestPointOnLineSegment(p, p1, p2));
}

double distanceToBox(Point p, Point a, Point b, Point c, Point d) {
  // Corners come in rows here, not round the outline: a and b, then c and d. A point inside gets
  // its distance to the nearest side, not 0.
  return std::min({distanceToLineSegment(p, a, b), distanceToLineSegment(p, c, d), distanceToLineSegment(p, a, c),
                   distanceToLineSegment(p, b, d)});
}

double distanceToRect(Point p, const Bounds& box) {
  return distanceToBox(p, {box.xMin, box.yMin}, {box.xMax, box.yMin}, {box.xMin, box.yMax}, {box.xMax, box.yMax});
}

bool rectIntersectsRect(const Bounds& a, const Bounds& b) {
  return b.xMin <= a.xMax && b.xMax >= a.xMin && b.yMin <= a.yMax && b.yMax >= a.yMin;
}

Bounds getObjectRect(const DisplayObject& object) {
  // The object's own origin is taken as the middle, so the answer fits objects whose content is
  // centred on it.
  const Point middle = object.localToContent({0, 0});
  const double halfWidth = object.contentWidth() / 2, halfHeight = object.contentHeight() / 2;
  return {middle.x - halfWidth, middle.y - halfHeight, middle.x + halfWidth, middle.y + halfHeight};
}

double vectorNorm(Point vector) { return std::hypot(vector.x, vector.y); }

void normalizeVector(Point& vector) {
  // The vector must have a length, as both parts are divided by it.
  const double length = vectorNorm(vector);
  vector = {vector.x / length, vector.y / length};
}

Point& rotateVector(Point& vector, double angle) {
  const double cosine = std::cos(angle), sine = std::sin(angle);
  // Both parts are worked out from the old vector before it is overwritten; assigning x first
  // would spoil y.
  return vector = {vector.x * cosine - vector.y * sine, vector.x * sine + vector.y * cosine};
}

double normalRandom(double initial, double final, int count) {
  // The mean of several draws gathers around the middle, more closely the higher the count, which
  // must be at least 1.
  double sum = 0;
  for (int i = 0; i < count; ++i) sum += initial + (final - initial) * app().random.real();
  return sum / count;
}

Point drawPointOnElipsis(double a, double b, double angleStart, double angleVar, double fi) {
  const double angle = angleStart + app().random.real() * angleVar;
  Point point{a * std::cos(angle), b * std::sin(angle)};
  // The point is found on the upright ellipse first and then turned about the origin by fi.
  return rotateVector(point, fi);
}

void setRandomSeed(std::optional<std::uint64_t> seed) {
  if (!seed) {
    // The digits that change fastest lead.
    const std::string digits = std::to_string(static_cast<std::uint64_t>(app().clock.wall() * 1000));
    // From 1700000012345 the reversed digits give 5432100000. Ten digits fit the seed easily.
    seed = std::stoull(std::string(digits.rbegin(), digits.rend()).substr(0, 10));
  }
  app().random.seed(*seed);
  // The first draws are thrown away; the same seed still leads to the same sequence.
  for (int i = 0; i < 5; ++i) app().random.real();
}

double factorial(int n) {
  // A double goes on where an int would overflow after 12, though large results are rounded. Below
  // 2 the product stays 1.
  double product = 1;
  for (int factor = 2; factor <= n; ++factor) product *= factor;
  return product;
}

Bits bitMask(std::initializer_list<bool> flags) {
  Bits bits = 0;
  int i = 0;
  // Counting starts at 1, so the flags true, false, true set bits 1 and 3.
  for (const bool flag : flags) bits = setBit(bits, ++i, flag);
  return bits;
}

std::vector<std::pair<int, bool>> bitRange(Bits bits, int first, int last) {
  // Both ends belong to the range, so equal ones give a single pair.
  check(first <= last, formatText("QVMath : bitRange : ERROR : index interval [%d,%d] is empty.", first, last));
  std::vector<std::pair<int, bool>> found;
  for (int i = first; i <= last; ++i) found.emplace_back(i, getBit(bits, i));
  return found;
}
