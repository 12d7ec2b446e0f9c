#pragma once

#include <functional>
#include <optional>

#include "Callback.h"
#include "Group.h"
#include "Handle.h"
#include "Shapes.h"
#include "Touches.h"

/// How a button shows its touches. Each hook gets the touch, whose `target` is the button.
struct ButtonGraphics {
  Callback<TouchEvent&> pressing{}, releasing{};  ///< the way into the looks below; absent shows them at once
  Callback<TouchEvent&> pressed{}, released{};    ///< the steady looks

  void press(TouchEvent& event) const { (pressing ? pressing : pressed)(event); }
  void release(TouchEvent& event) const { (releasing ? releasing : released)(event); }
};

/// What a button does at each moment of a touch, which it hears as the hooks do.
struct ButtonAction {
  Callback<TouchEvent&> onPress{};             ///< it begins on the button
  Callback<TouchEvent&> onDrag{};              ///< it moves on, without crossing the edge
  Callback<TouchEvent&> onCrossToInBounds{};   ///< it comes back, or comes from elsewhere
  Callback<TouchEvent&> onCrossToOutBounds{};  ///< it leaves the button, which still follows it
  Callback<TouchEvent&> onReleaseInBounds{}, onReleaseOutBounds{};
  Callback<TouchEvent&> onCancel{};
  /// Each event, after the others. Answers whether what lies beneath is kept from it; absent keeps it.
  std::function<bool(TouchEvent&)> onEvent{};
};

struct ButtonConfig {
  double width = 0, height = 0;  ///< of what can be touched, around the button's origin
  bool isSlidOnto = true;        ///< a finger that came down elsewhere presses it too
  ButtonGraphics graphics{};
  ButtonAction action{};
};

/// Makes a group a button: a member of it, which follows one finger at a time and calls what the configuration says.
/// As long as the finger is down, the back key does nothing.
///
///     class Star : public Group {
///       ButtonConfig config{.width = 44, .height = 44, .action = {.onReleaseInBounds = [this] { vote(); }}};
///       ButtonTouch qvbutton{*this, config};
///     };
class ButtonTouch {
 public:
  /// The configuration belongs to the group too, and may change at any time; a new size wants a `setupInteraction`.
  ButtonTouch(Group& button, const ButtonConfig& config);
  ButtonTouch(const ButtonTouch&) = delete;

  /// Makes the touched area anew, above all that is in the group by now. A touch on the old one is forgotten.
  void setupInteraction();
  /// An inactive button looks the same and lets touches through.
  void setActive(bool active);
  /// Whether a place of the content area lies on the button.
  bool isInBounds(double x, double y) const;
  /// Whether the finger that it follows is on the button; nothing while it follows none.
  std::optional<bool> getTouchState() const { return touchIsInBounds; }
  /// As if the system had taken the finger away.
  void cancelTouch(TouchEvent event = {TouchPhase::kCancelled, {}});
  /// Moves the touched area within the button.
  void setTouchAreaPosition(double x, double y);

 private:
  bool touch(TouchEvent event);
  void begin(TouchEvent& event);
  void move(TouchEvent& event);
  void end(TouchEvent& event);
  void letGo();
  void show(bool isPressed, TouchEvent& event);
  void tell(const Callback<TouchEvent&>& action, TouchEvent& event);

  Group& button;
  const ButtonConfig& config;
  /// The group alone owns it. It also stands for the button where that locks the back key, so that no lock outlives it.
  Weak<Rect> touchArea;
  bool isActive = true;
  bool isHeld = false;
  std::optional<TouchId> touchID;  ///< absent of a touch without one
  std::optional<bool> touchIsInBounds;
};

struct ButtonSettings {
  bool debug = false;  ///< shows the touched areas of the buttons that are made from now on
};
inline constexpr Handle<ButtonSettings> QVButton{"qvenginelibrary.QVWidget.Core.QVButton"};
