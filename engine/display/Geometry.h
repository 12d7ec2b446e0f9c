#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <optional>

struct Point {
  double x = 0, y = 0;
  bool operator==(const Point&) const = default;
};

struct Bounds {
  double xMin = 0, yMin = 0, xMax = 0, yMax = 0;

  double width() const { return xMax - xMin; }
  double height() const { return yMax - yMin; }
  Point centre() const { return {(xMin + xMax) / 2, (yMin + yMax) / 2}; }
  /// Clockwise from the top left.
  std::array<Point, 4> corners() const { return {{{xMin, yMin}, {xMax, yMin}, {xMax, yMax}, {xMin, yMax}}}; }
  /// Edges included.
  bool contains(Point point) const { return point.x >= xMin && point.x <= xMax && point.y >= yMin && point.y <= yMax; }
  Bounds joinedWith(const Bounds& other) const {
    return {std::min(xMin, other.xMin), std::min(yMin, other.yMin), std::max(xMax, other.xMax),
            std::max(yMax, other.yMax)};
  }
  /// Larger in both directions, its origin staying where it is.
  Bounds scaledBy(double horizontal, double vertical) const {
    return {xMin * horizontal, yMin * vertical, xMax * horizontal, yMax * vertical};
  }
  bool operator==(const Bounds&) const = default;
};

/// Turns points of one space into points of another: scaled, turned and moved.
struct Transform {
  double a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

  /// Scaled, then turned clockwise by degrees, then put in its place.
  static Transform placed(Point place, double xScale, double yScale, double degrees) {
    if (degrees == 0) return {xScale, 0, 0, yScale, place.x, place.y};
    // What lies on its side, or has turned all the way round, must not lean by a rounding error.
    constexpr auto kExact = [](double part) { return std::abs(part) < 1e-12 ? 0 : part; };
    const double angle = degrees * std::numbers::pi / 180;
    const double cosine = kExact(std::cos(angle)), sine = kExact(std::sin(angle));
    return {cosine * xScale, sine * xScale, -sine * yScale, cosine * yScale, place.x, place.y};
  }

  Point apply(Point p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
  /// First `inner`, then this.
  Transform operator*(const Transform& inner) const {
    return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,     a * inner.c + c * inner.d,
            b * inner.c + d * inner.d, a * inner.x + c * inner.y + x, b * inner.x + d * inner.y + y};
  }
  /// How much larger an area becomes. Negative when it is mirrored; 0 when everything is flattened to a line or a
  /// point.
  double areaFactor() const { return a * d - b * c; }
  /// The way back. Of a transform that flattens everything there is none; it answers one that leads to the origin.
  Transform inverse() const {
    const double factor = areaFactor();
    if (factor == 0) return {0, 0, 0, 0, 0, 0};
    const double ia = d / factor, ib = -b / factor, ic = -c / factor, id = a / factor;
    return {ia, ib, ic, id, -(ia * x + ic * y), -(ib * x + id * y)};
  }
  /// Where a point lies inside; nothing when all inside is scaled to nothing.
  std::optional<Point> pointInside(Point outside) const {
    return areaFactor() == 0 ? std::nullopt : std::optional(inverse().apply(outside));
  }
  std::array<Point, 4> apply(std::array<Point, 4> corners) const {
    for (Point& corner : corners) corner = apply(corner);
    return corners;
  }
  /// The upright box around what the box becomes.
  Bounds apply(const Bounds& box) const {
    const std::array<Point, 4> corners = apply(box.corners());
    Bounds result{corners[0].x, corners[0].y, corners[0].x, corners[0].y};
    for (const Point p : corners) result = result.joinedWith({p.x, p.y, p.x, p.y});
    return result;
  }
};
