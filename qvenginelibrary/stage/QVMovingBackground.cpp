#include "QVMovingBackground.h"

#include <cmath>

#include "Random.h"

namespace {

constexpr char kBadImages[] = "ERROR: QVMovingBackground - Images info not provided correctly";

double drawn(double least, double variation) { return least + app().random.real() * variation; }

}  // namespace

QVMovingBackground::QVMovingBackground(Params params)
    : images(std::move(params.images)),
      isVertical(params.sense.x == 0),
      place(isVertical ? &DisplayObject::y : &DisplayObject::x),
      sense((isVertical ? params.sense.y : params.sense.x) > 0 ? 1 : -1),
      velocity(params.velocity) {
  check(!images.empty(), "list of images is empty");
  check((params.sense.x == 0) != (params.sense.y == 0), "Sense must be either vertical or horizontal");
  initialize();
}

/// Fills the screen from its high end on, up to a first piece beyond it.
void QVMovingBackground::initialize() {
  strip.push_back(infoToImage(0));
  DisplayObject& first = *strip.front().image;
  first.*place = (isVertical ? screenBottom - y : screenRight - x) - halfLength(first);
  while (isOnScreen(*strip.front().image)) grow(End::kLow, 0);
}

QVMovingBackground::Piece QVMovingBackground::infoToImage(std::size_t number) {
  const GridImage& info = images[number];
  const Ref<DisplayObject> image = info.image ? info.image() : nullptr;
  const double offsetX = drawn(info.offsetX, info.offsetXVariation);
  const double offsetY = drawn(info.offsetY, info.offsetYVariation);
  const double gap = isVertical ? offsetY : offsetX;
  // What covers nothing, or is taken back by its gap, would never fill the screen.
  check(image && halfLength(*image) > 0 && 2 * halfLength(*image) + gap > 0, kBadImages);
  image->x = centerX + (isVertical ? offsetX : 0);
  image->y = centerY + (isVertical ? 0 : offsetY);
  return {insert(image), number, gap};
}

void QVMovingBackground::moveBackground() {
  const double way = velocity * sense;
  for (const Piece& piece : strip) piece.image.get()->*place += way;
  removeWhatHasLeft();
  if (strip.empty()) return initialize();
  for (const End end : {End::kLow, End::kHigh}) {
    // The first new piece takes part in the step, and so covers the seam.
    for (double overlap = std::abs(way); leavesGap(end); overlap = 0) grow(end, overlap);
  }
}

void QVMovingBackground::removeWhatHasLeft() {
  std::vector<Piece> left;  // their end may call anything
  for (; !strip.empty() && !isOnScreen(*strip.front().image); strip.pop_front()) left.push_back(strip.front());
  for (; !strip.empty() && !isOnScreen(*strip.back().image); strip.pop_back()) left.push_back(strip.back());
  for (const Piece& piece : left) piece.image->destroy();
}

void QVMovingBackground::grow(End end, double overlap) {
  const std::size_t count = images.size();
  const bool isLow = end == End::kLow;
  Piece piece = infoToImage((isLow ? strip.front().number + 1 : strip.back().number + count - 1) % count);
  const double inwards = isLow ? 1 : -1;
  piece.image.get()->*place = edge(end) + inwards * (overlap - halfLength(*piece.image));
  strip.insert(isLow ? strip.begin() : strip.end(), piece);
}

bool QVMovingBackground::leavesGap(End end) const {
  if (end == End::kLow) return edge(end) > (isVertical ? screenTop - y : screenLeft - x);
  return edge(end) < (isVertical ? screenBottom - y : screenRight - x);
}

double QVMovingBackground::edge(End end) const {
  const bool isLow = end == End::kLow;
  const Piece& last = isLow ? strip.front() : strip.back();
  const double reach = halfLength(*last.image) + last.gap;
  return last.image.get()->*place + (isLow ? -reach : reach);
}

double QVMovingBackground::halfLength(const DisplayObject& image) const {
  return std::abs(isVertical ? image.height() * image.yScale : image.width() * image.xScale) / 2;
}

/// What only touches an edge from outside is not on it, nor is what was destroyed.
bool QVMovingBackground::isOnScreen(const DisplayObject& image) const {
  const double halfWidth = std::abs(image.width() * image.xScale) / 2;
  const double halfHeight = std::abs(image.height() * image.yScale) / 2;
  const double left = x + image.x, top = y + image.y;
  return left < screenRight + halfWidth && left > screenLeft - halfWidth && top < screenBottom + halfHeight &&
         top > screenTop - halfHeight;
}
