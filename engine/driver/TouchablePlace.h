#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Group.h"

/// Where a finger gets at what `Stage::describe` shows under a name, such as a button's id: in the middle of all that
/// is neither covered nor clipped away. Of several the topmost counts, or with "btShop#2" the second that can be
/// reached, in the order in which they are drawn. Raises an error when there is none.
Point placeToTouch(const std::string& name);
/// All such names that begin like this, those of covered objects too.
std::vector<std::string> namesOnStage(std::string_view beginning);

/// The topmost object of that type in the group, or in its groups; nothing when there is none.
template <class T>
T* findTopmost(Group& group) {
  for (std::size_t position = group.numChildren(); position > 0; --position) {
    DisplayObject* const child = group.child(position);
    if (auto* const found = dynamic_cast<T*>(child)) return found;
    auto* const inner = dynamic_cast<Group*>(child);
    if (T* const found = inner ? findTopmost<T>(*inner) : nullptr) return found;
  }
  return nullptr;
}
