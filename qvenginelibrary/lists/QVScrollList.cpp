#include "QVScrollList.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Application.h"
#include "Clock.h"
#include "ScrollListItems.h"

namespace {

constexpr double kMoveSensitivity = 10;   // a finger that goes further moves the list
constexpr double kTimeSensitivity = 500;  // milliseconds; a swipe is shorter
constexpr double kThrowDivisor = 50;      // from units per second to units per frame
constexpr double kShrinkTime = 250;
constexpr double kNowhere = std::numeric_limits<double>::infinity();

ScrollListParams checked(ScrollListParams params) {
  check(static_cast<bool>(params.itemCallback), "Error: missing input arguments!");
  return params;
}

}  // namespace

ScrollList::ScrollList(Params params)
    : itemsGroup(insert(make<ScrollListItems>(checked(std::move(params))))), overlay(itemsGroup->overlay) {
  const Params& wanted = itemsGroup->params;
  itemsGroup->build();
  itemsGroup->x = wanted.centerX;
  itemsGroup->y = wanted.centerY;
  if (!wanted.scrollMaskFile.empty()) {
    mask = {.picture = MaskPicture::load(wanted.scrollMaskFile), .x = wanted.centerX, .y = wanted.centerY};
  }
  const double halfScreen = (wanted.orientation == Axis::kX ? screenWidth : screenHeight) / 2;
  itemsGroup->loadAll(halfScreen);
  itemsGroup->loadAll(-halfScreen);
  overlay->addListener("touch", *this, &ScrollList::touch);
  focusOnItem(wanted.initialFocus);
}

ScrollList::~ScrollList() = default;

std::vector<Ref<DisplayObject>> ScrollList::getItems() const {
  std::vector<Ref<DisplayObject>> objects;
  for (const ScrollListItem& item : itemsGroup->built()) objects.push_back(item.object);
  return objects;
}

std::optional<ListPlace> ScrollList::placeOf(const DisplayObject& item) const { return itemsGroup->placeOf(item); }

// --- fingers --------------------------------------------------------------------------------------------------------

/// The finger that came down last moves the list; one that came down elsewhere does nothing to it.
bool ScrollList::touch(TouchEvent& event) {
  const Ref<ScrollList> alive(this);
  if (event.phase == TouchPhase::kBegan) begin(event);
  // The end of a touch that a button in an item took wasn't heard here. The next finger may have the same number.
  if (!hold || hold->finger != event.id || hold->start != Point{event.xStart, event.yStart}) return false;
  if (event.phase == TouchPhase::kBegan || event.phase == TouchPhase::kMoved) {
    if (event.id) app().touches.setFocus(*overlay, *event.id);
    if (event.phase == TouchPhase::kMoved) drag(event);
    return hold && hold->hasMoved;
  }
  const Hold ended = *std::exchange(hold, std::nullopt);
  if (event.id) app().touches.releaseFocus(*event.id);
  release(ended, event);
  return ended.hasMoved;
}

void ScrollList::begin(const TouchEvent& event) {
  inertia.speed = 0;
  const bool wasMoving = hold && hold->hasMoved;
  hold = Hold{.finger = event.id,
              .start = {event.xStart, event.yStart},
              .last = event.*itemsGroup->axis.finger,
              .since = event.time};
  if (wasMoving && !itemsGroup->params.disableFocus) lockOnClosestItem();
}

void ScrollList::drag(const TouchEvent& event) {
  const double finger = event.*itemsGroup->axis.finger;
  const double step = finger - hold->last;
  itemsGroup->lazyLoad(-step);
  if (!hold || (!hold->hasMoved && std::abs(step) <= kMoveSensitivity)) return;
  hold->hasMoved = true;
  hold->last = finger;
  travel.reset();

  const Window window = borders();
  const Bounds content = itemsGroup->filledContent();
  const double start = content.*itemsGroup->axis.start, end = content.*itemsGroup->axis.end;
  const bool passesBorder = step > 0 ? start + step >= window.min : end + step <= window.max;
  if (!passesBorder) itemsGroup->place() += step;
  loseFocus();
}

void ScrollList::release(const Hold& ended, const TouchEvent& event) {
  if (!ended.hasMoved) {
    if (const Ref<DisplayObject> item = itemsGroup->getItemUnderEvent(event)) {
      TouchEvent tap = event;
      dispatchTouch(*item, tap);
    }
    return;
  }
  // One that was taken away is reported far off the screen.
  const double end = event.phase == TouchPhase::kCancelled ? ended.last : event.*itemsGroup->axis.finger;
  const double distance = end - ended.start.*itemsGroup->axis.coordinate, time = event.time - ended.since;
  if (!itemsGroup->params.disableFocus) return swipe(distance, time);
  if (time <= 0) return;
  inertia.speed = distance / (time / 1000) / kThrowDivisor;
  moveInFrames();
}

