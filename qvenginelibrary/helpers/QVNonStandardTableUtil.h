#pragma once

#include <optional>
#include <ranges>
#include <utility>
#include <vector>

#include "Value.h"

using TableEntry = std::pair<Key, Value>;

/// An object that is read like a record, but decides itself what its entries are: a view of a record, or one whose
/// values are made when somebody reads them. It travels among values.
class NonStandardTable : public Counted {
 public:
  virtual Value operator[](const Key& key) const = 0;
  /// All keys that there are now.
  virtual std::vector<Key> keys() const = 0;
  /// Of its list.
  virtual std::size_t len() const = 0;

  /// All entries there are now, each read when the walk comes to it: `for (auto [key, value] : table->pairs())`.
  auto pairs() const {
    return std::views::transform(keys(), [this](const Key& key) { return TableEntry(key, (*this)[key]); });
  }
  /// The entries of its list.
  virtual std::vector<TableEntry> ipairs() const;
  /// The entry after the key, or the first; nothing at the end.
  std::optional<TableEntry> next(const std::optional<Key>& key = {}) const;
};

// These take records and such objects alike.

std::vector<TableEntry> generalPairs(const Value& table);
std::vector<TableEntry> generalIpairs(const Value& table);
std::optional<TableEntry> generalNext(const Value& table, const std::optional<Key>& key = {});
std::size_t generalLen(const Value& table);
/// A plain record of all entries, with copies of the records and such objects in it.
Record generalTableCopy(const Value& table);
