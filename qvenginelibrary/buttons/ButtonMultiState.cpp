#include "ButtonMultiState.h"

namespace {

constexpr Callback<TouchEvent&> ButtonAction::*kActions[] = {
    &ButtonAction::onPress,           &ButtonAction::onDrag,
    &ButtonAction::onCrossToInBounds, &ButtonAction::onCrossToOutBounds,
    &ButtonAction::onReleaseInBounds, &ButtonAction::onReleaseOutBounds,
    &ButtonAction::onCancel,
};

constexpr char kIsWholeButton[] =
    " has a qvbutton field. Did you call i.e. ButtonSkeleton.new() instead of ButtonBaseSkeleton.new() ?";

}  // namespace

ButtonMultiState::ButtonMultiState(Params params)
    : LivingGroup(params.gameObjectNotifications),
      config(forwardingConfig(params.width, params.height)),
      stateBuilders(std::move(params.stateBuilders)),
      contentGroup(insert(1, make<LivingGroup>())) {
  x = params.x;
  y = params.y;
  setState(params.initialState);
}

/// Whatever the state is at that moment. Its functions may change it, so the skin is held until they return.
ButtonConfig ButtonMultiState::forwardingConfig(double width, double height) {
  ButtonConfig forwarding{.width = width, .height = height};
  const auto showing = [this](void (ButtonGraphics::*show)(TouchEvent&) const) {
    return [this, show](TouchEvent& event) {
      const Ref<ButtonSkin> shown = skin;
      TouchEvent ofSkin = event;
      ofSkin.target = shown.get();
      (shown->config.graphics.*show)(ofSkin);
    };
  };
  forwarding.graphics = {.pressing = showing(&ButtonGraphics::press), .releasing = showing(&ButtonGraphics::release)};
  for (const auto action : kActions) {
    forwarding.action.*action = [this, action](TouchEvent& event) {
      const Ref<ButtonSkin> touched = skin;
      (touched->config.action.*action)(event);
    };
  }
  forwarding.action.onEvent = [this](TouchEvent& event) {
    const Ref<ButtonSkin> touched = skin;
    return !touched->config.action.onEvent || touched->config.action.onEvent(event);
  };
  return forwarding;
}

void ButtonMultiState::setState(const std::string& wanted) {
  const std::string quoted = "ERROR : QVWidget.ButtonMultiState : button state \"" + wanted + "\"";
  const auto builder = stateBuilders.find(wanted);
  check(builder != stateBuilders.end(), quoted + " does not exist");
  const Ref<ButtonSkin> next = builder->second(*this);
  check(next && !next->isTouched(), quoted + kIsWholeButton);

  if (skin) skin->destroy();
  stateName = wanted;
  skin = contentGroup->insert(next);
  skin->buttonMultiState = Weak<ButtonMultiState>(this);

  TouchEvent none;
  none.target = skin.get();
  const ButtonGraphics& graphics = skin->config.graphics;
  (qvbutton.getTouchState().value_or(false) ? graphics.pressed : graphics.released)(none);
}
