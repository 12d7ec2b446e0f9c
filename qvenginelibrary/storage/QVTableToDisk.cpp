#include "QVTableToDisk.h"

#include <algorithm>

#include "Json.h"
#include "QVTable.h"
#include "Timers.h"

namespace {

constexpr double kNextTry = 1000;

/// What the next start would read of it.
Record asStored(const Record& record) { return decodeJson(storedTextOf(record)).value_or(Value()).get(Record()); }

/// Gives a record what was stored. The records inside it stay the same ones too: whoever holds one must not go on with
/// the first values, and write them over the stored ones.
void takeOver(Record live, const Record& stored) {
  const Record before = shallowcopy(live);
  live.clear();
  for (const auto& [key, value] : stored.entries()) {
    const auto inner = before[key].as<Record>();
    const auto content = value.as<Record>();
    if (inner && content) takeOver(*inner, *content);
    live.set(key, inner && content ? Value(*inner) : value);
  }
}

}  // namespace

// --- reading -------------------------------------------------------------------------------------------------------

std::optional<Record> TableToDisk::read(const std::string& filename, Directory directory,
                                        const std::optional<StoredFile>& initial) {
  const StoredFile file{filename, directory};
  if (awaited.contains(file) && !hasArrived(file)) return awaited.at(file);
  const auto written = std::ranges::find(unstored, file, &Unstored::file);
  if (written != unstored.end()) return asStored(written->record);
  const Found<Record> stored = backends.find(file, !awaited.empty());
  if (stored.finding == Finding::kFound) return stored.content;
  if (stored.finding == Finding::kNotNow) return await(file);
  if (!initial) return std::nullopt;
  std::optional<Record> begun = read(initial->fileName, initial->directory);
  if (begun) write(asStored(*begun), filename, directory);
  return begun;
}

// --- what can't be read for now ------------------------------------------------------------------------------------

Record TableToDisk::await(const StoredFile& file) {
  if (awaited.empty()) tryLater();
  return awaited.try_emplace(file).first->second;
}

void TableToDisk::tryLater() {
  const auto tryNow = [self = Weak<TableToDisk>(this)] {
    if (!self) return;
    self->readAwaited();
    if (!self->awaited.empty()) self->tryLater();
  };
  app().timers.schedule(kNextTry, tryNow, 1);
}

void TableToDisk::readAwaited() {
  const std::map<StoredFile, Record> waiting = awaited;
  for (const auto& entry : waiting) hasArrived(entry.first);
}

bool TableToDisk::hasArrived(const StoredFile& file) {
  const Found<Record> stored = backends.find(file, true);
  if (stored.finding == Finding::kNotNow) return false;
  const auto arrived = awaited.extract(file);
  if (arrived && stored.finding == Finding::kFound) {
    Record& record = arrived.mapped();
    StoredRecordEvent event(file.fileName, record, asStored(record));
    takeOver(record, stored.content);
    app().events.dispatch(event);
  }
  storeLater();  // what was written into it meanwhile
  return true;
}

// --- writing -------------------------------------------------------------------------------------------------------

void TableToDisk::write(const Record& data, const std::string& filename, Directory directory) {
  check(directory != Directory::kResource, "Can't write to ResourceDirectory");
  const StoredFile file{filename, directory};
  const auto expected = awaited.find(file);
  // Else it is made of what stands in for the stored record, and must not take its place.
  if (expected == awaited.end() || expected->second == data) {
    std::erase_if(unstored, [&](const Unstored& other) { return other.file == file; });
    unstored.push_back({file, data});
  }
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
  readAwaited();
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
    written.isUnderWay = written.file.directory == directory && !awaited.contains(written.file);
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
  return awaited.contains(file) || std::ranges::count(unstored, file, &Unstored::file) > 0;
}

bool TableToDisk::isStored(const std::string& filename, Directory directory) {
  storeAll();
  return !isWaiting({filename, directory});
}

void TableToDisk::whenStored(const std::string& filename, std::function<void()> function) {
  const StoredFile file{filename};
  if (!isWaiting(file)) {
    app().guard(function);
  } else {
    toldWhenStored.emplace_back(file, std::move(function));
  }
}

bool TableToDisk::clear(const std::string& filename, Directory directory) {
  write(Record(), filename, directory);
  const bool isEmpty = isStored(filename, directory);
  return backends.removeCopy({filename, directory}) && isEmpty;
}
