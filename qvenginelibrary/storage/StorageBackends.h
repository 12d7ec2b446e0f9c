#pragma once

#include <memory>
#include <set>
#include <string>
#include <type_traits>
#include <vector>

#include "QVTableToDiskCommon.h"

/// Where records are kept, by module name. A game that ships none has the database "tables.db" on devices and JSON
/// files in the simulator.
struct QVTableToDiskConfig {
  std::string primary = "qvenginelibrary.QVTableToFile";
  std::vector<std::string> fallback = {"qvenginelibrary.QVTableToFile"};  ///< asked in order when nothing else answers
  int patience = 3000;  ///< how long all readings together may wait for what can't be read for now, in milliseconds
};

/// The backends of a game. New records go to the first one, or to another while that can't be written. Here it is known
/// who has written each file last, and each start keeps a copy of what it could read: what is damaged later is put
/// aside and read from the copy.
class StorageBackends {
 public:
  StorageBackends();
  ~StorageBackends();

  /// Reports what keeps the record from being read, unless somebody waits for that already.
  Found<Record> find(const StoredFile& file, bool isAwaited);
  /// Stores what belongs together. Answers the names of those that are safe, and found by the next start.
  std::set<std::string> store(NamedRecords records, Directory directory);
  /// Answers whether there is no copy of the last start any more.
  bool removeCopy(const StoredFile& file) const;

 private:
  class Metadata;
  struct Backend {
    std::string path;
    Ref<TableBackend> module;
  };

  Found<Record> findResource(const StoredFile& file);
  Found<Record> findStored(const StoredFile& file);
  /// The backend that last wrote the file, as far as that is recorded.
  std::optional<Backend> recordedBackend(const StoredFile& file);
  /// All that may hold the file, in the order in which they are asked.
  std::vector<Backend> holders(const std::optional<Backend>& recorded) const;
  /// Repeats a reading until it can tell what there is, as long as there is patience left.
  template <class Look>
  std::invoke_result_t<Look, int> patiently(Look look);
  void keepCopy(const StoredFile& file, const Record& record);
  Found<Record> readCopy(const StoredFile& file);

  std::set<std::string> storeWith(const Backend& writer, const NamedRecords& records, Directory directory);
  /// What a fallback holds goes back to the primary as it is, before newer records do: whoever kills the program in
  /// between must not find it beside them. Answers whether nothing is left there.
  bool bringBack(const NamedRecords& records, Directory directory);
  /// Makes sure that the next start reads what the backend has just written, and no older state.
  bool isFoundNext(const Backend& writer, const std::set<std::string>& names, Directory directory);
  /// Removes what the fallbacks hold of the files; answers whether nothing is left there.
  bool isPrimaryAlone(const std::set<std::string>& names, Directory directory);

  Backend primary;
  std::vector<Backend> fallbacks;
  const std::unique_ptr<Metadata> metadata;
  int patience = 0;  ///< what is left of it
  bool isToldAlready = false;
  std::set<StoredFile> copied;  ///< since the start
};
