#pragma once

#include <cstddef>
#include <vector>

#include "WidgetButton.h"

/// A button with several states, such as a checkbox: a button for each, of which the current one is shown. It never
/// changes its state itself:
///
///     {.state = true, .style = "checkboxOn", .onRelease = [this] { music->goToNextState(); }}
///
/// A state is asked for by its name, or by its number from 1. A number is never a name. The top left corners of its
/// buttons lie at its origin, unless they are moved.
class StateButton : public Group {
 public:
  explicit StateButton(const std::vector<Ref<WidgetButton>>& buttons, StateKey initialState = 1);

  /// Changes nothing when there is no such state.
  void setState(const StateKey& state);
  /// After the last state comes the first.
  void goToNextState();
  void goToPreviousState();

  /// The name of the state that is shown; absent when it has none.
  StateKey currentState() const;
  /// From 1; 0 while none is shown.
  std::size_t currentStateIndex() const { return current; }
  /// nullptr when there is none.
  WidgetButton* currentStateButton() const { return getButtonForState(current); }
  WidgetButton* getButtonForState(const StateKey& state) const;
  /// From now on its buttons tell nobody of their touches.
  void removeTouchListeners();

  const std::vector<Ref<WidgetButton>> buttons;
  const StateKey initialState;

 private:
  std::size_t indexOf(const StateKey& state) const;  // 0 when there is none

  std::size_t current = 0;
};
