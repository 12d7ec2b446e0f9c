#pragma once

#include <functional>
#include <map>
#include <string>

#include "ButtonSkin.h"

/// A button that looks and acts according to its state, each of which has a skin of its own. A finger may stay on it
/// while the state changes.
class ButtonMultiState : public LivingGroup {
 public:
  /// Makes the skin of a state, such as a `ButtonBaseOld`, each time the state is entered.
  using StateBuilder = std::function<Ref<ButtonSkin>(ButtonMultiState&)>;
  struct Params {
    double x = 0, y = 0;
    double width = 0, height = 0;  ///< of what can be touched
    std::map<std::string, StateBuilder> stateBuilders{};
    std::string initialState{};
    GameObjectNotifications gameObjectNotifications{};
  };

  explicit ButtonMultiState(Params params);

  /// Raises an error when there is no such state.
  void setState(const std::string& stateName);
  const std::string& currentState() const { return stateName; }
  const Ref<ButtonSkin>& current() const { return skin; }

  const char* kindName() const override { return "button"; }

  const ButtonConfig config;  ///< leads on to that of the current skin
  ButtonTouch qvbutton{*this, config};

 private:
  ButtonConfig forwardingConfig(double width, double height);

  const std::map<std::string, StateBuilder> stateBuilders;
  const Ref<LivingGroup> contentGroup;
  std::string stateName;
  Ref<ButtonSkin> skin;
};
