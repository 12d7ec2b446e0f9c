#include "FXField.h"

#include "OpenLine.h"
#include "Shapes.h"

namespace {

constexpr double kFillAlpha = 0.25, kCircleWidth = 2, kArrowWidth = 3;
// As fractions of the radius.
constexpr Point kArrow[] = {{-0.2, 0},   {-0.2, -0.5}, {-0.5, -0.5}, {0, -1},
                            {0.5, -0.5}, {0.2, -0.5},  {0.2, 0},     {-0.2, 0}};

}  // namespace

FXField::FXField(std::string name, FXMode acting, double size, const Colour& colour)
    : name(std::move(name)), mode(acting), radius(size) {
  const auto circle = insert(make<Circle>(0, 0, radius));
  circle->fill = {colour.r, colour.g, colour.b, kFillAlpha};
  circle->stroke = colour;
  circle->strokeWidth = kCircleWidth;
  if (mode != FXMode::kPush && mode != FXMode::kSetVelocity) return;
  std::vector<Point> places;
  for (const Point& place : kArrow) places.push_back({place.x * radius, place.y * radius});
  insert(make<OpenLine>(places, kArrowWidth, colour));
}
