#pragma once

#include <compare>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "LivingGroup.h"
#include "QVUtil.h"

/// Makes a page each time it comes into view. Whoever wants to remember more about a page derives from it.
class PageBuilder : public Counted {
 public:
  /// The page has its origin in its middle.
  PageBuilder(Point size, std::function<Ref<DisplayObject>()> builder) : scrollSize(size), build(std::move(builder)) {}

  const Point scrollSize;
  const std::function<Ref<DisplayObject>()> build;

  // Where the mosaic has put it. Numbers count from 1.
  std::size_t mosaicPageIndex = 0, mosaicLineIndex = 0;
  double limitedCoord = 0;   ///< its middle, from the start of its line
  Weak<DisplayObject> page;  ///< as long as it is there
  Key wayThere = 0;          ///< the controller's transition that brings it there
};

/// Packs pages into lines, as many into each as there is room for, and lines one after the other. Only the pages that
/// can be seen are there; what moves the content group has them loaded and unloaded.
///
/// Places are those of the content group, which begins at the start of the first line. "Position" is always where the
/// content group itself stands.
class LineMosaic : public Counted {
 public:
  /// How a page in the list stands to another one: before it, at its place, or after it.
  using Comparator = std::function<std::weak_ordering(const PageBuilder& listed, const PageBuilder& sought)>;
  struct Params {
    Axis scrollableCoord = Axis::kY;  ///< lines follow each other along it, pages in a line along the other one
    double maxLimitedSize = 0;        ///< the room in a line
    double minScrollableSize = 0, maxScrollableSize = 0;  ///< what can be seen, as places of the container
    Comparator comparator{};                              ///< absent keeps pages in the order in which they come
  };
  struct Line {
    double scrollCoord = 0;  ///< its middle
    double scrollSize = 0;
  };

  LineMosaic(Ref<LivingGroup> content, Params params);

  const Params config;

  /// Where a page is, or where it would be inserted, and which of the two.
  std::pair<std::size_t, bool> indexOfBuilder(const PageBuilder& builder) const;
  // Pages that are there stay where they are until a controller moves them.
  void insertBuilder(const Ref<PageBuilder>& builder);
  void removeBuilder(std::size_t index);
  /// nullptr when there is none.
  PageBuilder* builder(std::size_t index) const;
  const std::vector<Ref<PageBuilder>>& builders() const { return pageBuilders; }

  /// Answers which pages it has made.
  std::vector<Ref<PageBuilder>> loadVisiblePages();
  /// Whether some may have come into view since then where the content stands.
  bool hasChanged() const { return isRepacked; }
  void unloadInvisiblePages();

  const std::vector<Line>& lines() const { return packedLines; }
  double totalScrollableSize() const { return scrollableSize; }
  double totalLimitedSize() const { return limitedSize; }  ///< of the longest line
  /// Where the middle of a page belongs.
  Point getTargetPositionForBuilder(const PageBuilder& builder) const;
  /// The number of the line at the container's origin; nothing when there is none.
  std::optional<std::size_t> getBuilderIndexForPosition(double position) const;
  /// The same, or the nearest one; 0 when there are no lines.
  std::size_t getBuilderIndexForPositionClamped(double position) const;

 private:
  void recalculateLinesAndSize();
  const Line& lineOf(const PageBuilder& builder) const { return packedLines[builder.mosaicLineIndex - 1]; }
  bool isInView(const PageBuilder& builder) const;

  const Ref<LivingGroup> content;
  std::vector<Ref<PageBuilder>> pageBuilders;
  std::vector<Line> packedLines;
  double scrollableSize = 0, limitedSize = 0;
  bool isRepacked = false;
};
