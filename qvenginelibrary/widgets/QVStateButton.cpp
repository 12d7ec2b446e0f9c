#include "QVStateButton.h"

StateButton::StateButton(const std::vector<Ref<WidgetButton>>& buttons, StateKey initial)
    : buttons(buttons), initialState(std::move(initial)) {
  anchorChildren = true;
  for (const Ref<WidgetButton>& button : buttons) {
    button->stateButton = Weak<StateButton>(this);
    button->isVisible = false;
    placeWidget(*insert(button), {});
  }
  setState(initialState);
}

void StateButton::setState(const StateKey& state) {
  const std::size_t wanted = indexOf(state);
  if (wanted == 0) return;
  current = wanted;
  for (const Ref<WidgetButton>& button : buttons) button->isVisible = button == buttons[current - 1];
}

void StateButton::goToNextState() { setState(current < buttons.size() ? current + 1 : 1); }
void StateButton::goToPreviousState() { setState(current > 1 ? current - 1 : buttons.size()); }

StateKey StateButton::currentState() const {
  const WidgetButton* button = currentStateButton();
  return button ? button->state : StateKey();
}

WidgetButton* StateButton::getButtonForState(const StateKey& state) const {
  const std::size_t index = indexOf(state);
  return index ? buttons[index - 1].get() : nullptr;
}

std::size_t StateButton::indexOf(const StateKey& state) const {
  if (state.isNumber()) {
    const std::size_t index = state.value().get<std::size_t>(0);
    return index <= buttons.size() ? index : 0;
  }
  std::size_t index = state ? buttons.size() : 0;
  while (index > 0 && buttons[index - 1]->state != state) --index;  // of two with the same name the later one counts
  return index;
}

void StateButton::removeTouchListeners() {
  for (const Ref<WidgetButton>& button : buttons) button->isSilent = true;
}
