#pragma once

#include <optional>
#include <string>

#include "Files.h"
#include "QVServiceHooks.h"

class PersistentTable;

/// The name of a record that is stored without one.
inline constexpr char kDefaultFileName[] = "data.txt";

/// Where a record is stored.
struct StoredFile {
  std::string fileName = kDefaultFileName;
  Directory directory = Directory::kDocuments;
};

/// One way to keep whole records under file names.
class TableBackend : public Counted {
 public:
  /// The stored record, or nothing. A missing file starts as a copy of `initial`, if that is given.
  virtual std::optional<Record> read(const std::string& fileName = kDefaultFileName,
                                     Directory directory = Directory::kDocuments,
                                     const std::optional<StoredFile>& initial = {}) = 0;
  /// Answers whether the record is safely stored; otherwise the one before it still is.
  virtual bool write(const Record& table, const std::string& fileName = kDefaultFileName,
                     Directory directory = Directory::kDocuments) = 0;
  /// The file on the disk that holds the record.
  virtual std::string holderOf(const std::string& fileName) const = 0;
};

/// Opens the database that a class is kept in and makes its table; answers whether both are there now.
bool open_connection_with_directory(PersistentTable& table, const std::string& dbFilename, Directory directory);
void close_connection_with_log(PersistentTable& table);
