#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Group.h"
#include "QVScreenDimensions.h"

class QVStage;

enum class StagePhase { kAdd, kRemove, kDidRemove, kLowBuffer };

/// Tells of each item that comes and goes: first the listeners of the stage's group, then those of the program. An item
/// that is about to be removed still stands where it was.
struct StageEvent : Event {
  StageEvent(QVStage& stage, StagePhase now, Ref<DisplayObject> concerned = {})
      : Event("stage"), target(stage), phase(now), item(std::move(concerned)) {}

  QVStage& target;
  StagePhase phase;
  Ref<DisplayObject> item;
};

/// Makes the items of a group when they come near the screen, and ends them when they have left it, while the group
/// moves. So a world may be larger than the memory. Whoever moves the group calls `update`.
///
///     auto stage = make<QVStage>({.group = world});
///     stage->addParamsToBuffer({.triggerX = 900, .newItem = [] { return make<Tree>(); }});
class QVStage : public Counted {
 public:
  /// An item that there may be, and the rectangle in the group that makes it come.
  struct ItemParams {
    double triggerX = 0, triggerY = 0;  ///< its middle
    double triggerWidth = 0, triggerHeight = 0;
    std::optional<int> triggerTick{};   ///< updates to wait since it was first near the screen
    std::optional<int> startingTick{};  ///< when that was; written by the stage
    bool isRemovable = false;           ///< forgotten when it is not near the screen
    std::function<Ref<DisplayObject>()> newItem{};
  };

  /// What is absent stays as it was.
  struct Configuration {
    std::optional<bool> shouldAddItemOnUpdate{};     ///< at first true
    std::optional<std::size_t> minimumBufferSize{};  ///< with fewer in the buffer, more are asked for; at first 0
    /// What counts as near the screen, in content units; at first 30 beyond its edges.
    std::optional<double> stageOffsetLeft{}, stageOffsetRight{}, stageOffsetTop{}, stageOffsetBottom{};
    /// Items leave beyond these, but never while they are near the screen.
    std::optional<double> stageExitOffsetLeft{}, stageExitOffsetRight{}, stageExitOffsetTop{}, stageExitOffsetBottom{};
  };

  struct Params {
    Ref<Group> group{};
    Configuration configuration{};
    std::function<void(QVStage&)> addItemParamsToBuffer{};  ///< fills the buffer when it runs low
  };

  explicit QVStage(Params params);

  /// One step: what has left goes, what has come near is made.
  virtual void update(std::optional<int> tick = {});
  void init() { update(); }
  /// Removes everything. The stage can be filled again.
  void finish();
  /// Empties the buffer, and keeps the items.
  void setConfiguration(const Configuration& wanted);

  // --- what waits ---
  // Positions count from 1, the newest.

  void addParamsToBuffer(ItemParams params) { itemParamsBuffer.push_back(std::move(params)); }
  void removeParamsFromBuffer(std::size_t position);
  void clearBuffer() { itemParamsBuffer.clear(); }
  std::size_t bufferSize() const { return itemParamsBuffer.size(); }
  void updateBuffer();
  void addItemFromBuffer(std::size_t position);

  // --- what is there ---

  void addItemToStage(const ItemParams& params);
  /// Does nothing when it is not there.
  void removeItemFromStage(const Ref<DisplayObject>& item);
  void removeItemsFromStage(const std::vector<Ref<DisplayObject>>& list);
  void removeAllItemsFromStage();
  void removeItemOnUpdate(const Ref<DisplayObject>& item) { itemsToRemove.push_back(item); }
  /// The oldest first.
  const std::vector<Ref<DisplayObject>>& items() const { return liveItems; }
  Ref<DisplayObject> firstItem() const { return liveItems.empty() ? nullptr : liveItems.front(); }
  Ref<DisplayObject> lastItem() const { return liveItems.empty() ? nullptr : liveItems.back(); }

  // --- where it looks ---

  const Bounds& getInsertFrameAbsolute() const { return insertFrame; }
  Bounds getRemoveFrameAbsolute() const;
  // Both frames as the group measures them.
  Bounds getInsertFrame() const { return toLocal(getInsertFrameAbsolute()); }
  Bounds getRemoveFrame() const { return toLocal(getRemoveFrameAbsolute()); }
  /// The origin of the content area in the group.
  Point getStageOffset() const { return group->contentToLocal({0, 0}); }
  Bounds getItemParamsRect(const ItemParams& params) const;
  bool rectIsInFrame(const Bounds& rect) const;
  bool rectIsOutOfFrame(const Bounds& rect) const;

  const Ref<Group> group;
  int tick = 0;
  std::function<void()> onFinish{};

 protected:
  /// Makes the item and puts it on top of the group, unless it has a place there already.
  virtual Ref<DisplayObject> addItem(const ItemParams& params);
  virtual void removeItem(DisplayObject& item) { item.destroy(); }
  virtual bool shouldInsertItemWithParams(ItemParams& params) const;
  virtual bool shouldRemoveItemParams(const ItemParams& params) const;
  virtual bool shouldRemoveItem(const DisplayObject& item) const { return rectIsOutOfFrame(item.contentBounds()); }

 private:
  ItemParams takeFromBuffer(std::size_t index);
  Bounds toLocal(const Bounds& rect) const;
  void dispatchStageEvent(StageEvent event);

  bool shouldAddItemOnUpdate = true;
  std::size_t minimumBufferSize = 0;
  Bounds insertFrame{screenLeft - 30, screenTop - 30, screenRight + 30, screenBottom + 30};
  struct {
    std::optional<double> left, top, right, bottom;
  } exitEdges;  // absent ones are those of the insert frame
  const std::function<void(QVStage&)> addItemParamsToBuffer;
  std::vector<ItemParams> itemParamsBuffer;  // the newest last, as in the next two
  std::vector<Ref<DisplayObject>> liveItems, leavingItems, itemsToRemove;
};
