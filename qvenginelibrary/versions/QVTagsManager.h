#pragma once

#include <optional>
#include <string>
#include <vector>

#include "QVGTM.h"
#include "QVTableProxy.h"

struct QVTagsManagerConfig {
  std::vector<std::string> fileList{};  ///< resources with the default values; a later one completes the earlier ones
  std::string appleId{}, googleId{}, amazonId{};  ///< of the container that holds the maker's values
};

/// Settings that the maker can change from afar. Without a connection, and for what was never changed, the defaults
/// count that ship with the game. A default that is missing or of another kind raises an error.
class TagsManager : public Counted {
 public:
  std::string getString(const std::string& key);
  double getNumber(const std::string& key);
  /// Once the remote values are there, one that they lack is absent, whatever the default.
  std::optional<bool> getBoolean(const std::string& key);
  /// The remote record, seen through the default one: a member of another kind than its default reads as the default.
  Ref<TableProxy> getTable(const std::string& key);
  std::optional<Record> getTableWithoutDefault(const std::string& key);

 private:
  const Value& defaultOf(const std::string& key, std::string_view expectedKind);

  std::optional<Record> defaults;  // read at their first use
};

inline constexpr Handle<TagsManager> QVTagsManager{"qvenginelibrary.QVTagsManager"};
