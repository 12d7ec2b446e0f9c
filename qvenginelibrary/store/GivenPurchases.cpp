#include "GivenPurchases.h"

#include <algorithm>

namespace {

/// Far more than a store can owe at a time. The oldest go first.
constexpr std::size_t kMostNotes = 100;

Value noteOf(const Record& transaction) {
  const std::string token = transaction["purchaseToken"].get("");
  return transaction["productIdentifier"].get("") + (token.empty() ? "" : " " + token);
}

}  // namespace

bool GivenPurchases::contains(const Record& transaction) const {
  return std::ranges::count(given.content.items(), noteOf(transaction)) > 0;
}

void GivenPurchases::add(const Record& transaction) {
  std::vector<Value> notes = given.content.items();
  notes.push_back(noteOf(transaction));
  if (notes.size() > kMostNotes) notes.erase(notes.begin());
  keep(std::move(notes));
}

void GivenPurchases::expectNew(const std::string& productId) {
  std::vector<Value> notes = given.content.items();
  std::erase(notes, Value(productId));
  keep(std::move(notes));
}

void GivenPurchases::keep(std::vector<Value> notes) {
  given.content.clear();
  for (Value& note : notes) given.content.append(std::move(note));
  given.save();
}
