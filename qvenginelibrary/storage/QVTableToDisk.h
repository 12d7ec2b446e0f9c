#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "QVTableToDiskCommon.h"

/// Where records are kept, by module name. A game that ships none has the database "tables.db" on devices and JSON
/// files in the simulator.
struct QVTableToDiskConfig {
  std::string primary = "qvenginelibrary.QVTableToFile";
  std::vector<std::string> fallback = {"qvenginelibrary.QVTableToFile"};  ///< asked in order when nothing else answers
};

/// Keeps whole records under file names. It remembers which backend last wrote each file, and reads it back with that
/// one. Nothing here raises an error for a failing disk: what cannot be read is nothing, what cannot be written leaves
/// the stored record as it was, and both are reported.
///
///     QVTableToDisk->write(record, "QVCreditsFile.json");
///     Record credits = QVTableToDisk->read("QVCreditsFile.json").value_or(Record());
class TableToDisk : public Counted {
 public:
  TableToDisk();
  ~TableToDisk() override;

  /// The stored record, or nothing. A missing file starts as a copy of `initial`, if that is given.
  std::optional<Record> read(const std::string& filename = kDefaultFileName,
                             Directory directory = Directory::kDocuments,
                             const std::optional<StoredFile>& initial = {});
  /// Answers whether the record is safely stored.
  bool write(const Record& data, const std::string& filename = kDefaultFileName,
             Directory directory = Directory::kDocuments);

 private:
  class Metadata;
  struct Backend {
    std::string path;
    Ref<TableBackend> module;
  };

  /// The backend that last wrote the file, as far as that is recorded.
  std::optional<Backend> recordedBackend(const std::string& filename, Directory directory);
  /// Those that may hold the file too, in the order in which they are asked.
  std::vector<Backend> otherBackends(const std::optional<Backend>& recorded, const std::string& filename,
                                     Directory directory) const;
  std::optional<Record> readStored(const std::string& filename, Directory directory);

  Backend primary;
  std::vector<Backend> fallbacks;
  const std::unique_ptr<Metadata> metadata;
};

inline constexpr Handle<TableToDisk> QVTableToDisk{"qvenginelibrary.QVTableToDisk"};
