#pragma once

#include <functional>
#include <string>

#include "QVContentStack.h"

class Popup;

/// The popups of a screen, one over the other. It lies above everything else on the screen.
///
///     stack->push<PopupPause>({.levelNumber = 12});
///     stack->push("Screens.Popups.PopupPause", params);   // found by its name; an unknown one shows a placeholder
///
/// While one of them fades in or out, the whole screen takes no touches.
class ContentStack : public QVContentStack {
 public:
  template <class T>
  Ref<T> push(typename T::Params params = {}) {
    const auto popup = make<T>(*this, std::move(params));
    pushContentAndStart(Ref<Content>(popup));
    return popup;
  }
  Ref<Popup> push(const std::string& module, const Value& params = {});

  /// The one on top, or at a position from 1 (the bottom); nothing where there is none.
  Ref<Popup> peekContent(int position = -1) const;
  /// Takes the top one off at once; without any it only warns.
  void popContent();
};

/// How a popup is made when it is found by its name; the module's value.
struct PopupModule {
  std::function<Ref<Popup>(ContentStack& host, const Value& params)> make{};
};
template <class T>
Value loadPopup() {
  return Value(PopupModule{[](ContentStack& host, const Value& params) -> Ref<Popup> {
    return make<T>(host, params.get(typename T::Params{}));
  }});
}
