#include "QVNonStandardTableUtil.h"

#include <algorithm>

std::vector<TableEntry> NonStandardTable::ipairs() const {
  std::vector<TableEntry> entries;
  const std::size_t length = len();
  for (std::size_t i = 1; i <= length; ++i) entries.emplace_back(i, (*this)[i]);
  return entries;
}

std::optional<TableEntry> NonStandardTable::next(const std::optional<Key>& key) const {
  const std::vector<Key> all = keys();
  auto following = all.begin();
  if (key) {
    following = std::ranges::find(all, *key);
    if (following != all.end()) ++following;
  }
  if (following == all.end()) return std::nullopt;
  return TableEntry(*following, (*this)[*following]);
}

std::vector<TableEntry> generalPairs(const Value& table) {
  std::vector<TableEntry> entries;
  if (const auto* own = table.peek<NonStandardTable>()) {
    for (TableEntry entry : own->pairs()) entries.push_back(std::move(entry));
  } else if (const auto record = table.as<Record>()) {
    entries = record->entries();
  }
  return entries;
}

std::vector<TableEntry> generalIpairs(const Value& table) {
  if (const auto* own = table.peek<NonStandardTable>()) return own->ipairs();
  std::vector<TableEntry> entries;
  for (std::size_t i = 1; !table[i].isAbsent(); ++i) entries.emplace_back(i, table[i]);
  return entries;
}

std::optional<TableEntry> generalNext(const Value& table, const std::optional<Key>& key) {
  if (const auto* own = table.peek<NonStandardTable>()) return own->next(key);
  // Lists come first. The order knows where a key belongs whose entry was taken away on the walk.
  const auto place = [](const Key& at) { return std::pair<bool, const Key&>(!at.isNumber() || at.number() < 1, at); };
  const std::vector<TableEntry> entries = generalPairs(table);
  const TableEntry* following = nullptr;
  for (const TableEntry& entry : entries) {
    const bool isAhead = !key || place(entry.first) > place(*key);
    if (isAhead && (!following || place(entry.first) < place(following->first))) following = &entry;
  }
  return following ? std::optional(*following) : std::nullopt;
}

std::size_t generalLen(const Value& table) {
  if (const auto* own = table.peek<NonStandardTable>()) return own->len();
  const auto record = table.as<Record>();
  return record ? record->length() : 0;
}

Record generalTableCopy(const Value& table) {
  Record result;
  for (const auto& [key, value] : generalPairs(table)) {
    const bool isTable = value.isRecord() || value.peek<NonStandardTable>();
    result.set(key, isTable ? Value(generalTableCopy(value)) : value);
  }
  return result;
}
