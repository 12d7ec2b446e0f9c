#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Database.h"

/// Settings of older games, each a row of a table in the game's own database. New games use `QVSettings`.
class QVSettingsDB : public Counted {
 public:
  struct Setting {
    std::string key{}, defaultValue{};
  };

  /// Adds the settings that the database lacks. It closes with the program.
  QVSettingsDB(Ref<Database> opened, const std::vector<Setting>& configQVSettings);

  // Both know only the settings that were listed.
  void save(const std::string& key, const Value& value);
  std::optional<std::string> load(const std::string& key);

 private:
  std::optional<std::string> find(const std::string& key);

  const Ref<Database> db;
};
