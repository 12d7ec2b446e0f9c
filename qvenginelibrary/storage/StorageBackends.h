#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "QVTableToDiskCommon.h"

/// Where records are kept, by module name. A game that ships none has the database "tables.db" on devices and JSON
/// files in the simulator.
struct QVTableToDiskConfig {
  std::string primary = "qvenginelibrary.QVTableToFile";
  std::vector<std::string> fallback = {"qvenginelibrary.QVTableToFile"};  ///< asked in order when nothing else answers
};

/// The backends of a game. The first one writes, and here it is known who has written each file last.
///
/// What is there but can't be read for now must not be replaced by what a game begins with. So from then on nothing is
/// written into its directory, and the next start finds all as it was.
class StorageBackends {
 public:
  StorageBackends();
  ~StorageBackends();

  std::optional<Record> find(const StoredFile& file);
  /// Stores what belongs together. Answers the names of those that are safe.
  std::set<std::string> store(const NamedRecords& records, Directory directory);

 private:
  class Metadata;
  struct Backend {
    std::string path;
    Ref<TableBackend> module;
  };

  /// The backend that last wrote the file, as far as that is recorded.
  std::optional<Backend> recordedBackend(const StoredFile& file);
  /// All that may hold a file, in the order in which they are asked. A fallback may be the recorded one once more.
  std::vector<Backend> holders(const std::optional<Backend>& recorded, Directory directory) const;

  Backend primary;
  std::vector<Backend> fallbacks;
  const std::unique_ptr<Metadata> metadata;
  std::set<Directory> unreadable;
};
