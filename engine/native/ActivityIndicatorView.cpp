#include "ActivityIndicatorView.h"

#include <cmath>
#include <numbers>

#include "Application.h"
#include "Clock.h"
#include "Screen.h"
#include "Shapes.h"

namespace {
constexpr double kSize = 78, kCorner = 18, kRing = 20, kDot = 4.5;
constexpr int kDots = 8;
constexpr double kTurnTime = 900, kFaintest = 0.2;
constexpr Colour kBack{0.16, 0.06, 0.3, 0.85};
}  // namespace

ActivityIndicatorView::ActivityIndicatorView() {
  x = app().screen.contentCenterX;
  y = app().screen.contentCenterY;
  insert(make<Rect>(0, 0, kSize, kSize, kCorner))->fill = kBack;
  for (int i = 0; i < kDots; ++i) {
    const double angle = 2 * std::numbers::pi * i / kDots;
    dots.push_back(insert(make<Circle>(kRing * std::sin(angle), -kRing * std::cos(angle), kDot)));
  }
}

void ActivityIndicatorView::draw(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  const double turn = app().clock.now() / kTurnTime;
  for (int i = 0; i < kDots; ++i) {
    const double behind = turn - static_cast<double>(i) / kDots;  // the brightest dot leads, the others fade after it
    dots[static_cast<std::size_t>(i)]->alpha = std::max(kFaintest, 1 - (behind - std::floor(behind)));
  }
  Group::draw(canvas, toContent, shownAlpha);
}
