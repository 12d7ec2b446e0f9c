#pragma once

#include <optional>
#include <string>

#include "Handle.h"

/// Values that the maker can change from afar, by key. What it does not have is absent.
class TagContainer : public Counted {
 public:
  /// Settled when the module loads.
  virtual bool hasLoaded() const = 0;
  virtual std::optional<std::string> getString(const std::string& key) = 0;
  virtual std::optional<double> getNumber(const std::string& key) = 0;
  virtual std::optional<bool> getBoolean(const std::string& key) = 0;
  virtual std::optional<Record> getTable(const std::string& key) = 0;
};

/// A build need not have it: ask `isKnown` first.
inline constexpr Handle<TagContainer> QVGTM{"qvenginelibrary.QVNatives.QVGTM"};
