#pragma once

#include <concepts>
#include <type_traits>

#include "Ref.h"

/// The counted object that an ability is part of; nothing when it stands on its own. Held while a function of the
/// object runs, it keeps that function from ending the object under its feet.
template <class Ability>
Ref<Counted> wholeObject(Ability& ability) {
  if constexpr (std::derived_from<Ability, Counted>) {
    return Ref<Counted>(&ability);
  } else if constexpr (std::is_polymorphic_v<Ability>) {
    return Ref<Counted>(dynamic_cast<Counted*>(&ability));
  } else {
    return {};
  }
}

/// Whether that object is falling apart: its functions must not be called any more.
template <class Ability>
bool isFallingApart(Ability& ability) {
  const Ref<Counted> whole = wholeObject(ability);
  return whole && whole->isEnding();
}
