/*
 * Turns rectangles, circles and polygons into lists of corners, which drawOutline hands to the
 * canvas to fill and to stroke. The lists are built anew at each draw from the current size, in
 * arrays of fixed length on the stack. Curves get as many corners as their size on the screen asks
 * for, within the room of the array.
 */
#include "Shapes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "Canvas.h"

namespace {

constexpr std::size_t kMostCorners = 128;
/// How far a curve may lie beside its true line, in pixels.
constexpr double kCurveError = 0.1;

/// The corners of a curved outline, gathered without taking memory.
class Corners {
 public:
  /// Part of an oval, from one angle to another in quarters of a turn, starting at the right.
  void addArc(Point centre, double radiusX, double radiusY, double from, double to, double pixelsPerUnit) {
    const double pixels = std::max(std::max(radiusX, radiusY) * pixelsPerUnit, 1.0);
    // A chord over this angle strays from the arc by radius * (1 - cos(step / 2)), which is set
    // equal to the permitted error. With a radius of 20 pixels the step is about 0.2, so a full
    // circle takes 32 steps.
    const double step = 2 * std::acos(1 - std::min(kCurveError / pixels, 1.0));
    const double turn = std::numbers::pi / 2;
    // An arc has one corner more than steps. A quarter gets at most 31 steps, hence 32 corners, so
    // four quarters just fill the array, as does a whole turn with 127 steps.
    const int most = static_cast<int>((to - from) * kMostCorners / 4) - 1;
    const int steps = std::clamp(static_cast<int>(std::ceil((to - from) * turn / step)), 2, most);
    for (int i = 0; i <= steps; ++i) {
      const double angle = (from + (to - from) * i / steps) * turn;
      places[count++] = {centre.x + radiusX * std::cos(angle), centre.y + radiusY * std::sin(angle)};
    }
  }
  // The span points into this object and must not outlive it.
  std::span<const Point> all() const { return std::span(places).first(count); }

 private:
  std::array<Point, kMostCorners> places;
  std::size_t count = 0;
};

// How much the transform enlarges along its more stretched axis, so that an uneven scale still
// gets enough corners.
double scaleOf(const Transform& toContent) {
  return std::max(std::hypot(toContent.a, toContent.b), std::hypot(toContent.c, toContent.d));
}

}  // namespace

Bounds Shape::localBounds() const {
  return {-anchorX * ownWidth, -anchorY * ownHeight, (1 - anchorX) * ownWidth, (1 - anchorY) * ownHeight};
}

void Shape::drawOutline(Canvas& canvas, std::span<const Point> corners, const Transform& toContent, double shownAlpha) {
  if (fill.a > 0) canvas.fill(corners, toContent, shownFill(shownAlpha), blendMode);
  if (strokeWidth <= 0 || stroke.a <= 0) return;
  const Colour line{stroke.r, stroke.g, stroke.b, stroke.a * shownAlpha};
  // The canvas gets the line width in pixels: 2 units at a scale of 1.5 and 2 pixels a unit make
  // 6.
  canvas.stroke(corners, toContent, strokeWidth * scaleOf(toContent) * canvas.pixelsPerUnit(), line, blendMode);
}

Rect::Rect(double centreX, double centreY, double width, double height, double radius)
    : Shape(width, height), cornerRadius(radius) {
  x = centreX;
  y = centreY;
}

void Rect::draw(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  const Bounds box = localBounds();
  // The arcs may not overlap: a box of 40 x 20 with a radius of 30 gets 10. The absolute values
  // are there because a size can be set negative.
  const double radius = std::min({cornerRadius, std::abs(ownWidth) / 2, std::abs(ownHeight) / 2});
  if (radius <= 0) return drawOutline(canvas, box.corners(), toContent, shownAlpha);
  const double scale = scaleOf(toContent) * canvas.pixelsPerUnit();
  Corners corners;
  // Each arc begins at the quarter where the last one ended, so the corners stay in order, and the
  // straight sides arise between the arcs.
  corners.addArc({box.xMax - radius, box.yMax - radius}, radius, radius, 0, 1, scale);
  corners.addArc({box.xMin + radius, box.yMax - radius}, radius, radius, 1, 2, scale);
  corners.addArc({box.xMin + radius, box.yMin + radius}, radius, radius, 2, 3, scale);
  corners.addArc({box.xMax - radius, box.yMin + radius}, radius, radius, 3, 4, scale);
  drawOutline(canvas, corners.all(), toContent, shownAlpha);
}

Circle::Circle(double centreX, double centreY, double radius) : Shape(2 * radius, 2 * radius) {
  x = centreX;
  y = centreY;
}

void Circle::draw(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  Corners corners;
  // Width and height can be set apart from each other, which makes an oval.
  corners.addArc(localBounds().centre(), ownWidth / 2, ownHeight / 2, 0, 4,
                 scaleOf(toContent) * canvas.pixelsPerUnit());
  drawOutline(canvas, corners.all(), toContent, shownAlpha);
}

Polygon::Polygon(double centreX, double centreY, std::vector<Point> places) : Shape(0, 0), corners(std::move(places)) {
  x = centreX;
  y = centreY;
  // Must come before the first corner is read. The upper limit is the length of the array that
  // draw fills. From here on only the member is used, as the parameter has been moved from.
  check(corners.size() >= 3 && corners.size() <= kMostCorners, "a polygon has 3 to 128 corners");
  Bounds box{corners[0].x, corners[0].y, corners[0].x, corners[0].y};
  for (const Point corner : corners) box = box.joinedWith({corner.x, corner.y, corner.x, corner.y});
  ownWidth = box.width();
  ownHeight = box.height();
  // Both sides are divisors in the next step.
  check(ownWidth > 0 && ownHeight > 0, "the corners of a polygon lie on one line");
  // Kept as fractions, the corners follow a later change of size: x = 30 in a box from 10 to 50
  // becomes 0.5, and draw multiplies it by the width of the day.
  for (Point& corner : corners) corner = {(corner.x - box.xMin) / ownWidth, (corner.y - box.yMin) / ownHeight};
}

void Polygon::draw(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  const Bounds box = localBounds();
  std::array<Point, kMostCorners> places;
  std::ranges::transform(corners, places.begin(), [&](const Point& corner) {
    return Point{box.xMin + corner.x * box.width(), box.yMin + corner.y * box.height()};
  });
  drawOutline(canvas, std::span(places).first(corners.size()), toContent, shownAlpha);
}
