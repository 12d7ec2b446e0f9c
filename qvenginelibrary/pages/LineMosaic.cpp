#include "LineMosaic.h"

#include <algorithm>

LineMosaic::LineMosaic(Ref<LivingGroup> pages, Params params) : config(std::move(params)), content(std::move(pages)) {}

// --- the list -------------------------------------------------------------------------------------------------------

std::pair<std::size_t, bool> LineMosaic::indexOfBuilder(const PageBuilder& builder) const {
  if (!config.comparator) return {pageBuilders.size() + 1, false};
  std::size_t first = 1, end = pageBuilders.size() + 1;
  while (first < end) {
    const std::size_t middle = (first + end - 1) / 2;
    const std::weak_ordering order = config.comparator(*pageBuilders[middle - 1], builder);
    if (order == 0) return {middle, true};
    if (order < 0) {
      first = middle + 1;
    } else {
      end = middle;
    }
  }
  return {first, false};
}

void LineMosaic::insertBuilder(const Ref<PageBuilder>& builder) {
  const std::size_t index = indexOfBuilder(*builder).first;
  pageBuilders.insert(pageBuilders.begin() + static_cast<std::ptrdiff_t>(index) - 1, builder);
  recalculateLinesAndSize();
}

void LineMosaic::removeBuilder(std::size_t index) {
  const Ref<PageBuilder> leaving(builder(index));
  if (!leaving) return;
  pageBuilders.erase(pageBuilders.begin() + static_cast<std::ptrdiff_t>(index) - 1);
  recalculateLinesAndSize();
  if (const Ref<DisplayObject> page = leaving->page.lock()) page->destroy();
}

PageBuilder* LineMosaic::builder(std::size_t index) const {
  return index >= 1 && index <= pageBuilders.size() ? pageBuilders[index - 1].get() : nullptr;
}

void LineMosaic::recalculateLinesAndSize() {
  const auto limited = config.scrollableCoord == Axis::kY ? &Point::x : &Point::y;
  const auto scrollable = config.scrollableCoord == Axis::kY ? &Point::y : &Point::x;
  isRepacked = true;
  packedLines.clear();
  scrollableSize = limitedSize = 0;
  double filled = 0;
  for (std::size_t i = 0; i < pageBuilders.size(); ++i) {
    PageBuilder& builder = *pageBuilders[i];
    const double length = builder.scrollSize.*limited, extent = builder.scrollSize.*scrollable;
    if (packedLines.empty() || filled + length > config.maxLimitedSize) {
      packedLines.push_back({.scrollCoord = scrollableSize});
      filled = 0;
    }
    Line& line = packedLines.back();
    const double growth = std::max(extent - line.scrollSize, 0.0);
    line.scrollSize += growth;
    line.scrollCoord += growth / 2;
    scrollableSize += growth;
    filled += length;
    limitedSize = std::max(limitedSize, filled);
    builder.mosaicPageIndex = i + 1;
    builder.mosaicLineIndex = packedLines.size();
    builder.limitedCoord = filled - length / 2;
  }
}

// --- the pages ------------------------------------------------------------------------------------------------------

namespace {
bool isThere(const PageBuilder& builder) { return builder.page && !builder.page->isDestroyed(); }
}  // namespace

bool LineMosaic::isInView(const PageBuilder& builder) const {
  const Line& line = lineOf(builder);
  const double middle = line.scrollCoord + (config.scrollableCoord == Axis::kY ? content->y : content->x);
  return middle + line.scrollSize / 2 >= config.minScrollableSize &&
         middle - line.scrollSize / 2 <= config.maxScrollableSize;
}

std::vector<Ref<PageBuilder>> LineMosaic::loadVisiblePages() {
  isRepacked = false;
  std::vector<Ref<PageBuilder>> loaded;
  for (std::size_t i = 0; i < pageBuilders.size(); ++i) {  // a page may change the list as it comes
    const Ref<PageBuilder> builder = pageBuilders[i];
    if (isThere(*builder) || !isInView(*builder)) continue;
    const Point place = getTargetPositionForBuilder(*builder);
    const Ref<DisplayObject> page = builder->build();
    if (!page) continue;
    page->x = place.x;
    page->y = place.y;
    builder->page = content->insert(page);
    loaded.push_back(builder);
  }
  return loaded;
}

void LineMosaic::unloadInvisiblePages() {
  for (std::size_t i = 0; i < pageBuilders.size(); ++i) {
    const PageBuilder& builder = *pageBuilders[i];
    if (!isThere(builder) || isInView(builder)) continue;
    const Ref<DisplayObject> page = builder.page.lock();
    page->destroy();
  }
}

// --- places ---------------------------------------------------------------------------------------------------------

Point LineMosaic::getTargetPositionForBuilder(const PageBuilder& builder) const {
  const double along = lineOf(builder).scrollCoord, across = builder.limitedCoord;
  return config.scrollableCoord == Axis::kY ? Point{across, along} : Point{along, across};
}

std::optional<std::size_t> LineMosaic::getBuilderIndexForPosition(double position) const {
  const auto holds = [place = -position](const Line& line) {
    return place >= line.scrollCoord - line.scrollSize / 2 && place < line.scrollCoord + line.scrollSize / 2;
  };
  const auto found = std::ranges::find_if(packedLines, holds);
  if (found == packedLines.end()) return std::nullopt;
  return static_cast<std::size_t>(found - packedLines.begin()) + 1;
}

std::size_t LineMosaic::getBuilderIndexForPositionClamped(double position) const {
  if (position > 0 && !packedLines.empty()) return 1;
  return getBuilderIndexForPosition(position).value_or(packedLines.size());
}