/// A quick one that has not yet brought another item to the focus point goes on to the next one.
void ScrollList::swipe(double distance, double time) {
  const std::vector<ScrollListItem>& items = itemsGroup->built();
  if (items.empty()) return;
  const std::size_t closest = itemsGroup->getClosestItem(focusPoint());
  const bool isSwipe = time < kTimeSensitivity && std::abs(distance) > kMoveSensitivity;
  if (isSwipe && lastFocus == items[closest].object.get()) {
    const std::size_t next = distance < 0 ? closest + 1 : closest - 1;  // of the first one there is none before
    if (next < items.size()) return focus(items[next], kFocusTime);
  }
  focus(items[closest], kFocusTime);
}

// --- the focus ------------------------------------------------------------------------------------------------------

void ScrollList::focusOnItem(std::size_t number, double time) { focus(itemsGroup->getItemForIndex(number), time); }

void ScrollList::focusOnItem(const DisplayObject& item, double time) {
  if (const ScrollListItem* const found = itemsGroup->find(item)) focus(*found, time);
}

void ScrollList::focus(const ScrollListItem& wanted, double time) {
  const Ref<ScrollList> alive(this);
  const Ref<DisplayObject> item = wanted.object;
  const bool isNew = focusedItem != item.get();
  if (isNew) {
    isFocusOnItsWay = true;
    loseFocus();
    isFocusOnItsWay = false;
  }
  if (isNew && focusedItem) return;  // who heard of that has chosen another one
  const ScrollListItem* const found = itemsGroup->find(*item);
  if (!found) return lockOnClosestItem();  // or removed it
  const double centre = found->centre;
  itemsGroup->loadAll(itemsGroup->place() - (focusPoint() - centre));
  const double place = placeFor(centre), goal = travel ? travel->to : itemsGroup->place();
  if (isNew || goal != place) travelTo(place, time);  // it may have moved while others came and went
  if (!isNew) return;
  focusedItem = item;
  ListFocusEvent event(ListFocusPhase::kGot, *item);
  item->dispatch(event);
}

void ScrollList::loseFocus() {
  const Ref<DisplayObject> item = std::exchange(focusedItem, {}).lock();
  if (!item) return;
  lastFocus = item;
  ListFocusEvent event(ListFocusPhase::kLost, *item);
  item->dispatch(event);
}

void ScrollList::lockOnClosestItem() {
  if (isFocusOnItsWay || (hold && hold->hasMoved)) return;  // until another one has it, or the finger lets go
  if (!itemsGroup->built().empty()) focus(itemsGroup->built()[itemsGroup->getClosestItem(focusPoint())], kFocusTime);
}

double ScrollList::focusPoint() const {
  return itemsGroup->params.orientation == Axis::kX ? itemsGroup->params.centerX : itemsGroup->params.centerY;
}

/// Where the items are while one is at the focus point, or as near to it as the borders allow.
double ScrollList::placeFor(double centre) const {
  const double wanted = focusPoint() - centre;
  if (!itemsGroup->params.disableFocus) return wanted;
  const ScrollAxis& axis = itemsGroup->axis;
  const auto here = [&](double border) { return contentToLocal({border, border}).*axis.coordinate; };
  const Window window = borders();
  const Bounds filled = itemsGroup->filled();
  return std::min(std::max(wanted, here(window.max) - filled.*axis.end), here(window.min) - filled.*axis.start);
}

// --- movement -------------------------------------------------------------------------------------------------------

/// What the content has to fill. A list that doesn't glide freely needs none.
ScrollList::Window ScrollList::borders() const {
  const Params& params = itemsGroup->params;
  const bool isRow = params.orientation == Axis::kX;
  const double point = localToContent({params.centerX, params.centerY}).*itemsGroup->axis.coordinate;
  return {.min = (isRow ? params.leftBorder : params.topBorder).value_or(params.disableFocus ? point : kNowhere),
          .max = (isRow ? params.rightBorder : params.bottomBorder).value_or(params.disableFocus ? point : -kNowhere)};
}

void ScrollList::moveGroup(double distance) {
  if (!itemsGroup->params.disableFocus || distance == 0) return;
  itemsGroup->loadAll(-distance);
  const Window window = borders();
  const Bounds content = itemsGroup->filledContent();
  const double start = content.*itemsGroup->axis.start, end = content.*itemsGroup->axis.end;
  if (window.min <= start && end <= window.max) {  // all of it can be seen
    inertia.speed = 0;
  } else {
    itemsGroup->place() += std::min(std::max(distance, window.max - end), window.min - start);
  }
}

void ScrollList::alignWithMinBorder() {
  const Params& params = itemsGroup->params;
  if (params.orientation == Axis::kX ? params.leftBorder : params.topBorder) itemsGroup->loadAll(-kNowhere);
  const Bounds content = itemsGroup->filledContent();
  align(params.leftBorder.value_or(content.xMin) - content.xMin,
        params.topBorder.value_or(content.yMin) - content.yMin);
}

