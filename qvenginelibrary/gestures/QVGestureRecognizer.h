#pragma once

#include <cstddef>
#include <map>
#include <optional>
#include <set>

#include "Callback.h"
#include "EnumNames.h"
#include "Group.h"
#include "Touches.h"

/// What fingers can draw. "Upper" and "Up" lead to the top of the screen.
enum class Gesture {
  kGestureTap,
  kGestureSwipeLeft,
  kGestureSwipeUpperLeft,
  kGestureSwipeUpperRight,
  kGestureSwipeBottomLeft,
  kGestureSwipeBottomRight,
  kGestureSwipeRight,
  kGestureSwipeDown,
  kGestureSwipeUp,
};
inline constexpr const char* kGestureNames[] = {
    "kTap",        "kSwipeLeft", "kSwipeUpperLeft", "kSwipeUpperRight", "kSwipeBottomLeft", "kSwipeBottomRight",
    "kSwipeRight", "kSwipeDown", "kSwipeUp"};
constexpr Names<Gesture> namesOf(Gesture) { return kGestureNames; }

/// For games that send gestures on as events.
inline constexpr const char* kGestureEvent = "gesture";

/// The last that was heard of a finger, and what it has drawn so far.
struct GestureTouch : TouchEvent {
  GestureTouch(const TouchEvent& touch, std::optional<Gesture> drawn) : TouchEvent(touch), gesture(drawn) {}
  std::optional<Gesture> gesture;
};
using GestureTouches = std::map<TouchId, GestureTouch>;

/// Tells what one or more fingers draw, once all of them draw the same: a swipe as soon as it is long enough, a tap
/// when the last finger lifts.
///
///     gestures = make<QVGestureRecognizer>({.group = board.get(), .parentGroup = this, .callback = ...});
///     gestures->start();
///
/// While fingers are down the parent group gets all touches of the program. It ends with whoever holds it.
class QVGestureRecognizer : public Counted {
 public:
  struct Params {
    DisplayObject* group = nullptr;        ///< gestures begin less than its width and height away from its origin
    DisplayObject* parentGroup = nullptr;  ///< whose touches are watched
    double minHorizontalDeltaForSwipe = 30;
    double verticalLimitForHorizontalSwipe = 20;  ///< how far a swipe to the left or right may stray
    double minVerticaDeltaForSwipe = 30;
    double horizontalLimitForVerticalSwipe = 20;
    double deltaLimitForTap = 10;
    Callback<Gesture, std::size_t, const GestureTouches&> callback{};  ///< told how many fingers have drawn it
  };
  explicit QVGestureRecognizer(Params params);

  /// Lets the program hear several fingers.
  void start();
  /// Drops what is being drawn.
  void stop(bool keepMultiTouchEnabled = false);

 protected:
  ~QVGestureRecognizer() override;

 private:
  bool touchEventListener(const TouchEvent& event);
  void begin(const TouchEvent& event);
  void end(const TouchEvent& event);
  void record(const TouchEvent& event, std::optional<Gesture> gesture);
  std::optional<Gesture> swipeOf(const TouchEvent& event) const;
  void analiseGestures();
  std::optional<Gesture> commonGesture() const;
  void resetRecognitionIfNeeded();

  const Params params;
  const Weak<DisplayObject> group, parentGroup;
  GestureTouches touches;
  std::set<TouchId> touchIDs;  // of the fingers that are down
  bool startRecognizing = false;
  bool isListening = false;
};
