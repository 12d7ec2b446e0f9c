#include "QVLifeBar.h"

#include <algorithm>
#include <cmath>

#include "Format.h"
#include "QVStyle.h"

namespace {

constexpr char kUsualMask[] = "assets/General/mask_life_bar.png";
constexpr char kUsualLabeledMask[] = "assets/General/mask_loading_bar.png";
constexpr double kTimeWithoutSpeed = 200;
constexpr double kCountTick = 20, kCountHaste = 1.5;  // the label is there before the fill
constexpr double kSmallestScale = 0.00001, kSmallestOrientation = 0.01;

constexpr BarNumber kRotation{[](DisplayObject& fill) -> double& { return fill.rotation; }, &TweenParams::rotation};

template <double Mask::*Number>
double& ofMask(DisplayObject& fillGroup) {
  return static_cast<Group&>(fillGroup).mask.*Number;
}
constexpr BarNumber kMaskX{ofMask<&Mask::x>, &TweenParams::maskX}, kMaskY{ofMask<&Mask::y>, &TweenParams::maskY};
constexpr BarNumber kMaskXScale{ofMask<&Mask::xScale>, &TweenParams::maskScaleX},
    kMaskYScale{ofMask<&Mask::yScale>, &TweenParams::maskScaleY};

BarTravel travelOf(const Image& fill, const BoxInset& inset, Point orientation) {
  return {.initialX = inset.left - directionOf(orientation.x) * fill.contentWidth(),
          .initialY = inset.top - directionOf(orientation.y) * fill.contentHeight(),
          .finalX = -inset.right,
          .finalY = -inset.bottom};
}

/// A scale follows the fraction only along the axes on which the bar fills.
double scaleAt(double fraction, double whole, double orientation) {
  const double scale = std::abs(orientation) >= kSmallestOrientation ? fraction * whole : whole;
  return scale == 0 ? kSmallestScale : scale;
}

}  // namespace

QVLifeBar::QVLifeBar(Params wanted) : params(std::move(wanted)), fillGroup(make<Group>()) {
  check(!params.fillImages.empty(), "QVLifeBar needs at least one fill image");
  insertPicture(*this, params.backgroundImage);
  insert(fillGroup);
  fillGroup->x = params.fillOffset.x;
  fillGroup->y = params.fillOffset.y;
  fillGroup->mask = {.picture = MaskPicture::load(params.mask.value_or(kUsualMask)),
                     .xScale = params.maskScale.x,
                     .yScale = params.maskScale.y};
  const Point anchor = fillAnchorOf(params);
  for (const ImageParams& picture : params.fillImages) {
    const Ref<Image> fill = fillImages.emplace_back(insertPicture(*fillGroup, picture));
    fill->anchorX = anchor.x;
    fill->anchorY = anchor.y;
    fill->xScale = params.fillScale.x;
    fill->yScale = params.fillScale.y;
  }
  travel = travelOf(*fillImages.back(), params.fillInset, params.orientation);
  insertPicture(*this, params.foregroundImage);
  x = params.x;
  y = params.y;
  QVLifeBar::setValue(params.initialValue);
}

void QVLifeBar::setValue(double wanted, bool animated, Callback<> onComplete) {
  const Ref<Counted> alive(this);
  cancelAllTransitions();
  const double count = static_cast<double>(fillImages.size());
  const double full = wanted > 0 && params.barValue > 0 ? std::min(wanted / params.barValue, count) : 0;
  const double before = std::max(std::ceil(full) - 1, 0.0);  // segments that are full whatever the last one shows
  const Step last{static_cast<std::size_t>(before), full - before};

  std::vector<Step> atOnce, steps;
  const bool isIncrease = std::exchange(shown, wanted) < wanted;
  for (std::size_t i = 0; i < last.segment; ++i) (isIncrease ? steps : atOnce).push_back({i, 1});
  for (std::size_t i = fillImages.size() - 1; i > last.segment; --i) (isIncrease ? atOnce : steps).push_back({i, 0});
  steps.push_back(last);
  std::ranges::reverse(steps);  // they are taken from the end
  take(std::move(atOnce), false, {});
  take(std::move(steps), animated, onComplete);
}

