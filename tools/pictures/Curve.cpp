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
  if (arriving == 0) return (after - middle) * (1 / leaving);
  if (leaving == 0) return (middle - before) * (1 / arriving);
  return (middle - before) * (1 / arriving) - (after - before) * (1 / (arriving + leaving)) +
         (after - middle) * (1 / leaving);
}

std::string textOf(const Point& point) { return toText(point.x) + " " + toText(point.y); }

}  // namespace

std::string curveThrough(std::string_view text) {
  const std::vector<Point> points = readPoints(text);
  std::string path = "M" + textOf(points.front());
  for (size_t i = 1; i < points.size(); ++i) {
    const Point &from = points[i - 1], &to = points[i];
    const Point &before = i > 1 ? points[i - 2] : from, &after = i + 1 < points.size() ? points[i + 1] : to;
    const double third = stepBetween(from, to) / 3;
    path += " C" + textOf(from + directionAt(before, from, to) * third) + " " +
            textOf(to - directionAt(from, to, after) * third) + " " + textOf(to);
  }
  return path;
}
