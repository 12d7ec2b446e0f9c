#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "SavedRecord.h"

/// The purchases that the player has got, as long as the store may deliver them again. Each is known by its product and
/// its `purchaseToken`. Where the store gives no token, a new purchase of the product looks just like the old one: the
/// note has to go before there can be one.
class GivenPurchases {
 public:
  bool contains(const Record& transaction) const;
  /// Saved with what the purchase gives.
  void add(const Record& transaction);
  /// The next purchase of the product may be a new one.
  void expectNew(const std::string& productId);
  /// Calls the function when the notes are safe: now, or as soon as they are.
  void whenSaved(std::function<void()> function) const { given.whenSaved(std::move(function)); }

 private:
  void keep(std::vector<Value> notes);

  SavedRecord given{"QVGivenPurchasesFile.json"};
};
