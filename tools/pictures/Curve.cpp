/*
 * Lays a smooth line through points given as text and answers it as path data or as a length. Both
 * ways go through readPoints and piecesThrough, so the length is that of the very line that is
 * drawn. Each pair of neighbours becomes one cubic piece, whose handles depend on the points
 * before and after it.
 */
#include "Curve.h"

#include <cmath>
#include <sstream>
#include <stdexcept>
#include <vector>

#include "Expression.h"

namespace {

struct Point {
  double x = 0, y = 0;

  Point operator+(const Point& other) const { return {x + other.x, y + other.y}; }
  Point operator-(const Point& other) const { return {x - other.x, y - other.y}; }
  Point operator*(double factor) const { return {x * factor, y * factor}; }
};

// Answers at least one point or throws. A comma promises another point, so one at the very end is
// an error.
std::vector<Point> readPoints(std::string_view text) {
  std::vector<Point> points;
  std::istringstream stream{std::string(text)};
  char comma = ',';
  while (comma == ',') {
    Point point;
    if (!(stream >> point.x >> point.y)) throw std::runtime_error("'" + std::string(text) + "' is no list of points");
    points.push_back(point);
    if (!(stream >> comma)) break;
  }
  return points;
}

/// The root of the distance keeps the line from swinging out beside points that lie close together.
double stepBetween(const Point& from, const Point& to) { return std::sqrt(std::hypot(to.x - from.x, to.y - from.y)); }

/// The direction in which the line passes `middle`, for one unit of its steps.
Point directionAt(const Point& before, const Point& middle, const Point& after) {
  const double arriving = stepBetween(before, middle), leaving = stepBetween(middle, after);
  // At the ends of the line piecesThrough gives the end point twice, which makes one step 0. The
  // direction then leads straight to or from the only neighbour.
  if (arriving == 0) return (after - middle) * (1 / leaving);
  if (leaving == 0) return (middle - before) * (1 / arriving);
  // Points at x 0, 1 and 5 have the steps 1 and 2, which gives 1 - 5/3 + 4/2 = 4/3 at the middle
  // one.
  return (middle - before) * (1 / arriving) - (after - before) * (1 / (arriving + leaving)) +
         (after - middle) * (1 / leaving);
}

/// A cubic curve by its four points.
struct Piece {
  Point from, leaving, arriving, to;

  Point at(double part) const {
    const double rest = 1 - part;
    return from * (rest * rest * rest) + leaving * (3 * rest * rest * part) + arriving * (3 * rest * part * part) +
           to * (part * part * part);
  }
};

std::vector<Piece> piecesThrough(const std::vector<Point>& points) {
  std::vector<Piece> pieces;
  for (std::size_t i = 1; i < points.size(); ++i) {
    const Point &from = points[i - 1], &to = points[i];
    const Point &before = i > 1 ? points[i - 2] : from, &after = i + 1 < points.size() ? points[i + 1] : to;
    // The handles of a cubic curve lie a third of its direction away from its ends, and the
    // direction counts for one unit of the step.
    const double third = stepBetween(from, to) / 3;
    pieces.push_back(
        {from, from + directionAt(before, from, to) * third, to - directionAt(from, to, after) * third, to});
  }
  return pieces;
}

std::string textOf(const Point& point) { return toText(point.x) + " " + toText(point.y); }

}  // namespace

// A single point gives only the "M" and no curve.
std::string curveThrough(std::string_view text) {
  const std::vector<Point> points = readPoints(text);
  std::string path = "M" + textOf(points.front());
  for (const Piece& piece : piecesThrough(points)) {
    path += " C" + textOf(piece.leaving) + " " + textOf(piece.arriving) + " " + textOf(piece.to);
  }
  return path;
}

// Adds up 64 straight chords for each piece, so the result is an approximation that falls slightly
// short where the line bends. A single point has the length 0.
double lengthOfCurve(std::string_view text) {
  constexpr int kSteps = 64;
  double length = 0;
  for (const Piece& piece : piecesThrough(readPoints(text))) {
    Point last = piece.from;
    for (int i = 1; i <= kSteps; ++i) {
      const Point next = piece.at(static_cast<double>(i) / kSteps);
      length += std::hypot(next.x - last.x, next.y - last.y);
      last = next;
    }
  }
  return length;
}
