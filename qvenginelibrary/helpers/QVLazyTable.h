#pragma once

#include <functional>
#include <map>

#include "QVNonStandardTableUtil.h"

/// A value that is made when somebody reads it for the first time.
struct Thunk {
  std::function<Value()> forceEvaluation;
};

/// A record in which thunks stand for values. Each is called once, when its entry is read.
///
///     table->set("map", Thunk{[] { return readMap(); }});
class LazyTable : public NonStandardTable {
 public:
  Value operator[](const Key& key) const override;
  /// An absent value takes the key away.
  void set(const Key& key, Value valueOrThunk);
  /// Those whose values are there come first.
  std::vector<Key> keys() const override;
  /// The highest place in its list, be there gaps or not.
  std::size_t len() const override { return length; }
  /// Ends before the first gap.
  std::vector<TableEntry> ipairs() const override;

 private:
  void write(const Key& key, Value value) const;
  std::size_t lastPlaceBefore(const Key& key) const;

  mutable std::map<Key, Value> entries;  // reading replaces thunks by values
  mutable std::size_t length = 0;
};
