#include "QVLevelIndicator.h"

#include "QVStyle.h"

QVLevelIndicator::Marker::Marker(const Level& level)
    : emptyImage(insert(QVStyle->newImage(level.emptyImage))), fullImage(insert(QVStyle->newImage(level.fullImage))) {}

void QVLevelIndicator::Marker::setFull(bool isFull) {
  fullImage->isVisible = isFull;
  emptyImage->isVisible = !isFull;
}

QVLevelIndicator::QVLevelIndicator(const Params& params) {
  const auto& [x, y, width, height] = params.offset;
  const double gaps = params.levels.size() > 1 ? static_cast<double>(params.levels.size() - 1) : 1;
  const Point step{width ? *width / gaps : x, height ? *height / gaps : y};
  for (const Level& level : params.levels) {
    const auto place = static_cast<double>(markers.size());
    const Ref<Marker> marker = markers.emplace_back(insert(make<Marker>(level)));
    marker->x = place * step.x;
    marker->y = place * step.y;
  }
  setLevel(params.initialLevel);
}

void QVLevelIndicator::setLevel(int level) {
  for (const Ref<Marker>& marker : markers) marker->setFull(level-- > 0);
}