void ScrollList::alignWithMaxBorder() {
  const Params& params = itemsGroup->params;
  if (params.orientation == Axis::kX ? params.rightBorder : params.bottomBorder) itemsGroup->loadAll(kNowhere);
  const Bounds content = itemsGroup->filledContent();
  align(params.rightBorder.value_or(content.xMax) - content.xMax,
        params.bottomBorder.value_or(content.yMax) - content.yMax);
}

void ScrollList::align(double dx, double dy) {
  travel.reset();
  inertia.speed = 0;
  itemsGroup->translate(dx, dy);
}

void ScrollList::travelTo(double place, double time) {
  inertia.speed = 0;  // it would go on from there
  if (time > 0) {
    travel = Travel{.from = itemsGroup->place(), .to = place, .begin = app().clock.now(), .time = time};
    moveInFrames();
  } else {
    travel.reset();
    itemsGroup->place() = place;
  }
}

// A transition would end half-way when the list is taken off the display. These go on.

void ScrollList::moveInFrames() { app().events.addListener("frame", *this, &ScrollList::enterFrame); }

void ScrollList::enterFrame(const FrameEvent& frame) {
  if (travel) {
    const auto& [from, to, begin, time] = *travel;
    const bool hasArrived = frame.time >= begin + time;
    itemsGroup->place() = hasArrived ? to : Easing::kLinear(frame.time - begin, time, from, to - from);
    if (hasArrived) travel.reset();
  }
  itemsGroup->slide(frame.time);
  if (!itemsGroup->isSliding() && std::exchange(locksWhenArranged, false)) lockOnClosestItem();
  if (inertia.isOver()) inertia.speed = 0;
  moveGroup(inertia.speed);
  inertia.slowDown();
  const bool isAtRest = !travel && !itemsGroup->isSliding() && inertia.speed == 0;
  if (isAtRest || isDestroyed()) app().events.removeListener("frame", *this, &ScrollList::enterFrame);
}

void ScrollList::comeToRest() {
  if (isDestroyed()) return;
  const bool wasDragged = hold && hold->hasMoved;
  hold.reset();
  app().touches.releaseFocusOf(*overlay);
  inertia.speed = 0;
  const std::vector<Ref<DisplayObject>> lastOnes = leaving;
  for (const Ref<DisplayObject>& item : lastOnes) takeOut(*item, false);
  itemsGroup->arrange();
  if (std::exchange(locksWhenArranged, false) || (wasDragged && !itemsGroup->params.disableFocus)) lockOnClosestItem();
  if (travel) travelTo(travel->to, 0);
}

// --- items that come and go -----------------------------------------------------------------------------------------

void ScrollList::addItemToList(ListPlace place, const Ref<DisplayObject>& item, bool animated) {
  itemsGroup->add(place, item, animated);
  if (animated) moveInFrames();
  if (!itemsGroup->params.disableFocus) focusOnItem(*item);
}

void ScrollList::removeItemFromList(ListPlace place, bool animated, const RemoveAnimation& animation) {
  const ScrollListItem* const found = itemsGroup->itemAt(place);
  if (!found) return itemsGroup->removeUnbuilt(place);
  const Ref<DisplayObject> item = found->object;
  if (std::ranges::find(leaving, item) != leaving.end()) return;
  if (focusedItem == item.get()) focusedItem = {};
  if (!animated) return takeOut(*item, false);

  leaving.push_back(item);
  const auto onComplete = [list = Weak<ScrollList>(this), item] {
    if (const Ref<ScrollList> there = list.lock()) there->takeOut(*item, true);
  };
  if (animation) return animation(*item, onComplete);
  transitionTo(*item, {.xScale = 0, .yScale = 0, .time = kShrinkTime});
  startTimer(kShrinkTime, onComplete);
}

void ScrollList::takeOut(const DisplayObject& item, bool animated) {
  std::erase_if(leaving, [&](const Ref<DisplayObject>& one) { return one.get() == &item; });
  if (focusedItem == &item) focusedItem = {};
  if (!itemsGroup->remove(item, animated)) return;
  locksWhenArranged = itemsGroup->isSliding();
  locksWhenArranged ? moveInFrames() : lockOnClosestItem();
}

// --- the module -----------------------------------------------------------------------------------------------------

Ref<ScrollList> ScrollLists::newHorizontalScrollList(ScrollListParams params) const {
  params.orientation = Axis::kX;
  return make<ScrollList>(std::move(params));
}

Ref<ScrollList> ScrollLists::newVerticalScrollList(ScrollListParams params) const {
  params.orientation = Axis::kY;
  return make<ScrollList>(std::move(params));
}