void QVLifeBar::take(std::vector<Step> steps, bool animated, const Callback<>& onComplete) {
  if (steps.empty()) return onComplete();
  const Step next = steps.back();
  steps.pop_back();
  show(next, animated, [bar = Weak<QVLifeBar>(this), steps = std::move(steps), animated, onComplete] {
    if (const Ref<QVLifeBar> living = bar.lock()) living->take(steps, animated, onComplete);
  });
}

void QVLifeBar::show(const Step& step, bool animated, const Callback<>& onComplete) {
  const auto& [segment, fraction] = step;
  if (const auto* own = std::get_if<OwnAnimation>(&params.animation)) {
    return (*own)(*this, segment, fraction, animated, onComplete);
  }
  Image& fill = *fillImages[segment];
  const Point place = travel.at(fraction);
  const auto scaled = [&](Point whole) {
    return Point{scaleAt(fraction, whole.x, params.orientation.x), scaleAt(fraction, whole.y, params.orientation.y)};
  };
  const BarMove move{.animated = animated,
                     .speed = params.speed,
                     .time = params.speed == 0 ? std::optional(kTimeWithoutSpeed) : std::nullopt,
                     .transition = params.transition,
                     .onComplete = onComplete};
  switch (std::get<LifeBarAnimation>(params.animation)) {
    case LifeBarAnimation::kLifeBarAnimationMove:
      return moveTo(fill, {{kBarX, place.x}, {kBarY, place.y}}, move);
    case LifeBarAnimation::kLifeBarAnimationMoveMask:
      return moveTo(*fillGroup, {{kMaskX, place.x}, {kMaskY, place.y}}, move);
    case LifeBarAnimation::kLifeBarAnimationScaleFill: {
      const Point scale = scaled(params.fillScale);
      return moveTo(fill, {{kBarXScale, scale.x}, {kBarYScale, scale.y}}, move);
    }
    case LifeBarAnimation::kLifeBarAnimationScaleMask: {
      const Point scale = scaled(params.maskScale);
      return moveTo(*fillGroup, {{kMaskXScale, scale.x}, {kMaskYScale, scale.y}}, move);
    }
    case LifeBarAnimation::kLifeBarAnimationRotate:
      return moveTo(fill, {{kRotation, std::lerp(params.initialAngle, params.finalAngle, fraction)}}, move);
  }
}

// --- with a label ---------------------------------------------------------------------------------------------------

namespace {

QVLifeBar::Params withLabeledMask(QVLifeBar::Params params) {
  if (!params.mask) params.mask = kUsualLabeledMask;
  return params;
}

Ref<UpdatableText> newLabel(const QVLifeBar::Params& params) {
  const Point anchor = params.labelReferencePoint ? convertReferencePointConstantsToAnchor(*params.labelReferencePoint)
                                                  : Point{params.anchorX, params.anchorY};
  const std::string total = formatText(params.totalLabelFormat, params.totalValue);
  return QVStyle->newUpdatableText(params.labelStyle,
                                   {.x = params.labelOffset.x,
                                    .y = params.labelOffset.y,
                                    .stringFormat = formatText(params.labelFormat, params.valueLabelFormat, total),
                                    .anchorX = anchor.x,
                                    .anchorY = anchor.y});
}

}  // namespace

LabeledLifeBar::LabeledLifeBar(Params wanted)
    : QVLifeBar(withLabeledMask(std::move(wanted))), label(insert(newLabel(params))) {
  label->setValue(params.initialValue);
}

void LabeledLifeBar::setValue(double wanted, bool animated, Callback<> onComplete) {
  const Ref<Counted> alive(this);
  double countTime = 0;
  if (animated) {
    const double segments = params.barValue == 0 ? 0 : (wanted - value()) / params.barValue;
    const double distance =
        std::abs(segments) * std::hypot(travel.finalX - travel.initialX, travel.finalY - travel.initialY);
    countTime = params.speed == 0 ? kTimeWithoutSpeed : distance / (params.speed * kCountHaste);
  }
  label->setValue(wanted, countTime, kCountTick);
  QVLifeBar::setValue(wanted, animated, std::move(onComplete));
}

void LabeledLifeBar::stop() {
  label->stop();
  QVLifeBar::stop();
}

void LabeledLifeBar::pause() {
  label->pause();
  QVLifeBar::pause();
}

void LabeledLifeBar::resume() {
  label->resume();
  QVLifeBar::resume();
}
