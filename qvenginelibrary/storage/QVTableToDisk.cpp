#include "QVTableToDisk.h"

#include <algorithm>

#include "Json.h"

namespace {

/// What the next start would read of it.
Record asStored(const Record& record) { return decodeJson(storedTextOf(record)).value_or(Value()).get(Record()); }

}  // namespace

// --- reading -------------------------------------------------------------------------------------------------------

std::optional<Record> TableToDisk::read(const std::string& filename, Directory directory,
                                        const std::optional<StoredFile>& initial) {
  const StoredFile file{filename, directory};
  const auto written = std::ranges::find(unstored, file, &Unstored::file);
  if (written != unstored.end()) return asStored(written->record);
  if (std::optional<Record> stored = backends.find(file)) return stored;
  if (!initial) return std::nullopt;
  std::optional<Record> begun = read(initial->fileName, initial->directory);
  if (begun) write(asStored(*begun), filename, directory);
  return begun;
}

// --- writing -------------------------------------------------------------------------------------------------------

void TableToDisk::write(const Record& data, const std::string& filename, Directory directory) {
  check(directory != Directory::kResource, "Can't write to ResourceDirectory");
  const StoredFile file{filename, directory};
  std::erase_if(unstored, [&](const Unstored& other) { return other.file == file; });
  unstored.push_back({file, data});
  storeLater();
}

void TableToDisk::storeLater() {
  if (std::exchange(isPutOff, true) || isStoring) return;
  app().afterStep([self = Weak<TableToDisk>(this)] {
    const Ref<TableToDisk> alive = self.lock();
    if (!alive) return;
    alive->isPutOff = false;
    alive->storeAll();
  });
}

void TableToDisk::storeAll() {
  if (isStoring) return;  // somebody was told of a failure
  const Ref<TableToDisk> alive(this);
  isStoring = true;
  std::set<Directory> directories;  // each has a database of its own
  for (const Unstored& written : unstored) directories.insert(written.file.directory);
  bool isAllStored = true;
  for (const Directory directory : directories) {
    isAllStored &= app().guard([&] { isAllStored &= storeAllIn(directory); });
  }
  isStoring = false;
  // After a failure, what was written meanwhile waits with the rest: it may have come of telling about the failure.
  if (std::exchange(isPutOff, false) && isAllStored) storeLater();
  tellWhatIsStored();
}

bool TableToDisk::storeAllIn(Directory directory) {
  NamedRecords due;
  for (Unstored& written : unstored) {
    written.isUnderWay = written.file.directory == directory;
    if (written.isUnderWay) due.emplace_back(written.file.fileName, written.record);
  }
  const std::set<std::string> stored = backends.store(due, directory);
  std::erase_if(unstored,
                [&](const Unstored& written) { return written.isUnderWay && stored.contains(written.file.fileName); });
  return stored.size() == due.size();
}

void TableToDisk::tellWhatIsStored() {
  std::vector<std::function<void()>> told;
  std::erase_if(toldWhenStored, [&](auto& entry) {
    if (isWaiting(entry.first)) return false;
    told.push_back(std::move(entry.second));
    return true;
  });
  for (const auto& function : told) app().guard(function);
}

bool TableToDisk::isWaiting(const StoredFile& file) const {
  return std::ranges::count(unstored, file, &Unstored::file) > 0;
}

void TableToDisk::whenStored(const std::string& filename, std::function<void()> function) {
  const StoredFile file{filename};
  if (!isWaiting(file)) {
    app().guard(function);
  } else {
    toldWhenStored.emplace_back(file, std::move(function));
  }
}
