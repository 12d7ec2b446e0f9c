#pragma once

#include "QVScrollList.h"

/// An item or a header.
struct ScrollListItem {
  Ref<DisplayObject> object;
  std::size_t section;
  Point size;
  double centre = 0;  ///< along the list; where it comes to, if it slides
  double slideFrom = 0;
};

/// What moves in a scroll list: its items one behind the other, the headers of its sections, and above them the overlay
/// that takes the touches. It builds the items that are needed, and knows where each of them belongs.
class ScrollListItems : public LivingGroup {
 public:
  explicit ScrollListItems(ScrollListParams params);

  const ScrollListParams params;
  const ScrollAxis axis;
  const Ref<Rect> overlay;

  /// Builds all items, or the first ones that fill the screen.
  void build();
  /// Of the whole list, built or not.
  std::size_t count() const { return isLazy ? targetNumItems : items.size(); }
  const std::vector<ScrollListItem>& built() const { return items; }
  double& place() { return this->*axis.place; }
  /// What the items and headers fill, in its own units and in those of the content area.
  Bounds filled() const { return filledBox.value_or(Bounds{}); }
  Bounds filledContent() const { return contentTransform().apply(filled()); }

  /// Builds an item at either end if that would come near the screen once the list has moved so far towards its
  /// beginning. Answers whether it did.
  bool lazyLoad(double ahead);
  void loadAll(double ahead) {
    while (lazyLoad(ahead)) continue;
  }
  /// The item with that number in the whole list, which is built if need be.
  const ScrollListItem& getItemForIndex(std::size_t number);

  const ScrollListItem* find(const DisplayObject& object) const;
  const ScrollListItem* itemAt(ListPlace place) const;
  std::optional<ListPlace> placeOf(const DisplayObject& object) const;
  /// An item under a finger, or else a header.
  Ref<DisplayObject> getItemUnderEvent(const TouchEvent& event) const;
  /// The position of the item nearest to a place of the list's group; the later one of two. There must be one.
  std::size_t getClosestItem(double focusPoint) const;

  // The others make room, or close ranks; with an animation they slide there.
  void add(ListPlace place, const Ref<DisplayObject>& object, bool animated);
  /// Answers whether it was there.
  bool remove(const DisplayObject& object, bool animated);
  /// Takes one out of the count that is not built yet.
  void removeUnbuilt(ListPlace place);

  bool isSliding() const { return slidingSince.has_value(); }
  void slide(double now);
  void arrange(bool animated = false);

 private:
  ScrollListItem newItem(Ref<DisplayObject> object, std::size_t section) const;
  ScrollListItem buildItem(ListPlace place) const;
  void buildSections();
  void buildSection(std::size_t section, std::size_t size);
  void buildFirst();
  void loadNext();
  void loadPrevious();
  void buildNeighboursOf(std::size_t number);

  double extentOf(const ScrollListItem& item) const { return item.size.*axis.coordinate; }
  void put(ScrollListItem& item, double centre, bool animated);
  void cover(const ScrollListItem& item);
  std::size_t positionFor(ListPlace place) const;

  const double offset;
  const Ref<LivingGroup> headerGroup;
  std::vector<ScrollListItem> items, headers;
  double start = 0;  ///< of the first slot; there the offset of the first item begins
  std::optional<Bounds> filledBox;
  std::optional<double> slidingSince;

  bool isLazy = false;
  std::size_t lowestItemLoaded = 1, targetNumItems = 0;
};
