#include "ButtonBasic.h"

ButtonBaseBasic::ButtonBaseBasic(Params params) : contents(insert(params.contents)) {
  x = params.x;
  y = params.y;
  const auto showing = [this](const Look& look) {
    return [this, look] {
      contents->fill = look.color;
      contents->xScale = look.xScale;
      contents->yScale = look.yScale;
    };
  };
  config = {
      .width = params.width.value_or(contents->width()),
      .height = params.height.value_or(contents->height()),
      .graphics = {.pressed = showing(params.pressedParams), .released = showing(params.releasedParams)},
      .action = {.onPress = params.onPress, .onReleaseInBounds = params.onRelease, .onEvent = hearing(params.onEvent)}};
}
