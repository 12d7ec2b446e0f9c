#include "ScrollListItems.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "Clock.h"

namespace {

constexpr double kMargin = 100;  // beyond the edges of the screen; items are built when they come that near
constexpr double kSlideTime = 250;

Bounds visibleScreen() { return {screenLeft, screenTop, screenRight, screenBottom}; }

}  // namespace

ScrollListItems::ScrollListItems(ScrollListParams wanted)
    : params(std::move(wanted)),
      axis(scrollAxis(params.orientation)),
      overlay(make<Rect>(0, 0, 0, 0)),
      offset(params.orientation == Axis::kX ? params.xOffset : params.yOffset),
      headerGroup(make<LivingGroup>()) {
  insert(headerGroup);
  insert(overlay);
  overlay->isVisible = false;
  overlay->isHitTestable = true;
}

// --- building -------------------------------------------------------------------------------------------------------

void ScrollListItems::build() {
  if (!params.disableLazy) return buildFirst();
  if (params.sectionHeaderCallback && params.sectionSizeCallback) {
    buildSections();
  } else {
    buildSection(1, params.numItems);
  }
  arrange();
}

void ScrollListItems::buildSections() {
  for (std::size_t section = 1; section <= params.numItems; ++section) {
    headers.push_back(newItem(params.sectionHeaderCallback(section), section));
    headerGroup->insert(headers.back().object);
    buildSection(section, params.sectionSizeCallback(section));
  }
}

void ScrollListItems::buildSection(std::size_t section, std::size_t size) {
  for (std::size_t index = 1; index <= size; ++index) {
    items.push_back(buildItem({index, section}));
    insert(items.size(), items.back().object);
  }
}

void ScrollListItems::buildFirst() {
  check(params.initialFocus >= 1 && params.initialFocus <= params.numItems, " Index out of bounds");
  isLazy = true;
  targetNumItems = params.numItems;
  lowestItemLoaded = params.initialFocus;
  do {
    loadNext();
  } while (lowestItemLoaded + items.size() <= targetNumItems && filledContent().*axis.end <= visibleScreen().*axis.end);
}

ScrollListItem ScrollListItems::newItem(Ref<DisplayObject> object, std::size_t section) const {
  check(object != nullptr, "the callback of a scroll list built nothing");
  const Bounds box = object->boundsIn({}).value_or(Bounds{});  // as it is shown, scaled and turned
  object->x = object->y = 0;
  return {.object = std::move(object), .section = section, .size = {box.width(), box.height()}};
}

ScrollListItem ScrollListItems::buildItem(ListPlace place) const {
  return newItem(params.itemCallback(place), place.section);
}

bool ScrollListItems::lazyLoad(double ahead) {
  if (isLazy) isLazy = items.size() < targetNumItems;
  if (!isLazy || ahead == 0) return false;
  const Bounds content = filledContent(), screen = visibleScreen();
  if (content.*axis.end - ahead < screen.*axis.end + kMargin && lowestItemLoaded + items.size() <= targetNumItems) {
    loadNext();
    return true;
  }
  if (content.*axis.start - ahead > screen.*axis.start - kMargin && lowestItemLoaded > 1) {
    loadPrevious();
    return true;
  }
  return false;
}

void ScrollListItems::loadNext() {
  ScrollListItem item = buildItem(lowestItemLoaded + items.size());
  const double end = items.empty() ? start : items.back().centre + extentOf(items.back()) / 2;
  put(item, end + offset + extentOf(item) / 2, false);
  insert(items.size() + 1, item.object);
  items.push_back(std::move(item));
}

void ScrollListItems::loadPrevious() {
  ScrollListItem item = buildItem(lowestItemLoaded - 1);
  start -= offset + extentOf(item);
  put(item, start + offset + extentOf(item) / 2, false);
  insert(1, item.object);
  items.insert(items.begin(), std::move(item));
  --lowestItemLoaded;
}

const ScrollListItem& ScrollListItems::getItemForIndex(std::size_t number) {
  check(number >= 1 && number <= count(), " Index out of bounds");
  while (number >= lowestItemLoaded + items.size()) loadNext();
  while (number < lowestItemLoaded) loadPrevious();
  return items[number - lowestItemLoaded];
}

// --- where things are -----------------------------------------------------------------------------------------------

void ScrollListItems::put(ScrollListItem& item, double centre, bool animated) {
  DisplayObject& object = *item.object;
  item.centre = centre;
  if (!animated) object.*axis.place = centre;
  item.slideFrom = object.*axis.place;
  cover(item);
}

void ScrollListItems::cover(const ScrollListItem& item) {
  Point middle;
  middle.*axis.coordinate = item.centre;
  const Point half{item.size.x / 2, item.size.y / 2};
  const Bounds box{middle.x - half.x, middle.y - half.y, middle.x + half.x, middle.y + half.y};
  filledBox = filledBox ? filledBox->joinedWith(box) : box;
  overlay->x = filledBox->centre().x;
  overlay->y = filledBox->centre().y;
  overlay->setWidth(filledBox->width());
  overlay->setHeight(filledBox->height());
}

