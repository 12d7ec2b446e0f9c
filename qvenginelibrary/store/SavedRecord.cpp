#include "SavedRecord.h"

#include <utility>

#include "Application.h"
#include "QVTableToDisk.h"

SavedRecord::SavedRecord(const char* filename)
    : content(QVTableToDisk->read(filename).value_or(Record())), file(filename) {}

bool SavedRecord::save() {
  isSafe = false;  // also when an error ends the writing
  isSafe = QVTableToDisk->write(content, file);
  if (!isSafe) return false;
  const std::vector<std::function<void()>> due = std::exchange(waiting, {});
  for (const auto& function : due) app().guard(function);
  return true;
}

bool SavedRecord::whenSaved(std::function<void()> function) {
  if (isSafe) {
    app().guard(function);
  } else {
    waiting.push_back(std::move(function));
  }
  return isSafe;
}
