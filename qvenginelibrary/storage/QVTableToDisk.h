#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "StorageBackends.h"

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
/// What turns out to be damaged is put aside, and its record begins anew; a damaged database as it was at the last
/// start.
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

 private:
  void storeLater();
  void storeAll();
  /// Answers whether all that could be written is safely stored.
  bool storeAllIn(Directory directory);
  void tellWhatIsStored();
  bool isWaiting(const StoredFile& file) const;

  StorageBackends backends;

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
