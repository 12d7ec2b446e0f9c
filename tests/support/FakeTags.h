#pragma once

#include "QVGTM.h"

/// What the maker has changed from afar, in the place of the service that knows it. It must be there before the game
/// starts:
///
///     fakeTags({{"MinimumVersionCode", 1000}});
struct FakeTags : TagContainer {
  explicit FakeTags(Record tags) : values(std::move(tags)) {}
  bool hasLoaded() const override { return isLoaded; }
  std::optional<std::string> getString(const std::string& key) override { return values[key].as<std::string>(); }
  std::optional<double> getNumber(const std::string& key) override { return values[key].as<double>(); }
  std::optional<bool> getBoolean(const std::string& key) override { return values[key].as<bool>(); }
  std::optional<Record> getTable(const std::string& key) override { return values[key].as<Record>(); }

  bool isLoaded = true;
  Record values;
};

inline void fakeTags(Record tags) { QVGTM.bind(make<FakeTags>(std::move(tags))); }
