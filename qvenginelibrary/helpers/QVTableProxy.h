#pragma once

#include <functional>

#include "QVNonStandardTableUtil.h"

/// Has the keys of a record, and its own answers to what lies under them. Nothing can be written to it.
class TableProxy : public NonStandardTable {
 public:
  using Lookup = std::function<Value(const Key& key)>;
  TableProxy(Record keysOf, Lookup valueOf);
  /// Reads what the record holds; records in it read as read-only views too.
  static Ref<TableProxy> newReadOnly(const Record& source);

  Value operator[](const Key& key) const override { return lookup(key); }
  std::vector<Key> keys() const override;
  std::size_t len() const override { return source.length(); }
  /// Changes nothing, and says so in debug builds.
  void set(const Key& key, const Value& value) const;

 private:
  Record source;
  Lookup lookup;
};
