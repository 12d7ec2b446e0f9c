#include "LineMosaicSnapScroll.h"

#include <algorithm>
#include <cmath>

LineMosaicSnapScroll::LineMosaicSnapScroll(Ref<LivingGroup> pages, Ref<LineMosaic> mosaic, Params params)
    : LineMosaicScroll(std::move(pages), std::move(mosaic),
                       Setup{.scrollSize = params.scrollSize,
                             .touchAreaOffset = params.touchAreaOffset,
                             .snapSound = params.snapSound,
                             .onEnterFrame = std::move(params.onEnterFrame)},
                       params.startPosition),
      focusedIndex(params.focusedIndex),
      leftFocusOffset(params.leftFocusOffset),
      rightFocusOffset(params.rightFocusOffset),
      borderOffset(params.borderOffset) {}

void LineMosaicSnapScroll::update() {
  if (!snappingContent) followOrCoast();
  const double wanted = toPos.value_or(contentPosition());
  if (wanted != contentPosition() || firstUpdate) {
    firstUpdate = false;
    if (!animatingContent) toPos.reset();
    showAt(snappingContent ? wanted : withResistance(wanted));
  } else if (vel == 0) {
    snap(model->getBuilderIndexForPositionClamped(contentPosition()));
  }
}

/// Beyond the ends the content lags behind more and more.
double LineMosaicSnapScroll::withResistance(double position) {
  const std::size_t count = model->builders().size();
  const double border = count > 0 ? borderOffset : 0;
  const double start = sizeOfPages(1, leftFocusOffset) + border;
  const double end =
      model->totalScrollableSize() - border - sizeOfPages(count - std::min(count, rightFocusOffset) + 1, count);
  const double scrolled = -position;
  if (scrolled >= start && scrolled < end) return position;
  vel = 0;
  return scrolled >= end ? -(end + 2 * std::sqrt(scrolled - end)) : -(start - 2 * std::sqrt(start - scrolled));
}

double LineMosaicSnapScroll::sizeOfPages(std::size_t first, std::size_t last) const {
  double size = 0;
  for (std::size_t index = first; index <= last && model->builder(index); ++index) {
    size += model->builder(index)->scrollSize.*axis.coordinate;
  }
  return size;
}

void LineMosaicSnapScroll::snap(std::size_t index) {
  const std::size_t count = model->builders().size();
  if (drag || animatingContent || count == 0) return;
  const std::size_t first = std::min(leftFocusOffset + 1, count), last = count - std::min(rightFocusOffset, count - 1);
  focusedIndex = std::min(std::max(index, first), last);
  const double rest = -(middleOfPage(focusedIndex).*axis.coordinate);
  if (contentPosition() != rest) snapTo(rest);
}

void LineMosaicSnapScroll::focusOnItem(std::size_t index) {
  const std::size_t wanted = clampedIndex(index);
  if (snappingContent || wanted == focusedIndex) return;
  focusedIndex = wanted;
  snap(wanted);
}
