#include "LineSnapScroll.h"

#include <cmath>

namespace {
constexpr double kSwipe = 50;  // a longer way turns a page
}

LineSnapScroll::LineSnapScroll(Ref<LivingGroup> pages, Ref<LineMosaic> mosaic, Params params)
    : PageController(std::move(pages), std::move(mosaic),
                     {.scrollSize = params.scrollSize,
                      .snapSound = params.snapSound,
                      .onEnterFrame = std::move(params.onEnterFrame)}),
      focusedIndex(params.focusedIndex) {}

void LineSnapScroll::onStart() {
  PageController::onStart();
  showAt(restingPlace());
}

void LineSnapScroll::onStop() {
  PageController::onStop();
  needsSnap = false;
}

void LineSnapScroll::onDragEnded(double distance) {
  toPos.reset();
  if (std::abs(distance) > kSwipe) focusOnItem(distance > 0 ? focusedIndex - 1 : focusedIndex + 1);
}

void LineSnapScroll::update() {
  if (toPos) {
    const double wanted = *toPos;
    if (!animatingContent) {
      needsSnap = true;
      toPos.reset();
    }
    showAt(wanted);
  }
  if (!model->builders().empty()) focusOnItem(focusedIndex);  // which may have been removed
  if (drag || animatingContent) return;
  if (needsSnap || contentPosition() != restingPlace()) snap();  // pages before it may have been removed
}

double LineSnapScroll::restingPlace() const {
  return model->builder(focusedIndex) ? -(startOfPage(focusedIndex).*axis.coordinate) : contentPosition();
}

void LineSnapScroll::focusOnItem(std::size_t index) {
  const std::size_t wanted = clampedIndex(index);
  if (wanted == focusedIndex) return;
  focusedIndex = wanted;
  needsSnap = true;
}

void LineSnapScroll::snap() {
  if (!model->builder(focusedIndex)) return;  // until there is one
  needsSnap = false;
  snapTo(restingPlace());
}
