#include "QVStyle.h"

namespace {

/// What a button says and does, of a call or of a state.
template <class Params>
WidgetButton::Params contentOf(const Params& params) {
  return {.label = params.label,
          .id = params.id,
          .extraContent = params.extraContent,
          .onPress = params.onPress,
          .onRelease = params.onRelease,
          .onDrag = params.onDrag,
          .onEvent = params.onEvent};
}

}  // namespace

ButtonStyle StyleFactory::getButtonParamsForStyle(const StyleOf<ButtonStyle>& wanted, const SheetChoice& styleSheet) {
  ButtonStyle style = getStyle(wanted, &StyleSheet::buttons, "getButtonParamsForStyle", styleSheet);
  if (style.localize) style = lt(std::move(style));
  if (style.imageSheet && !style.defaultImage.empty()) style.width = style.height = std::nullopt;  // its frame has one
  return style;
}

Ref<WidgetButton> StyleFactory::newButton(const StyleOf<ButtonStyle>& wanted, const ButtonParams& params) {
  ButtonStyle style = getButtonParamsForStyle(wanted, params.styleSheet);
  if (params.width) style.width = params.width;
  if (params.height) style.height = params.height;
  style.labelWidth = params.labelWidth.value_or(style.labelWidth);
  style.labelHeight = params.labelHeight.value_or(style.labelHeight);
  style.labelAlign = params.labelAlign;
  auto button = make<WidgetButton>(style, contentOf(params));
  button->x = params.x;
  button->y = params.y;
  return button;
}

Ref<StateButton> StyleFactory::newStateButton(const StateButtonParams& params) {
  std::vector<Ref<WidgetButton>> buttons;
  for (const ButtonStateParams& state : params.states) {
    ButtonStyle style = getButtonParamsForStyle(state.style, state.styleSheet);
    if (style.labelWidth == 0) style.labelWidth = state.labelWidth.value_or(0);
    if (style.labelHeight == 0) style.labelHeight = state.labelHeight.value_or(0);
    if (!style.labelAlign) style.labelAlign = state.labelAlign;
    buttons.push_back(make<WidgetButton>(style, contentOf(state)));
    buttons.back()->state = state.state;
  }
  auto button = make<StateButton>(std::move(buttons), params.initialState);
  button->x = params.x;
  button->y = params.y;
  return button;
}

StateImageParams lt(StateImageParams image, const LocaleChoice& choice) {
  std::vector<std::string> frames;
  for (const auto& [state, frame] : image.states) frames.push_back(frame);
  image.imageSheet = QVI18n->ls(frames, image.imageSheet, choice);
  return image;
}

Ref<StateImage> StyleFactory::newStateImage(const StateImageParams& params) {
  auto image = make<StateImage>(newImageSheet(params.imageSheet), params.states, params.initialState);
  image->x = params.x;
  image->y = params.y;
  return image;
}
