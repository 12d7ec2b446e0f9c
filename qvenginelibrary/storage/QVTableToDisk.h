#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "StorageBackends.h"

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
/// What is written in a step of the program (a frame, its start, its end) is stored when the step ends, as it is then,
/// all in one go: whoever kills the program finds all that belongs together, or nothing of it, and the player waits for
/// the disk once, before anything of it shows. What can't be stored then is stored with the next step that writes.
/// Single files, on the desktop, come one after the other, in the order in which they were last written. So what the
/// player has won is written before what was paid.
///
/// Each start keeps a copy of what it could read. What is damaged later is put aside and read from the copy.
///
/// What is there but can't be read for now, as another program holds it, comes as an empty record, and nothing is
/// written in its place. As soon as it can be read, the same record takes over what was stored.
class TableToDisk : public Counted {
 public:
  /// The stored record, or nothing. A missing file starts as a copy of `initial`, if that is given.
  std::optional<Record> read(const std::string& filename = kDefaultFileName,
                             Directory directory = Directory::kDocuments,
                             const std::optional<StoredFile>& initial = {});
  /// The record is stored at the end of this step, between steps at once.
  void write(const Record& data, const std::string& filename = kDefaultFileName,
             Directory directory = Directory::kDocuments);
  /// Calls the function when all that was written under the name is safely stored: now, or as soon as it is.
  void whenStored(const std::string& filename, std::function<void()> function);
  /// For whoever can't wait for the end of the step: stores all that waits for it now, and answers whether the record
  /// is safely stored. What is only half done is then stored so.
  bool isStored(const std::string& filename, Directory directory = Directory::kDocuments);
  /// Stores an empty record, and keeps no copy of the one before it. Answers whether that is gone.
  bool clear(const std::string& filename, Directory directory = Directory::kDocuments);

 private:
  Record await(const StoredFile& file);
  /// Once a second, and before anything is stored.
  void readAwaited();
  void tryLater();
  /// Tries again to read an awaited file; answers whether it is no longer awaited.
  bool hasArrived(const StoredFile& file);
  void storeLater();
  void storeAll();
  /// Answers whether all that could be written is safely stored.
  bool storeAllIn(Directory directory);
  void tellWhatIsStored();
  bool isWaiting(const StoredFile& file) const;

  StorageBackends backends;
  std::map<StoredFile, Record> awaited;  ///< can't be read for now

  struct Unstored {
    StoredFile file;
    Record record;
    bool isUnderWay = false;  ///< not written again since the storing began
  };
  std::vector<Unstored> unstored;  ///< in the order of their last writing
  bool isPutOff = false, isStoring = false;
  std::vector<std::pair<StoredFile, std::function<void()>>> toldWhenStored;
};

inline constexpr Handle<TableToDisk> QVTableToDisk{"qvenginelibrary.QVTableToDisk"};
