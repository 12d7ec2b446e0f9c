#pragma once

#include <functional>
#include <optional>
#include <ranges>
#include <vector>

#include "Application.h"
#include "Random.h"
#include "Value.h"

// What open records and lists have in common with each other. They change the record that they are given, unless they
// answer a new one. Typed lists have the language's own operations, and here the draws of chance.

/// Completes a record from the defaults and answers it; a new one where there is none. False counts as given. Default
/// records are shared, not copied; records on both sides are completed in turn. With `overwrite` the defaults win.
Record insertDefaultKeys(const Value& table, const Record& defaults, bool overwrite = false);
/// A new record; the records in it are copied too.
Record copy(const Record& source);
/// A new record with the same values.
Record shallowcopy(const Record& source);
/// Writes the source into the target, which is answered. Records on both sides are merged in turn.
Record merge(Record target, const Record& source);
/// As above for one typed setting: what is absent leaves it as it was.
template <class T, class Wanted>
void merge(T& setting, const std::optional<Wanted>& wanted) {
  if (wanted) setting = *wanted;
}

/// Whether both hold the same, records compared by what is in them.
bool equals(const Record& a, const Record& b);
/// Whether `a` holds all that is in `b`. In each record inside, the two change places.
bool compare(const Record& a, const Record& b);

/// The first key with the value.
std::optional<Key> search(const Record& record, const Value& value);
/// How many entries of a list are the value.
std::size_t instances(const Record& list, const Value& value);
void swap(Record record, const Key& first, const Key& second);

/// Appends the second list to the first.
void concatArray(Record list, const Record& appended);
Record concatArrayCopy(const Record& first, const Record& second);
/// Appends those entries that the first list does not hold yet.
void unionArray(Record list, const Record& added);

using ValueOrder = std::function<bool(const Value& first, const Value& second)>;
/// Numbers by size, texts by their bytes. Other values have no order and raise an error.
bool comesBefore(const Value& first, const Value& second);
/// Moves the entries from `left` to `right` that come before the pivot to the front, and answers where the pivot then
/// lies.
std::size_t partition(Record list, std::size_t left, std::size_t right, std::size_t pivotIndex,
                      const ValueOrder& order = comesBefore);
/// Sorts the entries from `left` to `right`, which is the last one unless it is given.
void quicksort(Record list, std::size_t left = 1, std::optional<std::size_t> right = {},
               const ValueOrder& order = comesBefore);

/// Brings a list into an order of chance.
void shuffle(Record list);
template <class T>
void shuffle(std::vector<T>& list) {
  for (std::size_t i = list.size(); i > 1; --i) {
    std::swap(list[i - 1], list[static_cast<std::size_t>(app().random.whole(0, static_cast<std::int64_t>(i) - 1))]);
  }
}

/// One entry of a list that is not empty, each as likely as the others.
Value sortElem(const Record& list);
template <std::ranges::random_access_range List>
const auto& sortElem(const List& list) {
  return std::begin(list)[app().random.whole(0, std::ssize(list) - 1)];
}
