#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "SavedRecord.h"

/// The purchases that the player has got, as long as the store may deliver them again. Each is known by its product and
/// its `purchaseToken`. Where the store gives no token, a new purchase of the product looks just like the old one: the
/// note has to go before there can be one. Such a store delivers all that isn't finished, each purchase once, when it
/// is started, when the program resumes and when the player restores.
class GivenPurchases {
 public:
  /// From now on, the store may deliver again what is noted.
  void mayComeAgain() { owed = given.content.items(); }
  /// Whether the player has got this one already.
  bool comesAgain(const Record& transaction);
  /// Saved with what the purchase gives.
  void add(const Record& transaction);
  /// The next purchase of the product may be a new one. Answers how many notes of older ones there were.
  std::size_t expectNew(const std::string& productId);
  /// The store won't deliver one of these again.
  void forget(const std::string& productId);
  /// Calls the function when the notes are safe: now, or as soon as they are.
  void whenSaved(std::function<void()> function) const { given.whenSaved(std::move(function)); }

 private:
  void keep(std::vector<Value> notes);

  SavedRecord given{"QVGivenPurchasesFile.json"};
  std::vector<Value> owed;  // notes of what may come again, less what has come
};
