#include "LineMosaicScroll.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double kFriction = 0.92;     // what a frame leaves of the speed
constexpr double kSlowestSpeed = 1.6;  // units per frame; what is slower stands still
}  // namespace

LineMosaicScroll::LineMosaicScroll(Ref<LivingGroup> pages, Ref<LineMosaic> mosaic, Params params)
    : LineMosaicScroll(std::move(pages), std::move(mosaic),
                       Setup{.scrollSize = params.scrollSize, .onEnterFrame = std::move(params.onEnterFrame)},
                       params.startPosition) {}

LineMosaicScroll::LineMosaicScroll(Ref<LivingGroup> pages, Ref<LineMosaic> mosaic, Setup settings,
                                   std::optional<double> start)
    : PageController(std::move(pages), std::move(mosaic), std::move(settings)), startPosition(start.value_or(0)) {
  if (start) toPos = -*start;
}

void LineMosaicScroll::onStart() {
  firstUpdate = true;
  vel = 0;
  oldPos = -startPosition;
  PageController::onStart();
  update();
}

void LineMosaicScroll::setScrollPosition(double position) {
  stopAnimation();
  toPos = oldPos = -position;
  vel = 0;
  if (gameObject_state() != GameObjectState::kStateDead) update();
}

std::function<Value(TouchEvent&)> LineMosaicScroll::newTouchListenerForObjects(
    std::function<Value(TouchEvent&)> listener) {
  return [pages = Weak<LineMosaicScroll>(this),
          scrolling = PageController::newTouchListenerForObjects(std::move(listener))](TouchEvent& event) {
    if (pages && event.phase == TouchPhase::kBegan) pages->setScrollPosition(pages->getScrollPosition());
    return scrolling(event);
  };
}

void LineMosaicScroll::followOrCoast() {
  if (drag || animatingContent) {
    if (!toPos) return;
    vel = *toPos - oldPos;
    oldPos = *toPos;
  } else {
    vel = std::abs(vel) > kSlowestSpeed ? vel * kFriction : 0;
    if (!toPos) toPos = contentPosition() + vel;
  }
}

void LineMosaicScroll::update() {
  followOrCoast();
  const double wanted = toPos.value_or(contentPosition());
  const double lowest = std::min(setup.scrollSize - model->totalScrollableSize(), 0.0);
  // The last pages may have been removed while they were seen.
  if (wanted == contentPosition() && wanted >= lowest && !firstUpdate) return;
  firstUpdate = false;
  toPos.reset();
  showAt(std::clamp(wanted, lowest, 0.0));
}
