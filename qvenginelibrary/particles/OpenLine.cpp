#include "OpenLine.h"

#include <cmath>
#include <numbers>

#include "Shapes.h"

OpenLine::OpenLine(const std::vector<Point>& points, double width, const Colour& colour) {
  for (std::size_t i = 1; i < points.size(); ++i) {
    const Point from = points[i - 1], to = points[i];
    const double length = std::hypot(to.x - from.x, to.y - from.y);
    const auto piece = insert(make<Rect>((from.x + to.x) / 2, (from.y + to.y) / 2, length + width, width));
    piece->rotation = std::atan2(to.y - from.y, to.x - from.x) * 180 / std::numbers::pi;
  }
  setColour(colour);
}

void OpenLine::setColour(const Colour& colour) {
  for (std::size_t i = 1; i <= numChildren(); ++i) static_cast<Rect*>(child(i))->fill = colour;
}
