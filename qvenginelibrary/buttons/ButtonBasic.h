#pragma once

#include <optional>

#include "ButtonSkin.h"

/// One picture, text or shape, which is darker and smaller while it is pressed.
class ButtonBaseBasic : public ButtonSkin {
 public:
  struct Look {
    Colour color{};
    double xScale = 1, yScale = 1;
  };
  struct Params {
    double x = 0, y = 0;
    std::optional<double> width{}, height{};  ///< of what can be touched; absent is that of the contents
    Ref<Tinted> contents{};
    Look pressedParams{.color = 0.75, .xScale = 0.9, .yScale = 0.9}, releasedParams{};
    Callback<TouchEvent&> onPress{}, onRelease{};  ///< the latter only when the finger is lifted on it
    Callback<TouchEvent&> onEvent{};               ///< each event, after the others
  };

  explicit ButtonBaseBasic(Params params);

  const Ref<Tinted> contents;
};

///     insert(make<ButtonBasic>({.contents = Image::fromFile(kCloseButton), .onRelease = [this] { finish(); }}));
using ButtonBasic = TouchedSkin<ButtonBaseBasic>;
