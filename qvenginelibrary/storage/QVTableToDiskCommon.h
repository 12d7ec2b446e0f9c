#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "Database.h"
#include "Files.h"
#include "QVServiceHooks.h"

class PersistentTable;

/// The name of a record that is stored without one.
inline constexpr char kDefaultFileName[] = "data.txt";

/// The name of a database's copy ends so. It takes the place of the database when that turns out to be damaged.
inline constexpr char kCopySuffix[] = "-copy";

/// Where a record is stored.
struct StoredFile {
  std::string fileName = kDefaultFileName;
  Directory directory = Directory::kDocuments;
  auto operator<=>(const StoredFile&) const = default;
};

/// What came of looking for something that was stored. Only what can't be read for now (somebody holds the file, the
/// system refuses it, the disk fails) is still there, and may not be replaced; what was damaged has been put aside.
enum class Finding { kNone, kFound, kNotNow, kDamaged };

template <class T>
struct Found {
  Finding finding = Finding::kNone;
  T content{};
};

using NamedRecords = std::vector<std::pair<std::string, Record>>;

/// One way to keep whole records under file names.
class TableBackend : public Counted {
 public:
  /// The stored record, or nothing. A missing file starts as a copy of `initial`, if that is given.
  virtual std::optional<Record> read(const std::string& fileName = kDefaultFileName,
                                     Directory directory = Directory::kDocuments,
                                     const std::optional<StoredFile>& initial = {}) = 0;
  /// Answers whether the record is safely stored; otherwise the one before it still is.
  bool write(const Record& table, const std::string& fileName = kDefaultFileName,
             Directory directory = Directory::kDocuments) {
    return !writeAll({{fileName, table}}, directory).empty();
  }
  /// Stores what belongs together: all of it or none if the backend can, else one after the other. Answers the names of
  /// those that are safely stored; of the others, what was stored before still is.
  virtual std::set<std::string> writeAll(const NamedRecords& tables, Directory directory) = 0;

  virtual Found<Record> look(const std::string& fileName, Directory directory) = 0;
};

/// The text that a record is stored as. What holds itself or is nested too deeply is left out of it: one wrong value
/// must not cost all others.
std::string storedTextOf(const Record& record);

/// Opens the database that a class is kept in, and makes its table unless it is there. Answers `kFound` when it is
/// open.
Finding open_connection_with_directory(PersistentTable& table, const std::string& dbFilename, Directory directory);
/// Takes back what was not committed.
void close_connection_with_log(PersistentTable& table);

/// Makes the text that reports the error of a statement.
using DescribeError = std::function<std::string(const char* error)>;
/// Looks for a text in the database that a class is kept in.
Found<std::string> readDatabase(PersistentTable& table, const std::string& dbFilename, Directory directory,
                                const std::function<std::optional<std::string>()>& look, const DescribeError& describe);
/// Changes the database that a class is kept in by several statements: all of them take effect, or none. One that can't
/// be changed any more is put aside, and they change its copy or fill a new one. Answers whether they took effect.
bool changeDatabase(PersistentTable& table, const std::string& dbFilename, Directory directory,
                    const std::function<void()>& statements, const DescribeError& describe);
/// Raises an error when the last statement has changed no row: damage may let one be found, but not be changed.
void checkChanged(const PersistentTable& table);
