#pragma once

#include <algorithm>
#include <optional>

#include "Callback.h"
#include "EnumNames.h"
#include "Group.h"
#include "Handle.h"
#include "ScrollBar.h"
#include "Touches.h"
#include "Transitions.h"

enum class ScrollDirection { kUp, kDown, kLeft, kRight };
inline constexpr const char* kScrollDirectionNames[] = {"up", "down", "left", "right"};
constexpr Names<ScrollDirection> namesOf(ScrollDirection) { return kScrollDirectionNames; }

/// What those who listen to a scroll view hear: each touch that reaches it, and each time that content comes to a limit
/// by itself. The latter is of phase `kNone`.
struct ScrollEvent : TouchEvent {
  ScrollEvent() = default;
  explicit ScrollEvent(const TouchEvent& touch) : TouchEvent(touch) {}

  std::optional<ScrollDirection> direction{};  ///< in which the content moves
  bool limitReached = false;
};

/// How all scroll views behave. Each new one sets it anew.
struct ScrollSettings {
  double scrollStopThreshold = 250;  ///< milliseconds; a finger that stays longer does not throw the content
  bool isBounceEnabled = true;       ///< whether content can be pulled beyond its limits, and comes back
  bool autoHideScrollBar = true;
  bool hideScrollBar = false;
  ScrollBarOptions scrollBarOptions{};
};
inline constexpr Handle<ScrollSettings> widget_momentumScrolling{
    "qvenginelibrary.widgetLibrary.widget_momentumScrolling"};

/// Content that follows a finger, along one axis as soon as the finger shows which. It glides on when it is thrown, and
/// comes back when it has gone too far.
class MomentumScrolling : public Group {
 public:
  /// One of the two ways in which it moves.
  struct Axis {
    // What belongs to it of a display object, a touch and a transition.
    double DisplayObject::*place;
    double TouchEvent::*finger;
    std::optional<double> TransitionParams::*aim;
    ScrollDirection towardsEnd, towardsStart;

    double viewSize = 0;    ///< of what can be seen at once
    double scrollSize = 0;  ///< of all that can be scrolled into the view
    double paddingBefore = 0, paddingAfter = 0;
    bool isDisabled = false;

    // Of the movement that is under way.
    double lastFinger = 0, lastPlace = 0;
    Ref<Transition> wayBack{};  ///< from beyond a limit

    void setUp(double view, double scrolled, double before, double after) {
      viewSize = view;
      scrollSize = std::max(scrolled, view);
      paddingBefore = before;
      paddingAfter = after;
    }
    double lowest() const { return viewSize - scrollSize - paddingAfter; }
    double highest() const { return paddingBefore; }
    /// In which direction the content has gone too far, if it has.
    std::optional<ScrollDirection> limitPassed(double at) const;
  };
  Axis horizontal{&DisplayObject::x, &TouchEvent::x, &TransitionParams::x, ScrollDirection::kLeft,
                  ScrollDirection::kRight};
  Axis vertical{&DisplayObject::y, &TouchEvent::y, &TransitionParams::y, ScrollDirection::kUp, ScrollDirection::kDown};

  double friction = 0.972;   ///< what a frame leaves of its speed
  double maxVelocity = 1.5;  ///< units per millisecond
  Callback<ScrollEvent&> onLimit;

  void touch(const TouchEvent& event);
  /// Once in each frame.
  void update(double now);
  /// Brings it to rest where it is. A finger that holds it can still move it, but not throw it.
  void stop();
  /// Takes it away from the finger, as if that had been lifted after a rest.
  void letGo();

  /// In which the finger moves it.
  std::optional<ScrollDirection> direction() const { return dragDirection; }
  /// From where a finger has clearly moved until the content comes to rest.
  bool isScrolling() const { return scrolling; }
  double heldSince = 0;  ///< when the finger came down

 private:
  void begin(const TouchEvent& event);
  void drag(const TouchEvent& event);
  void chooseAxis(const TouchEvent& event);
  void release(const TouchEvent& event);
  void glide(double now);
  void measureVelocity(double now);
  std::optional<ScrollDirection> snapBack(Axis& axis);
  double capped(double speed) const { return std::clamp(speed, -maxVelocity, maxVelocity); }

  Axis* chosen = nullptr;  // absent until the finger has shown it
  bool isHeld = false, isMeasuring = false, isGliding = false, scrolling = false;
  double velocity = 0;  // units per millisecond
  double lastStep = 0;
  double lastGlide = 0, lastMeasure = 0;  // when they were
  std::optional<ScrollDirection> dragDirection;
};
