#include "QVRadioButtons.h"

#include <algorithm>

namespace {

constexpr std::size_t kSelected = 1, kUnselected = 2;

bool isSelected(const Ref<StateButton>& button) { return button->currentStateIndex() == kSelected; }

}  // namespace

QVRadioButtons::QVRadioButtons(Params wanted) : params(std::move(wanted)) {
  for (const Looks& looks : params.buttonsParams) {
    const std::size_t before = buttons.size(), number = before + 1;
    buttons.push_back(insert(
        QVStyle->newStateButton({.x = static_cast<double>(before) * params.buttonOffset.x,
                                 .y = static_cast<double>(before) * params.buttonOffset.y,
                                 .states = {withAction(looks.selected, [this, number] { deselectButton(number); }),
                                            withAction(looks.unselected, [this, number] { selectButton(number); })},
                                 .initialState = number == params.initialIndex ? kSelected : kUnselected})));
  }
}

ButtonStateParams QVRadioButtons::withAction(ButtonStateParams look, Callback<> action) {
  look.onRelease = [this, action = std::move(action), own = std::move(look.onRelease)](ButtonEvent& event) {
    const Ref<QVRadioButtons> alive(this);
    action();
    if (!isDestroyed()) own(event);
  };
  return look;
}

void QVRadioButtons::selectButton(std::size_t number) {
  if (number < 1 || number > buttons.size()) return;
  const Ref<QVRadioButtons> alive(this);
  deselectAllButtons();
  if (isDestroyed()) return;
  StateButton& button = *buttons[number - 1];
  button.setState(kSelected);
  params.onSelectButton(button, number);
}

void QVRadioButtons::deselectButton(std::size_t number, bool force) {
  if (number < 1 || number > buttons.size()) return;
  StateButton& button = *buttons[number - 1];
  if (!isSelected(buttons[number - 1]) || (!force && selectedButtonsCount() == 1)) return;
  button.setState(kUnselected);
  params.onDeselectButton(button, number);
}

void QVRadioButtons::deselectAllButtons() {
  const Ref<QVRadioButtons> alive(this);
  for (std::size_t number = 1; number <= buttons.size() && !isDestroyed(); ++number) deselectButton(number, true);
}

std::size_t QVRadioButtons::selectedButtonsCount() const {
  return static_cast<std::size_t>(std::ranges::count_if(buttons, isSelected));
}

std::size_t QVRadioButtons::numberOf(const StateButton& button) const {
  const auto found = std::ranges::find(buttons, &button, &Ref<StateButton>::get);
  return found == buttons.end() ? 0 : static_cast<std::size_t>(found - buttons.begin()) + 1;
}
