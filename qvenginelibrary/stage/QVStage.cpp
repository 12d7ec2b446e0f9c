#include "QVStage.h"

#include <algorithm>

#include "QVMath.h"
#include "QVTable.h"

QVStage::QVStage(Params params)
    : group(std::move(params.group)), addItemParamsToBuffer(std::move(params.addItemParamsToBuffer)) {
  check(group != nullptr, "a stage needs a group");
  setConfiguration(params.configuration);
}

void QVStage::setConfiguration(const Configuration& wanted) {
  clearBuffer();
  merge(shouldAddItemOnUpdate, wanted.shouldAddItemOnUpdate);
  merge(minimumBufferSize, wanted.minimumBufferSize);
  merge(insertFrame.xMin, wanted.stageOffsetLeft);
  merge(insertFrame.yMin, wanted.stageOffsetTop);
  merge(insertFrame.xMax, wanted.stageOffsetRight);
  merge(insertFrame.yMax, wanted.stageOffsetBottom);
  merge(exitEdges.left, wanted.stageExitOffsetLeft);
  merge(exitEdges.top, wanted.stageExitOffsetTop);
  merge(exitEdges.right, wanted.stageExitOffsetRight);
  merge(exitEdges.bottom, wanted.stageExitOffsetBottom);
  updateBuffer();
}

void QVStage::update(std::optional<int> newTick) {
  if (group->isDestroyed()) return;
  const Ref<QVStage> alive(this);  // whoever hears of an item may let go of the stage
  tick = newTick.value_or(tick + 1);

  removeItemsFromStage(std::exchange(itemsToRemove, {}));
  for (std::size_t i = 0; i < liveItems.size();) {
    const Ref<DisplayObject> item = liveItems[i];
    if (shouldRemoveItem(*item)) removeItemFromStage(item);
    if (i < liveItems.size() && liveItems[i] == item) ++i;
  }

  updateBuffer();
  std::size_t waiting = bufferSize();  // what is added meanwhile waits for the next update
  for (std::size_t i = 0; i < itemParamsBuffer.size() && waiting > 0; --waiting) {
    if (shouldAddItemOnUpdate && shouldInsertItemWithParams(itemParamsBuffer[i])) {
      addItemToStage(takeFromBuffer(i));
    } else if (shouldRemoveItemParams(itemParamsBuffer[i])) {
      takeFromBuffer(i);
    } else {
      ++i;
    }
  }
}

void QVStage::finish() {
  const Ref<QVStage> alive(this);
  if (onFinish) onFinish();
  removeAllItemsFromStage();
}

// --- what waits ------------------------------------------------------------------------------------------------------

void QVStage::updateBuffer() {
  if (itemParamsBuffer.size() >= minimumBufferSize) return;
  dispatchStageEvent({*this, StagePhase::kLowBuffer});
  if (addItemParamsToBuffer) addItemParamsToBuffer(*this);
}

QVStage::ItemParams QVStage::takeFromBuffer(std::size_t index) {
  ItemParams taken = std::move(itemParamsBuffer[index]);
  itemParamsBuffer.erase(itemParamsBuffer.begin() + static_cast<std::ptrdiff_t>(index));
  return taken;
}

void QVStage::removeParamsFromBuffer(std::size_t position) {
  if (position >= 1 && position <= bufferSize()) takeFromBuffer(bufferSize() - position);
}
void QVStage::addItemFromBuffer(std::size_t position) {
  if (position >= 1 && position <= bufferSize()) addItemToStage(takeFromBuffer(bufferSize() - position));
}

bool QVStage::shouldInsertItemWithParams(ItemParams& params) const {
  const bool isNear = rectIsInFrame(getItemParamsRect(params));
  if (!isNear || !params.triggerTick) return isNear;
  if (!params.startingTick) params.startingTick = tick;
  return tick - *params.startingTick >= *params.triggerTick;
}

bool QVStage::shouldRemoveItemParams(const ItemParams& params) const {
  return params.isRemovable && rectIsOutOfFrame(getItemParamsRect(params));
}

// --- what is there ---------------------------------------------------------------------------------------------------

Ref<DisplayObject> QVStage::addItem(const ItemParams& params) {
  const Ref<DisplayObject> item = params.newItem();
  if (item && item->parent() != group.get()) group->insert(item);
  return item;
}

void QVStage::addItemToStage(const ItemParams& params) {
  const Ref<DisplayObject> item = addItem(params);
  if (!item) return;
  liveItems.push_back(item);
  dispatchStageEvent({*this, StagePhase::kAdd, item});
}

void QVStage::removeItemFromStage(const Ref<DisplayObject>& listed) {
  const Ref<DisplayObject> item = listed;  // it may be one of the list
  const auto isIn = [&](const auto& items) { return std::ranges::find(items, item) != items.end(); };
  if (!isIn(liveItems) || isIn(leavingItems)) return;  // whoever hears that it leaves may finish the stage
  const Ref<QVStage> alive(this);
  leavingItems.push_back(item);
  dispatchStageEvent({*this, StagePhase::kRemove, item});
  std::erase(leavingItems, item);
  std::erase(liveItems, item);
  removeItem(*item);
  dispatchStageEvent({*this, StagePhase::kDidRemove, item});
}

void QVStage::removeItemsFromStage(const std::vector<Ref<DisplayObject>>& list) {
  for (auto item = list.rbegin(); item != list.rend(); ++item) removeItemFromStage(*item);
}

void QVStage::removeAllItemsFromStage() {
  for (const Ref<DisplayObject>& item : std::vector(liveItems)) removeItemFromStage(item);
  liveItems.clear();
  itemsToRemove.clear();
  clearBuffer();
}

void QVStage::dispatchStageEvent(StageEvent event) {
  const Ref<QVStage> alive(this);
  group->dispatch(event);
  app().events.dispatch(event);
}

// --- where it looks --------------------------------------------------------------------------------------------------

Bounds QVStage::getRemoveFrameAbsolute() const {
  return {exitEdges.left.value_or(insertFrame.xMin), exitEdges.top.value_or(insertFrame.yMin),
          exitEdges.right.value_or(insertFrame.xMax), exitEdges.bottom.value_or(insertFrame.yMax)};
}

Bounds QVStage::toLocal(const Bounds& rect) const {
  const Point first = group->contentToLocal({rect.xMin, rect.yMin}),
              last = group->contentToLocal({rect.xMax, rect.yMax});
  return {first.x, first.y, last.x, last.y};
}

Bounds QVStage::getItemParamsRect(const ItemParams& params) const {
  const double left = params.triggerX - params.triggerWidth / 2, top = params.triggerY - params.triggerHeight / 2;
  const Transform toContent = group->contentTransform();
  const Point first = toContent.apply(Point{left, top});
  const Point last = toContent.apply(Point{left + params.triggerWidth, top + params.triggerHeight});
  return {first.x, first.y, last.x, last.y};
}

bool QVStage::rectIsInFrame(const Bounds& rect) const { return rectIntersectsRect(rect, getInsertFrameAbsolute()); }
bool QVStage::rectIsOutOfFrame(const Bounds& rect) const {
  return !rectIntersectsRect(rect, getRemoveFrameAbsolute()) && !rectIsInFrame(rect);
}
