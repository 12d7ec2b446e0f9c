/*
 * Keeps values and thunks side by side in one ordered map and replaces a thunk by its result when
 * it is read. Reading and setting both store through write(), which also keeps the length at the
 * highest place, so entries must not be changed around it. Listing the keys forces nothing, while
 * ipairs() forces what it passes.
 */
#include "QVLazyTable.h"

#include <cmath>

namespace {

// Places are whole numbers from 1 up; 0, 1.5 and texts are ordinary keys that do not count towards
// the length.
bool isPlace(const Key& key) { return key.isNumber() && key.number() >= 1 && key.number() == std::floor(key.number()); }

}  // namespace

Value LazyTable::operator[](const Key& key) const {
  const auto found = entries.find(key);
  if (found == entries.end()) return {};
  // A copy, because a thunk may itself change the entries while it runs.
  Value value = found->second;
  if (!value.peek<Thunk>()) return value;
  while (const Thunk* thunk = value.peek<Thunk>()) value = Value(thunk->forceEvaluation());
  // A thunk that yields nothing loses its key here, which may also shorten the list.
  write(key, value);
  return value;
}

void LazyTable::set(const Key& key, Value valueOrThunk) { write(key, std::move(valueOrThunk)); }

void LazyTable::write(const Key& key, Value value) const {
  const bool isTaken = value.isAbsent();
  if (isTaken) {
    entries.erase(key);
  } else {
    entries.insert_or_assign(key, std::move(value));
  }
  if (!isPlace(key)) return;
  const auto place = static_cast<std::size_t>(key.number());
  if (!isTaken) {
    length = std::max(length, place);
  } else if (place == length) {
    // Only losing the highest place needs a search: of 1, 2 and 5, taking 2 leaves the length at
    // 5, taking 5 makes it 2.
    length = lastPlaceBefore(key);
  }
}

std::size_t LazyTable::lastPlaceBefore(const Key& key) const {
  for (auto entry = std::make_reverse_iterator(entries.lower_bound(key)); entry != entries.rend(); ++entry) {
    if (isPlace(entry->first)) return static_cast<std::size_t>(entry->first.number());
  }
  return 0;
}

std::vector<Key> LazyTable::keys() const {
  std::vector<Key> found;
  for (const bool isDeferred : {false, true}) {
    for (const auto& [key, value] : entries) {
      if ((value.peek<Thunk>() != nullptr) == isDeferred) found.push_back(key);
    }
  }
  return found;
}

std::vector<TableEntry> LazyTable::ipairs() const {
  std::vector<TableEntry> list;
  // Fixed before the walk, since thunks forced on the way may change the length.
  const std::size_t end = length;
  for (std::size_t i = 1; i <= end; ++i) {
    Value value = (*this)[i];
    if (value.isAbsent()) break;
    list.emplace_back(i, std::move(value));
  }
  return list;
}
