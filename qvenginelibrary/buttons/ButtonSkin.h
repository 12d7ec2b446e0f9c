#pragma once

#include "LivingGroup.h"
#include "QVButton.h"

class ButtonMultiState;

/// What a button shows, without being one: a part of a `ButtonMultiState`, or the base of a whole button. Whoever
/// derives from it fills the configuration.
class ButtonSkin : public LivingGroup {
 public:
  ButtonConfig config;
  Weak<ButtonMultiState> buttonMultiState;  ///< of which it shows a state

  const char* kindName() const override { return "button"; }
  virtual bool isTouched() const { return false; }  ///< a skin that is a whole button

 protected:
  using LivingGroup::LivingGroup;

  /// For a listener that hears each event and lets none through.
  static std::function<bool(TouchEvent&)> hearing(Callback<TouchEvent&> listener) {
    return [listener = std::move(listener)](TouchEvent& event) {
      listener(event);
      return true;
    };
  }
};

/// A skin that can be touched. All buttons of the library are made of it.
template <class Skin>
class TouchedSkin : public Skin {
 public:
  explicit TouchedSkin(typename Skin::Params params) : Skin(std::move(params)) {}

  bool isTouched() const override { return true; }

  ButtonTouch qvbutton{*this, this->config};
};
