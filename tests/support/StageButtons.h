#pragma once

#include <string>
#include <vector>

#include "Application.h"
#include "Group.h"

/// The ids of all buttons on the stage, those that are covered too.
inline std::vector<std::string> stageButtons(const Group& group = app().stage) {
  std::vector<std::string> found;
  for (std::size_t i = 1; i <= group.numChildren(); ++i) {
    const DisplayObject& child = *group.child(i);
    if (child.label().starts_with("bt")) found.push_back(child.label());
    if (const auto* const inner = dynamic_cast<const Group*>(&child)) {
      for (std::string& button : stageButtons(*inner)) found.push_back(std::move(button));
    }
  }
  return found;
}
