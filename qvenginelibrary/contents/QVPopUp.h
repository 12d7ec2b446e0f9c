#pragma once

#include <functional>
#include <string>

#include "Handle.h"
#include "LivingGroup.h"

/// How a pop-up is made when it is found by its name; the module's value.
struct PopUpModule {
  std::function<Ref<DisplayObject>(const Value& params)> make{};
  std::function<void()> clean{};  ///< called when the pop-up closes
};
/// The usual one, for the list of modules: `{"game.PopUps.Gift", loadPopUp<Gift>}`.
template <class T>
Value loadPopUp() {
  return Value(
      PopUpModule{[](const Value& params) -> Ref<DisplayObject> { return make<T>(params.get(typename T::Params{})); }});
}

/// Shows one thing above everything else, which is dimmed and takes no touch until it is closed.
///
///     QVPopUp->openPopUp("game.PopUps.Gift", Gift::Params{.coins = 50});
///     QVPopUp->closePopUp([] { showMap(); });
class PopUps : public Counted {
 public:
  /// Closes what is open before. A module that makes no pop-up is reported on the console.
  void openPopUp(const std::string& name, const Value& params = {});
  /// The function is called after that, even if nothing was open.
  void closePopUp(Callback<> runFunction = {});

 private:
  Ref<LivingGroup> popUpGroup;
  Ref<DisplayObject> currentPopUp;
  std::function<void()> clean;
};

inline constexpr Handle<PopUps> QVPopUp{"qvenginelibrary.QVPopUp"};
