#pragma once

#include <functional>

#include "QVTableToDisk.h"

/// A record of the player's with a file of its own. What must not happen before the record is safe waits for it here.
class SavedRecord {
 public:
  explicit SavedRecord(const char* filename)
      : content(QVTableToDisk->read(filename).value_or(Record())), file(filename) {}

  /// Answers whether the whole record lies on the disk already.
  bool save() { return QVTableToDisk->write(content, file); }
  /// Whether the last save succeeded.
  bool isSaved() const { return QVTableToDisk->isStored(file); }
  /// Calls the function when the last save succeeded, else after the next one that does. Answers whether it was called.
  bool whenSaved(std::function<void()> function) const { return QVTableToDisk->whenStored(file, std::move(function)); }

  Record content;

 private:
  const char* const file;
};
