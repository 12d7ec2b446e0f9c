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
  std::string failure{};   ///< what there is to report
  bool isLasting = false;  ///< the next attempt to change it would fail too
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

  /// Looks for the stored record and waits at most so many milliseconds for others that hold it. Reports nothing.
  virtual Found<Record> look(const std::string& fileName, Directory directory, int patience) = 0;
  /// Puts what turned out to be damaged out of the way, and keeps it. What can still be read of it stays in its place.
  virtual void setAside(const std::string& fileName, Directory directory) = 0;
  /// Answers whether nothing is left under the name.
  virtual bool remove(const std::string& fileName, Directory directory) = 0;
};

/// The text that a record is stored as. What holds itself or is nested too deeply is left out of it: one wrong value
/// must not cost all others.
std::string storedTextOf(const Record& record);

/// How long a statement may wait for others that hold the database, in milliseconds.
inline constexpr int kUsualPatience = 250;

/// Opens the database that a class is kept in, and begins a transaction in which its table is there. Reports nothing.
Found<Ref<Database>> open_connection_with_directory(PersistentTable& table, const std::string& dbFilename,
                                                    Directory directory, int patience = kUsualPatience,
                                                    const char* begin = "BEGIN");
/// Takes back what was not committed.
void close_connection_with_log(PersistentTable& table);

/// What has kept something from being changed.
struct ChangeFailure {
  std::string text;
  bool isLasting = false;  ///< neither another program nor a lack of room: the next change would fail too
};
/// Changes the database that a class is kept in by several statements: all of them take effect, or none. Answers what
/// went wrong, if anything did; `describe` makes the text of a statement's error. Nobody hears of it before the
/// database is closed: they may want to use it.
std::optional<ChangeFailure> changeDatabase(PersistentTable& table, const std::string& dbFilename, Directory directory,
                                            const std::function<void()>& statements,
                                            const std::function<std::string(const char* error)>& describe);
/// Raises an error when the last statement has changed no row: damage may let one be found, but not be changed.
void checkChanged(const PersistentTable& table);

/// What an error says about the thing that could not be read.
Finding findingOf(const std::exception& error);
