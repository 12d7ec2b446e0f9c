#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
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

/// Sent as "storedRecord" through the application's events when a record that could not be read has been read at last.
struct StoredRecordEvent : Event {
  StoredRecordEvent(std::string filename, Record read, Record until)
      : Event("storedRecord"), filename(std::move(filename)), record(std::move(read)), before(std::move(until)) {}
  std::string filename;
  Record record;  ///< the one that was handed out; it holds what was stored now
  Record before;  ///< a copy of what it held until now
};

/// Keeps whole records under file names. It remembers which backend last wrote each file, and reads it back with that
/// one. Nothing here raises an error for a failing disk: what cannot be written leaves the stored record as it was, and
/// all failures are reported.
///
///     QVTableToDisk->write(record, "QVCreditsFile.json");
///     Record credits = QVTableToDisk->read("QVCreditsFile.json").value_or(Record());
///
/// What is written in the course of a frame is stored at its end, in one go: a program that is killed has kept all that
/// belongs together, or nothing of it, and the player waits for the disk only once.
///
/// Each start keeps a copy of what it could read. What is damaged later is put aside and read from the copy.
///
/// What is there but can't be read for now, as another program holds it, comes as an empty record, and nothing is
/// written in its place. As soon as it can be read, the same record takes over what was stored.
class TableToDisk : public Counted {
 public:
  TableToDisk();
  ~TableToDisk() override;

  /// The stored record, or nothing. A missing file starts as a copy of `initial`, if that is given.
  std::optional<Record> read(const std::string& filename = kDefaultFileName,
                             Directory directory = Directory::kDocuments,
                             const std::optional<StoredFile>& initial = {});
  /// Stores the record at the end of this frame, between frames at once. Answers whether it is safely stored already.
  bool write(const Record& data, const std::string& filename = kDefaultFileName,
             Directory directory = Directory::kDocuments);
  /// Answers whether all that was written under the name is safely stored. What waits for the end of the frame is
  /// stored now.
  bool isStored(const std::string& filename, Directory directory = Directory::kDocuments);
  /// Calls the function when that is so: now, or after the next writing that succeeds. Answers whether it was called.
  bool whenStored(const std::string& filename, std::function<void()> function);
  /// Stores an empty record, and keeps no copy of the one before it. Answers whether that is gone.
  bool clear(const std::string& filename, Directory directory = Directory::kDocuments);

  /// Tries again to read what could not be read. It also happens once a second, and before such a file is written.
  void readAwaited();

 private:
  class Metadata;
  struct Backend {
    std::string path;
    Ref<TableBackend> module;
  };

  /// The backend that last wrote the file, as far as that is recorded.
  std::optional<Backend> recordedBackend(const StoredFile& file);
  /// All that may hold the file, in the order in which they are asked.
  std::vector<Backend> holders(const std::optional<Backend>& recorded) const;
  Found<Record> readResource(const StoredFile& file);
  Found<Record> readStored(const StoredFile& file);
  Found<Record> readCopy(const StoredFile& file);
  void keepCopy(const StoredFile& file, const Record& record);
  /// Repeats a reading until it can tell what there is, as long as there is patience left.
  template <class Look>
  std::invoke_result_t<Look, int> patiently(Look look);
  Record await(const StoredFile& file);
  void tryLater();
  /// Tries again to read an awaited file; answers whether it is no longer awaited.
  bool hasArrived(const StoredFile& file);
  void writeWaiting();
  bool writeAlone(const Record& data, const StoredFile& file);
  bool store(const Record& data, const StoredFile& file);
  /// Makes sure that the next start reads what the backend has just written, and no older state.
  bool isFoundNext(const Backend& writer, const StoredFile& file);

  Backend primary;
  std::vector<Backend> fallbacks;
  const std::unique_ptr<Metadata> metadata;
  int patience = 0;                      ///< what is left of it
  std::set<StoredFile> copied;           ///< since the start
  std::map<StoredFile, Record> awaited;  ///< can't be read for now
  std::map<StoredFile, Record> waiting;  ///< for the end of the frame
  /// Whose last writing has not succeeded, or not yet, and what is to be done when one does.
  std::map<StoredFile, std::vector<std::function<void()>>> unsafe;
};

inline constexpr Handle<TableToDisk> QVTableToDisk{"qvenginelibrary.QVTableToDisk"};
