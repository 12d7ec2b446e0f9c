#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Callback.h"
#include "EnumNames.h"
#include "Handle.h"
#include "LivingGroup.h"
#include "QVScreenDimensions.h"
#include "ScrollAxis.h"
#include "Shapes.h"

struct ScrollListItem;
class ScrollListItems;

/// Where an item is: its number in its section, both from 1. A list without sections is one section.
struct ListPlace {
  ListPlace(std::size_t index, std::size_t section = 1) : index(index), section(section) {}
  std::size_t index, section;
  bool operator==(const ListPlace&) const = default;
};

struct ScrollListParams {
  Axis orientation = Axis::kY;
  std::size_t numItems = 0;  ///< or of sections, where there are some
  /// Builds an item, which is drawn around its own origin.
  std::function<Ref<DisplayObject>(ListPlace)> itemCallback{};
  double centerX = ::centerX, centerY = ::centerY;  ///< the focus point
  std::size_t initialFocus = 1;
  bool disableFocus = false;        ///< the list glides freely, and no item has to come to the focus point
  double xOffset = 0, yOffset = 0;  ///< left free in front of each item, along the list
  /// How far its ends can come, in content units. Without them, the ends of a list that glides freely stop at the focus
  /// point.
  std::optional<double> leftBorder{}, rightBorder{}, topBorder{}, bottomBorder{};
  std::string scrollMaskFile{};  ///< hides what lies beside it; its middle is the focus point
  bool disableLazy = false;      ///< builds all items at once. Only such a list has sections:
  std::function<Ref<DisplayObject>(std::size_t section)> sectionHeaderCallback{};
  std::function<std::size_t(std::size_t section)> sectionSizeCallback{};
  double headerPreviousOffSet = 0, headerNextOffSet = 0;  ///< left free before and behind a header
};

enum class ListFocusPhase { kGot, kLost };
inline constexpr const char* kListFocusPhaseNames[] = {"got", "lost"};
constexpr Names<ListFocusPhase> namesOf(ListFocusPhase) { return kListFocusPhaseNames; }

/// Sent to an item that is to come to the focus point, and when it leaves that.
struct ListFocusEvent : Event {
  ListFocusEvent(ListFocusPhase phase, DisplayObject& item) : Event("focus"), phase(phase), target(&item) {}
  ListFocusPhase phase;
  DisplayObject* target;
};

/// A row or a column of items that follows a finger. One of them has the focus and lies at the focus point; a swipe
/// hands the focus on to its neighbour. With `disableFocus` the list glides on when it is thrown.
///
///     auto levels = insert(make<ScrollList>({.orientation = Axis::kX,
///                                            .numItems = 75,
///                                            .itemCallback = [](ListPlace level) { return newCard(level.index); },
///                                            .xOffset = 10}));
///     levels->focusOnItem(12, ScrollList::kFocusTime);
///
/// A tap reaches the item as the "touch" event that ended it, the focus as "focus" (`ListFocusEvent`).
///
/// Items are built as they come near the screen, and stay from then on. `itemCallback` is asked by the numbers that
/// hold at that time, so whatever it builds from has to know of an item before `addItemToList` does, and until it is
/// gone: one that leaves with an animation is counted to its end.
class ScrollList : public LivingGroup {
 public:
  using Params = ScrollListParams;
  explicit ScrollList(Params params);
  ~ScrollList() override;

  static constexpr double kFocusTime = 100;  ///< milliseconds that an item usually takes to the focus point

  /// Brings an item there, by its number in the whole list or by itself.
  void focusOnItem(std::size_t number, double time = 0);
  void focusOnItem(const DisplayObject& item, double time = 0);
  /// Nothing while a finger moves the list.
  Ref<DisplayObject> getFocusedItem() const { return focusedItem.lock(); }
  /// Those that are built, in their order.
  std::vector<Ref<DisplayObject>> getItems() const;
  std::optional<ListPlace> placeOf(const DisplayObject& item) const;

  /// Moves a list that glides freely, as far as its borders allow.
  void moveGroup(double distance);
  /// Puts its beginning, or its end, on those borders that it has.
  void alignWithMinBorder();
  void alignWithMaxBorder();

  /// The item gets the focus, unless the list glides freely.
  void addItemToList(ListPlace place, const Ref<DisplayObject>& item, bool animated = false);
  /// Makes an item disappear, and calls back when that is done.
  using RemoveAnimation = std::function<void(DisplayObject& item, Callback<> onComplete)>;
  /// Destroys the item. Without another animation it shrinks before.
  void removeItemFromList(ListPlace place, bool animated = false, const RemoveAnimation& animation = {});

  const Ref<ScrollListItems> itemsGroup;  ///< what moves
  /// Lies over the items and takes the touches. What takes them first, such as a button in an item, can hand one on
  /// that means to scroll: `delegateTouchToNewTarget(event, *list->overlay)`.
  const Ref<Rect> overlay;

 protected:
  void onPause() override { comeToRest(); }
  void onStop() override { comeToRest(); }

 private:
  /// The finger that holds the list.
  struct Hold {
    std::optional<TouchId> finger;
    Point start;
    double last;  // along the list
    double since;
    bool hasMoved = false;
  };
  /// On the way to an item.
  struct Travel {
    double from, to;
    double begin, time;
  };
  struct Window {
    double min, max;  // along the list, in content units
  };

  bool touch(TouchEvent& event);
  void begin(const TouchEvent& event);
  void drag(const TouchEvent& event);
  void release(const Hold& ended, const TouchEvent& event);
  void swipe(double distance, double time);

  void focus(const ScrollListItem& item, double time);
  void loseFocus();
  void lockOnClosestItem();
  double focusPoint() const;
  double placeFor(double centre) const;

  Window borders() const;
  void align(double dx, double dy);
  void travelTo(double place, double time);
  void moveInFrames();
  void enterFrame(const FrameEvent& frame);
  void comeToRest();
  void takeOut(const DisplayObject& item, bool animated);

  std::optional<Hold> hold;
  Weak<DisplayObject> focusedItem, lastFocus;
  bool isFocusOnItsWay = false;  // while the last one hears that it has lost it
  std::optional<Travel> travel;
  ScrollInertia inertia{.slowest = 0.2};    // units per frame
  std::vector<Ref<DisplayObject>> leaving;  // while their animations run
  bool locksWhenArranged = false;
};

/// Makes scroll lists.
class ScrollLists : public Counted {
 public:
  Ref<ScrollList> newHorizontalScrollList(ScrollListParams params) const;
  Ref<ScrollList> newVerticalScrollList(ScrollListParams params) const;
};

inline constexpr Handle<ScrollLists> QVScrollList{"qvenginelibrary.QVScrollList"};
