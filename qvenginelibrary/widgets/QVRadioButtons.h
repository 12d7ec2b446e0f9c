#pragma once

#include <vector>

#include "QVStyle.h"

/// Buttons of which one is selected. Pressing another selects that one in its place.
class QVRadioButtons : public Group {
 public:
  /// Of one button. What they do when released comes after the change.
  struct Looks {
    ButtonStateParams selected{}, unselected{};
  };
  struct Params {
    std::vector<Looks> buttonsParams{};
    Point buttonOffset{100, 0};                                                ///< from one to the next
    std::size_t initialIndex = 1;                                              ///< beyond the last none is selected
    Callback<StateButton&, std::size_t> onSelectButton{}, onDeselectButton{};  ///< not told of the initial one
  };

  explicit QVRadioButtons(Params params);

  // Buttons have numbers from 1. What is none of them changes nothing.

  void selectButton(std::size_t number);
  void selectButton(const StateButton& button) { selectButton(numberOf(button)); }
  /// The only selected one stays as it is, unless that is forced.
  void deselectButton(std::size_t number, bool force = false);
  void deselectButton(const StateButton& button, bool force = false) { deselectButton(numberOf(button), force); }
  void deselectAllButtons();
  std::size_t selectedButtonsCount() const;

  const std::vector<Ref<StateButton>>& getButtons() const { return buttons; }

 private:
  /// 0 when it is none of these.
  std::size_t numberOf(const StateButton& button) const;
  /// The look with an action of the group's before its own.
  ButtonStateParams withAction(ButtonStateParams look, Callback<> action);

  const Params params;
  std::vector<Ref<StateButton>> buttons;
};
