#pragma once

#include <functional>
#include <vector>

#include "Value.h"

/// A record of the player's with a file of its own. What must not happen before the record is safe waits for it here.
class SavedRecord {
 public:
  explicit SavedRecord(const char* filename);

  /// Answers whether the whole record lies on the disk now.
  bool save();
  /// Whether the last save succeeded.
  bool isSaved() const { return isSafe; }
  /// Calls the function when the last save succeeded, else after the next one that does. Answers whether it was called.
  bool whenSaved(std::function<void()> function);

  Record content;

 private:
  const char* const file;
  bool isSafe = true;
  std::vector<std::function<void()>> waiting;
};
