#pragma once

#include <map>
#include <string>

#include "Value.h"

/// The native parts that a build may have or lack, by name: advertising networks, stores, trackers. Each is a record of
/// callables, any of which may be missing. They are known before the program's start-up begins.
class PlugIns {
 public:
  void add(const std::string& name, Record plugIn) { known.insert_or_assign(name, std::move(plugIn)); }
  bool has(const std::string& name) const { return known.contains(name); }
  /// Absent when the build lacks it.
  Value find(const std::string& name) const {
    const auto found = known.find(name);
    return found == known.end() ? Value() : Value(found->second);
  }

 private:
  std::map<std::string, Record> known;
};
