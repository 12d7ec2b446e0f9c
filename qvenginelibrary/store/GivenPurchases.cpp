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

bool GivenPurchases::comesAgain(const Record& transaction) {
  const Value note = noteOf(transaction);
  if (transaction["purchaseToken"].get("") != "") return std::ranges::count(given.content.items(), note) > 0;
  const auto found = std::ranges::find(owed, note);
  if (found == owed.end()) return false;
  owed.erase(found);
  return true;
}

void GivenPurchases::add(const Record& transaction) {
  std::vector<Value> notes = given.content.items();
  notes.push_back(noteOf(transaction));
  if (notes.size() > kMostNotes) notes.erase(notes.begin());
  keep(std::move(notes));
}

std::size_t GivenPurchases::expectNew(const std::string& productId) {
  std::erase(owed, Value(productId));
  std::vector<Value> notes = given.content.items();
  const std::size_t amount = std::erase(notes, Value(productId));
  keep(std::move(notes));
  return amount;
}

void GivenPurchases::forget(const std::string& productId) {
  const Value note = productId;
  std::vector<Value> notes = given.content.items();
  if (const auto one = std::ranges::find(notes, note); one != notes.end()) notes.erase(one);
  if (std::ranges::count(owed, note) > std::ranges::count(notes, note)) owed.erase(std::ranges::find(owed, note));
  keep(std::move(notes));
}

void GivenPurchases::keep(std::vector<Value> notes) {
  given.content.clear();
  for (Value& note : notes) given.content.append(std::move(note));
  given.save();
}
