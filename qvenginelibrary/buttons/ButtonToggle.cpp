#include "ButtonToggle.h"

namespace {

template <class T>
T at(const std::vector<T>& list, std::size_t index) {
  return index < list.size() ? list[index] : T();
}

}  // namespace

ButtonToggle::ButtonToggle(Params wanted) : params(std::move(wanted)) {
  check(params.buttons.size() >= 2, "ERROR : QVStateButton : new - at least two images expected");
  for (std::size_t i = 0; i < params.buttons.size(); ++i) {
    insert(make<ButtonTwoImages>({.defaultSrc = params.buttons[i],
                                  .overSrc = at(params.buttonsOver, i),
                                  .onPress = at(params.onPressArray, i),
                                  .onRelease = [this, i](TouchEvent& touch) {
                                    show(i + 1 < params.buttons.size() ? i + 2 : 1);
                                    at(params.onReleaseArray, i)(touch);
                                  }}));
  }
  show(params.defaultVisible);
}

void ButtonToggle::show(std::size_t number) {
  current = child(number) ? number : 0;
  for (std::size_t i = 1; i <= numChildren(); ++i) child(i)->isVisible = i == current;
}