void ScrollListItems::arrange(bool animated) {
  filledBox.reset();
  double end = start;
  auto header = headers.begin();
  const auto putHeadersUpTo = [&](std::size_t section) {
    for (; header != headers.end() && header->section <= section; ++header) {
      put(*header, end + params.headerPreviousOffSet + extentOf(*header) / 2, animated);
      end += extentOf(*header) + params.headerNextOffSet;
    }
  };
  for (ScrollListItem& item : items) {
    putHeadersUpTo(item.section);
    put(item, end + offset + extentOf(item) / 2, animated);
    end += offset + extentOf(item);
  }
  putHeadersUpTo(headers.size());
  const auto hasWay = [](const ScrollListItem& item) { return item.slideFrom != item.centre; };
  const bool isSliding = std::ranges::any_of(items, hasWay) || std::ranges::any_of(headers, hasWay);
  slidingSince = isSliding ? std::optional(app().clock.now()) : std::nullopt;
}

void ScrollListItems::slide(double now) {
  if (!slidingSince) return;
  const double elapsed = std::min(now - *slidingSince, kSlideTime);
  for (std::vector<ScrollListItem>* sliding : {&headers, &items}) {
    for (const ScrollListItem& item : *sliding) {
      const double way = item.centre - item.slideFrom;
      (*item.object).*axis.place = Easing::kLinear(elapsed, kSlideTime, item.slideFrom, way);
    }
  }
  if (elapsed >= kSlideTime) arrange();
}

// --- finding --------------------------------------------------------------------------------------------------------

const ScrollListItem* ScrollListItems::find(const DisplayObject& object) const {
  const auto found = std::ranges::find(items, &object, [](const ScrollListItem& item) { return item.object.get(); });
  return found == items.end() ? nullptr : &*found;
}

/// Where an item with that number is, or would come.
std::size_t ScrollListItems::positionFor(ListPlace place) const {
  const auto section = std::ranges::equal_range(items, place.section, {}, &ScrollListItem::section);
  const std::size_t before = std::max(place.index, lowestItemLoaded) - lowestItemLoaded;
  return static_cast<std::size_t>(section.begin() - items.begin()) + std::min(before, section.size());
}

const ScrollListItem* ScrollListItems::itemAt(ListPlace place) const {
  const std::size_t position = positionFor(place);
  const bool isThere = position < items.size() && placeOf(*items[position].object) == place;
  return isThere ? &items[position] : nullptr;
}

std::optional<ListPlace> ScrollListItems::placeOf(const DisplayObject& object) const {
  const ScrollListItem* const found = find(object);
  if (!found) return {};
  const auto first = std::ranges::lower_bound(items, found->section, {}, &ScrollListItem::section);
  return ListPlace(static_cast<std::size_t>(found - &*first) + lowestItemLoaded, found->section);
}

Ref<DisplayObject> ScrollListItems::getItemUnderEvent(const TouchEvent& event) const {
  for (const std::vector<ScrollListItem>* touchable : {&items, &headers}) {
    for (const ScrollListItem& item : *touchable) {
      if (item.object->contentBounds().contains({event.x, event.y})) return item.object;
    }
  }
  return {};
}

std::size_t ScrollListItems::getClosestItem(double focusPoint) const {
  const double wanted = focusPoint - this->*axis.place;
  const auto distance = [&](std::size_t position) { return std::abs(items[position].centre - wanted); };
  std::size_t closest = 0;
  while (closest + 1 < items.size() && distance(closest + 1) <= distance(closest)) ++closest;
  return closest;
}

// --- changes --------------------------------------------------------------------------------------------------------

void ScrollListItems::add(ListPlace place, const Ref<DisplayObject>& object, bool animated) {
  ScrollListItem item = newItem(object, place.section);
  if (isLazy) buildNeighboursOf(place.index);
  const std::size_t position = positionFor(place);
  insert(position + 1, object);
  items.insert(items.begin() + static_cast<std::ptrdiff_t>(position), std::move(item));
  arrange(animated);
  put(items[position], items[position].centre, false);
}

/// Of an item that is about to be added, so that what is built stays without a gap.
void ScrollListItems::buildNeighboursOf(std::size_t number) {
  ++targetNumItems;
  while (lowestItemLoaded + items.size() < std::min(number, targetNumItems)) loadNext();
  if (number >= lowestItemLoaded) return;
  ++lowestItemLoaded;  // what is built already comes behind it
  while (lowestItemLoaded > number + 1) loadPrevious();
  --lowestItemLoaded;
}

bool ScrollListItems::remove(const DisplayObject& object, bool animated) {
  const ScrollListItem* const found = find(object);
  if (!found) return false;
  const Ref<DisplayObject> removed = found->object;
  items.erase(items.begin() + (found - items.data()));
  if (isLazy) --targetNumItems;
  removed->destroy();
  arrange(animated);
  loadAll(1);  // others may have come near the screen
  return true;
}

void ScrollListItems::removeUnbuilt(ListPlace place) {
  if (!isLazy || place.section != 1 || place.index < 1 || place.index > targetNumItems) return;
  --targetNumItems;
  if (place.index < lowestItemLoaded) --lowestItemLoaded;
}
