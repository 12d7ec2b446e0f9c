#include "QVUpgradableItems.h"

#include "QVProducts.h"
#include "QVTable.h"

QVUpgradableItems::CurrentLevel QVUpgradableItems::getCurrentLevelForItem(const UpgradableItem& item) {
  const int maxLevel = static_cast<int>(item.levels.size());
  for (int level = maxLevel; level > 1; --level) {
    const auto product = QVProducts->getProduct(item.levels[static_cast<std::size_t>(level - 1)]["product"].get(""));
    if (product && product->alreadyBoughtProduct()) return {level, maxLevel};
  }
  return {1, maxLevel};
}

std::optional<Record> QVUpgradableItems::getItemLevel(const UpgradableItem& item, int level) {
  const auto place = static_cast<std::size_t>(level - 1);
  if (place >= item.levels.size()) return std::nullopt;
  Record view = copy(item.levels[place]);
  view.set("currentLevel", level);
  view.set("maxLevel", item.levels.size());
  view.set("name", item.name);
  return view;
}

std::optional<Record> QVUpgradableItems::getItem(const UpgradableItem& item) {
  return getItemLevel(item, getCurrentLevelForItem(item).currentLevel);
}
