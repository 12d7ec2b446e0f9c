#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Callback.h"
#include "QVText.h"
#include "StateKey.h"
#include "StyleSheet.h"
#include "Widget.h"

class ButtonFace;
class StateButton;
class WidgetButton;

/// A touch as a button passes it on. Its `target` is the button.
struct ButtonEvent : TouchEvent {
  ButtonEvent(const TouchEvent& touch, WidgetButton& touched, bool isWithin);

  WidgetButton& button;
  bool withinBounds;  ///< whether the finger is on the button
};

/// What stands on a button besides its label. The button takes the groups over.
struct ButtonExtraContent {
  struct Part {
    Ref<Group> group{};
    double xOffset = 0, yOffset = 0;
  };
  Part default_{};
  std::optional<Part> over{};           ///< takes its place while the button is pressed
  std::optional<std::size_t> zIndex{};  ///< 1 is the bottom; absent is on top
};

/// A push button. It lies by the centre of its picture, looks pressed while the finger that came down on it is on it,
/// and keeps every touch from what lies beneath.
class WidgetButton : public Group, public Widget {
 public:
  /// What it says and does, whatever its style.
  struct Params {
    std::string label{};
    std::string id = "widget_button";
    std::optional<ButtonExtraContent> extraContent{};
    Callback<ButtonEvent&> onPress{};
    Callback<ButtonEvent&> onRelease{};  ///< only when the finger is lifted on the button
    Callback<ButtonEvent&> onDrag{};     ///< each move of a finger that came down on the button
    /// Every phase of every touch, in place of the others. It must stand alone; a release beside the button is
    /// `kCancelled`.
    Callback<ButtonEvent&> onEvent{};
  };

  WidgetButton(const ButtonStyle& style, Params params);
  explicit WidgetButton(const ButtonStyle& look) : WidgetButton(look, Params()) {}
  ~WidgetButton() override;

  const std::string& getLabel() const { return text->text(); }
  void setLabel(const std::string& label);
  /// A disabled button looks the same, but does nothing.
  void setEnabled(bool enabled) { isEnabled = enabled; }
  /// Tints its picture, not the label.
  void setFillColor(const Colour& colour);
  void setStrokeColor(const Colour& colour);
  void loseFocus() override;
  bool isPressed() const { return pressed; }
  bool isSilent = false;  ///< calls none of its callbacks

  /// Of a button that stands for a state.
  StateKey state{};
  Weak<StateButton> stateButton{};

  /// Of its picture. A label or extra content may reach beyond it.
  double width() const override;
  double height() const override;
  const char* kindName() const override { return "button"; }
  /// Its id, if it has one of its own: scripts tap it by that.
  std::string label() const override;
  Transform transform() const override;

 private:
  void addExtraContent(const ButtonExtraContent& extra);
  void placeLabel();
  void show(bool asPressed);

  bool isUnder(Point finger) const;
  bool touch(const TouchEvent& touch);
  void press(ButtonEvent& event);
  void follow(ButtonEvent& event);
  void release(ButtonEvent& event);
  void tell(const Callback<ButtonEvent&>& callback, ButtonEvent& event);

  const ButtonStyle style;
  Params content;
  const Ref<TextObject> text;
  std::unique_ptr<ButtonFace> face;  // absent when the label is all there is
  bool isEnabled;
  bool pressed = false;
  bool isHeld = false;  // by a finger, wherever that is
};
