#pragma once

#include <map>
#include <optional>
#include <string>

#include "Database.h"
#include "Files.h"
#include "QVServiceHooks.h"

class PersistentTable;

/// The name of a record that is stored without one.
inline constexpr char kDefaultFileName[] = "data.txt";

/// Where a record is stored.
struct StoredFile {
  std::string fileName = kDefaultFileName;
  Directory directory = Directory::kDocuments;
  auto operator<=>(const StoredFile&) const = default;
};

/// What came of looking for something that was stored. Only `kNone` means that there is nothing: what can't be read
/// for now (somebody holds the file, the system refuses it, the disk fails) is still there, and may not be replaced.
enum class Finding { kNone, kFound, kNotNow, kDamaged };

template <class T>
struct Found {
  Finding finding = Finding::kNone;
  T content{};
  std::string failure{};  ///< what there is to report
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

  /// Writes several records in one go: all of them, or none. False when that failed, or can't be promised.
  virtual bool writeAll(const std::map<StoredFile, Record>& tables) {
    (void)tables;
    return false;
  }

  /// Looks for the stored record and waits at most so many milliseconds for others that hold it. Reports nothing.
  virtual Found<Record> look(const std::string& fileName, Directory directory, int patience) = 0;
  /// Puts what turned out to be damaged out of the way, and keeps it.
  virtual void setAside(const std::string& fileName, Directory directory) = 0;
  /// Answers whether nothing is left under the name.
  virtual bool remove(const std::string& fileName, Directory directory) = 0;
};

/// The text that a record is stored as. What holds itself or is nested too deeply is left out of it: one wrong value
/// must not cost all others.
std::string storedTextOf(const Record& record);

/// How long a statement may wait for others that hold the database, in milliseconds.
inline constexpr int kUsualPatience = 250;

/// Opens the database that a class is kept in and makes its table; answers whether both are there now.
bool open_connection_with_directory(PersistentTable& table, const std::string& dbFilename, Directory directory);
/// Opens and makes them without reporting what fails.
Found<Ref<Database>> connect(PersistentTable& table, const std::string& dbFilename, Directory directory, int patience);
void close_connection_with_log(PersistentTable& table);

/// What an error says about the thing that could not be read.
Finding findingOf(const std::exception& error);
