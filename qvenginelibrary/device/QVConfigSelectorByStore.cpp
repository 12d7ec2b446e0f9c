#include "QVConfigSelectorByStore.h"

#include "QVConfiguration.h"

StoreSelector::StoreSelector() {
  const std::pair<Store, bool> flags[] = {{Store::kApple, QVStore->apple},
                                          {Store::kGoogle, QVStore->google},
                                          {Store::kAmazon, QVStore->amazon},
                                          {Store::kMicrosoft, QVStore->microsoft}};
  for (const auto& [store, isServed] : flags) {
    if (!isServed) continue;
    hasSeveral = current.has_value();
    current = store;
  }
}

Value StoreSelector::indexTable(const Record& record, const StoreMapping& mapping) const {
  if (!current) return {};
  const auto mapped = mapping.find(*current);
  return record[mapped == mapping.end() ? std::string(nameOf(*current)) : mapped->second];
}
