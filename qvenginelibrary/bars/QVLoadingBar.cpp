/*
 * Turns a value between two limits into a fraction and brings each fill to the place or scale that
 * belongs to it. The constructor stacks background, fills and foreground and works out both ends
 * of each fill's way. From then on setValue goes through setPercent to show, which reads the
 * target off these ends or leaves the fill to its own animation.
 */
#include "QVLoadingBar.h"

#include <cmath>
#include <memory>

namespace {

/// Along one axis: from where an empty fill stands to where a full one does.
struct Ends {
  double initial, final;
};

// With insets of 5 and 3, a size of 200 and an orientation of 1, the fill goes from -205, a whole
// length before its place, to 3.
Ends placeEnds(double before, double after, double orientation, double size) {
  return {-before - directionOf(orientation) * size, after};
}

// An orientation of 0 gives the largest scale at both ends, so this axis keeps its size while the
// other one fills.
Ends scaleEnds(double smallest, double largest, double orientation) {
  return {orientation > 0 ? smallest : largest, orientation < 0 ? smallest : largest};
}

BarTravel travelOf(Ends x, Ends y) {
  return {.initialX = x.initial, .initialY = y.initial, .finalX = x.final, .finalY = y.final};
}

}  // namespace

QVLoadingBar::QVLoadingBar(Params wanted) : params(std::move(wanted)) {
  background = insertPicture(*this, params.backgroundImage);
  const auto fillGroup = insert(make<Group>());
  if (!params.mask.empty()) {
    fillGroup->mask = params.maskProperties;
    fillGroup->mask.picture = MaskPicture::load(params.mask);
  }
  // The offset sits on a group inside the masked one, so it shifts the fills and leaves the mask
  // where it is.
  const auto layer = fillGroup->insert(make<Group>());
  layer->x = params.fillOffsetX;
  layer->y = params.fillOffsetY;
  for (const FillParams& fill : params.fillImages) fillImages.push_back(newFill(fill, *layer));
  foreground = insertPicture(*this, params.foregroundImage);
  x = params.x;
  y = params.y;
  // Has to follow the loop above, because it walks fillImages.
  setValue(params.initialValue);
}

QVLoadingBar::Fill QVLoadingBar::newFill(const FillParams& fill, Group& layer) const {
  const Ref<Image> image = insertPicture(layer, fill.image);
  const Point anchor = fillAnchorOf(params);
  image->anchorX = anchor.x;
  image->anchorY = anchor.y;
  const Point towards = params.orientation;
  return {
      .image = image,
      .speed = fill.speed,
      .animation = fill.animation.value_or(params.animation),
      .place =
          travelOf(placeEnds(fill.fillInsetLeft.value_or(params.fillInsetLeft),
                             fill.fillInsetRight.value_or(params.fillInsetRight), towards.x, image->contentWidth()),
                   placeEnds(fill.fillInsetTop.value_or(params.fillInsetTop),
                             fill.fillInsetBottom.value_or(params.fillInsetBottom), towards.y, image->contentHeight())),
      .scale = travelOf(
          scaleEnds(fill.minXScale.value_or(params.minXScale), fill.maxXScale.value_or(params.maxXScale), towards.x),
          scaleEnds(fill.minYScale.value_or(params.minYScale), fill.maxYScale.value_or(params.maxYScale), towards.y))};
}

void QVLoadingBar::setValue(double wanted, bool animated, Callback<> onComplete) {
  const double range = params.maxValue - params.minValue;
  shownValue = range == 0 ? 0 : wanted;
  if (range == 0) return setPercent(0);
  // With limits of 100 and 0, a value of 75 gives (75 - 100) / -100 = 0.25.
  setPercent(std::abs((wanted - params.minValue) / range), animated, std::move(onComplete));
}

void QVLoadingBar::setPercent(double wanted, bool animated, Callback<> onComplete) {
  // A callback may let go of the last reference to the bar while the loop still reads its fills.
  const Ref<Counted> alive(this);
  shownPercent = wanted;
  // All copies of countDown share this number, which has to outlive the call when the fills are
  // animated.
  const auto left = std::make_shared<std::size_t>(fillImages.size());
  const Callback<> countDown = [left, onComplete = std::move(onComplete)] {
    if (--*left == 0) onComplete();
  };
  for (const Fill& fill : fillImages) show(fill, wanted, animated, countDown);
}

void QVLoadingBar::show(const Fill& fill, double fraction, bool animated, const Callback<>& onComplete) {
  if (const auto* own = std::get_if<OwnAnimation>(&fill.animation)) {
    return (*own)(*this, fill, fraction, animated, onComplete);
  }
  const double speed = params.speed * fill.speed;
  // If either factor is 0 the product is 0 too, and the fill jumps instead of moving at no speed.
  const BarMove move{
      .animated = animated && speed != 0, .speed = speed, .transition = params.transition, .onComplete = onComplete};
  Image& image = *fill.image;
  if (std::get<LoadingBarAnimation>(fill.animation) == LoadingBarAnimation::kLoadingBarAnimationMove) {
    const Point place = fill.place.at(fraction);
    moveTo(image, {{kBarX, place.x}, {kBarY, place.y}}, move);
  } else {
    const Point scale = fill.scale.at(fraction);
    moveTo(image, {{kBarXScale, scale.x, image.width()}, {kBarYScale, scale.y, image.height()}}, move);
  }
}
