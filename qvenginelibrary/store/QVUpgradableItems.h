#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Value.h"

/// Something with levels that are products: it stands at the highest one whose product has been bought.
struct UpgradableItem {
  std::string name{};
  std::vector<Record> levels{};  ///< each names its `product`, and says whatever else there is to say
};

namespace QVUpgradableItems {

struct CurrentLevel {
  int currentLevel, maxLevel;
  bool operator==(const CurrentLevel&) const = default;
};
CurrentLevel getCurrentLevelForItem(const UpgradableItem& item);
/// A copy of what the level says, with `currentLevel`, `maxLevel` and the item's `name`; nothing where it has no such
/// level.
std::optional<Record> getItemLevel(const UpgradableItem& item, int level);
/// What `getItemLevel` answers of the item's current level.
std::optional<Record> getItem(const UpgradableItem& item);

}  // namespace QVUpgradableItems
