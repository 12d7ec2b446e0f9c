#include "ButtonOld.h"

namespace {
constexpr double kLabelSize = 12;
constexpr Colour kLabelColour(0);
}  // namespace

ButtonBaseOld::ButtonBaseOld(Params params)
    : released(insert(make<Group>())),
      pressed(insert(make<Group>())),
      overlay(insert(make<Group>())),
      id(params.id),
      text(params.label) {
  x = params.x;
  y = params.y;
  pressed->isVisible = false;

  const ButtonStyle style = QVStyle->getButtonParamsForStyle(params.style, params.styleSheet);
  const auto newImage = [&style](const std::string& name) {
    return QVStyle->newImage({.name = name,
                              .imageSheet = style.imageSheet,
                              .width = style.width.value_or(0),
                              .height = style.height.value_or(0)});
  };
  released->insert(newImage(style.defaultImage));
  pressed->insert(newImage(style.overImage));
  if (params.extraContent) addExtraContent(*params.extraContent);
  addLabels(style, params);

  const auto showing = [this](bool isPressed) {
    return [this, isPressed] {
      released->isVisible = !isPressed;
      pressed->isVisible = isPressed;
    };
  };
  config = {.width = params.width.value_or(pressed->width()),
            .height = params.height.value_or(pressed->height()),
            .graphics = {.pressed = params.pressEffect ? params.pressEffect : showing(true),
                         .released = params.releaseEffect ? params.releaseEffect : showing(false)},
            .action = {.onPress = params.onPress,
                       .onCrossToInBounds = params.onCrossToInBounds,
                       .onCrossToOutBounds = params.onCrossToOutBounds,
                       .onReleaseInBounds = params.onRelease ? params.onRelease : params.onReleaseInBounds,
                       .onReleaseOutBounds = params.onReleaseOutBounds,
                       .onEvent = hearing(params.onEvent)}};
}

void ButtonBaseOld::addExtraContent(const ButtonExtraContent& extra) {
  const auto add = [](Group& look, const ButtonExtraContent::Part& part) {
    if (!part.group) return;
    look.insert(part.group);
    part.group->x = part.xOffset;
    part.group->y = part.yOffset;
  };
  add(extra.over ? *released : *overlay, extra.default_);
  if (extra.over) add(*pressed, *extra.over);
}

void ButtonBaseOld::addLabels(const ButtonStyle& style, const Params& params) {
  const auto add = [&](Group& look, const Colour& colour, double xOffset, double yOffset) {
    labels.push_back(look.insert(
        QVStyle->newText(TextStyle{.font = style.font, .size = style.fontSize.value_or(kLabelSize), .color = colour},
                         {.label = text,
                          .x = xOffset,
                          .y = yOffset,
                          .width = style.labelWidth,
                          .align = style.labelAlign.value_or(Alignment::kLeft)})));
  };
  const auto& [plain, over] = style.labelColor;
  add(over ? *released : *overlay, plain.value_or(kLabelColour), style.labelXOffset, style.labelYOffset);
  if (!over) return;
  add(*pressed, *over, params.pressedLabelXOffset.value_or(style.labelXOffset),
      params.pressedLabelYOffset.value_or(style.labelYOffset));
}

void ButtonBaseOld::setLabel(const std::string& label) {
  text = label;
  for (const Ref<TextObject>& shown : labels) shown->setText(label);
}
