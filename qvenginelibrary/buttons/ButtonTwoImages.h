#pragma once

#include <optional>
#include <string>
#include <variant>

#include "QVButton.h"
#include "QVText.h"

/// A picture file, or a display object that is there already.
using PictureSource = std::variant<std::string, Ref<DisplayObject>>;

/// A colour as everything takes it that needs no style: its parts go from 0 to 255.
struct ByteColour {
  double r = 255, g = 255, b = 255, a = 255;
  constexpr operator Colour() const { return {r / 255, g / 255, b / 255, a / 255}; }
};

/// A button that needs no style: a picture, one for the pressed button, and a label on them. While it is selected, the
/// two pictures change their places.
///
///     insert(make<ButtonTwoImages>({.defaultSrc = "off.png", .overSrc = "on.png", .onRelease = [this] { leave(); }}));
class ButtonTwoImages : public Group {
 public:
  enum class Phase { kPress, kRelease };
  struct Event {
    Phase phase;
    ButtonTwoImages& target;
    double x, y;  ///< of the finger, from the button's top left corner
  };
  struct Params {
    std::string text{};
    double x = 0, y = 0;                    ///< of the middle of all that is on it
    PictureSource defaultSrc{}, overSrc{};  ///< without the latter it looks the same while it is pressed
    double defaultX = 0, defaultY = 0;      ///< the sizes of picture files; 0 is their own
    double overX = 0, overY = 0;
    double overAlpha = 1, overScale = 1;
    std::string id{};  ///< scripts tap it by that, or by its label
    std::string font{};
    double size = 20;
    ByteColour textColor{};
    double offsetX = 0, offsetY = 0;  ///< of the label, from the middle
    bool emboss = false;
    bool isBitmapFont = false;  ///< `font` is one of `QVBitmapText`, in its own size times `fontScale`
    double fontScale = 1;
    Callback<TouchEvent&> onPress{}, onRelease{};  ///< the latter only when the finger is lifted on it
    Callback<const Event&> onEvent{};              ///< in place of both
  };

  explicit ButtonTwoImages(Params params);

  void setText(const std::string& text);
  /// Of a label in a bitmap font; nothing without one.
  const Ref<Text>& getBitmapText() const { return bitmapText; }
  void setPressed(bool pressed);
  bool isPressed() const { return pressed; }
  void setSelected(bool selected);
  bool isSelected() const { return selected; }
  /// An inactive button looks the same and lets touches through. A finger on it is forgotten.
  void setActive(bool active);

  const char* kindName() const override { return "button"; }
  std::string label() const override { return params.id.empty() ? params.text : params.id; }

 private:
  ButtonConfig touchConfig();
  void addLabel();
  void show(bool isOver);
  void tell(Phase phase, const Callback<TouchEvent&>& callback, TouchEvent& touch);

  Params params;
  const Ref<DisplayObject> defaultImage, overImage;
  const Bounds face = localBounds();  ///< of the pictures: what can be touched
  const Ref<Group> labels;
  Ref<TextObject> plainText;
  Ref<Text> bitmapText;
  bool pressed = false, selected = false;
  const ButtonConfig config;
  ButtonTouch qvbutton{*this, config};
};
