#pragma once

#include <functional>

#include "QVTableToDisk.h"

/// A record of the player's with a file of its own. What must not happen before the record is safe waits for it here.
class SavedRecord {
 public:
  explicit SavedRecord(const char* filename)
      : content(QVTableToDisk->read(filename).value_or(Record())), file(filename) {}

  /// With this step of the program, as it is at the end of it.
  void save() const { QVTableToDisk->write(content, file); }
  /// Calls the function when all that was saved is safe: now, or as soon as it is.
  void whenSaved(std::function<void()> function) const { QVTableToDisk->whenStored(file, std::move(function)); }

  Record content;

 private:
  const char* const file;
};
