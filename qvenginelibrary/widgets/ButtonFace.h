#pragma once

#include <memory>

#include "Group.h"
#include "StyleSheet.h"

/// What a button is drawn with beneath its label. It reaches from the button's origin to `width` and `height`.
class ButtonFace {
 public:
  /// Puts the parts that the style asks for into the button; nothing when it asks for none. Raises an error when it
  /// lacks something that they need.
  static std::unique_ptr<ButtonFace> make(const ButtonStyle& style, Group& button);
  virtual ~ButtonFace() = default;

  virtual void show(bool isPressed) = 0;
  virtual void setFillColor(const Colour& colour) = 0;
  virtual void setStrokeColor(const Colour&) {}

  double width = 0, height = 0;  ///< while released
  /// Where labels end that are aligned left or right, and the middle of all labels.
  double labelLeft = 0, labelRight = 0, labelY = 0;
  Point extraPlace;                ///< of extra content
  Ref<DisplayObject> touchedPart;  ///< what a finger has to be on; absent is the whole button

 protected:
  void measure(const DisplayObject& released);
};
