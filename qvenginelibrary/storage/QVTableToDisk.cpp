#include "QVTableToDisk.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "Json.h"
#include "Persistent.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVTable.h"
#include "QVTableToFile.h"
#include "Timers.h"

namespace {

constexpr char kDatabaseBackend[] = "qvenginelibrary.QVTableToDB";
constexpr char kFileBackend[] = "qvenginelibrary.QVTableToFile";
constexpr char kMetadataFile[] = "QVTableToDiskMetadata.db";
constexpr char kCopySuffix[] = "-copy";
constexpr double kNextTry = 1000;
constexpr char kReadFailed[] = "QVTableToDisk: read for '%s' failed with saved module '%s'";

struct MetadataEntry : PersistentObject {
  Attribute<std::int64_t> id;
  Attribute<std::string> filename;
  Attribute<std::string> usedModulePath;
};

QVTableToDiskConfig defaultConfiguration() {
  return {.primary = platform->simulator ? kFileBackend : kDatabaseBackend, .fallback = {kFileBackend}};
}

/// Nothing when there is no such module.
Ref<TableBackend> loadBackend(const std::string& path) {
  if (!app().modules.isKnown(path)) return {};
  return Ref<TableBackend>(app().modules.require(path).peek<TableBackend>());
}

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

/// Which backend last wrote each file, in a small database beside the files.
class TableToDisk::Metadata {
 public:
  /// The module path of the backend.
  Found<std::string> writerOf(const StoredFile& file, int patience) {
    const Found<Ref<Database>> opened = connect(entries, kMetadataFile, file.directory, patience);
    if (opened.finding != Finding::kFound) return {.finding = opened.finding, .failure = opened.failure};
    Found<std::string> writer;
    try {
      if (const Ref<MetadataEntry> entry = entryOf(file))
        writer = {Finding::kFound, entry->usedModulePath.value_or("")};
    } catch (const std::exception& error) {
      writer = {.finding = findingOf(error), .failure = formatText(kSearchFailed, file.fileName, error.what())};
    }
    close_connection_with_log(entries);
    return writer;
  }

  /// Answers whether it is recorded now.
  bool remember(const std::string& writer, const StoredFile& file) {
    const auto known = recorded.find(file);
    if (known != recorded.end() && known->second == writer) return true;
    const bool isRecorded = record(writer, file);
    if (isRecorded) recorded[file] = writer;
    return isRecorded;
  }
  /// The database is gone.
  void forget() { recorded.clear(); }

 private:
  static constexpr char kSearchFailed[] = "QVTableToDiskMetadata: Failed to read '%s': %s";
  static constexpr char kWriteFailed[] = "QVTableToDiskMetadata: Failed to write to '%s': %s";

  bool record(const std::string& writer, const StoredFile& file) {
    if (!open_connection_with_directory(entries, kMetadataFile, file.directory)) return false;
    Ref<MetadataEntry> entry;
    bool isRight = attempt([&] { entry = entryOf(file); }, kSearchFailed, file.fileName);
    if (isRight && !entry) {
      entry = make<MetadataEntry>();
      entry->filename = file.fileName;
    }
    if (isRight && entry->usedModulePath.value_or("") != writer) {
      entry->usedModulePath = writer;
      isRight = attempt([&] { entries.save(*entry); }, kWriteFailed, file.fileName);
    }
    close_connection_with_log(entries);
    return isRight;
  }

  Ref<MetadataEntry> entryOf(const StoredFile& file) {
    Ref<MetadataEntry> entry = entries.find_by(&MetadataEntry::filename, file.fileName)();
    const bool isRight = !entry || entry->filename.value_or("") == file.fileName;
    if (!isRight) throw DatabaseError("found another file", DatabaseCode::kCorrupt);
    return entry;
  }

  PersistentClass<MetadataEntry> entries{"QVTableToDiskMetadata",
                                         {{"id", &MetadataEntry::id, "INTEGER PRIMARY KEY AUTOINCREMENT"},
                                          {"filename", &MetadataEntry::filename, "TEXT NOT NULL UNIQUE"},
                                          {"usedModulePath", &MetadataEntry::usedModulePath, "TEXT NOT NULL"}}};
  std::map<StoredFile, std::string> recorded;  ///< since the start
};

// --- reading -------------------------------------------------------------------------------------------------------

TableToDisk::TableToDisk() : metadata(std::make_unique<Metadata>()) {
  const auto configuration =
      gameConfiguration<QVTableToDiskConfig>("QVTableToDiskConfig").value_or(defaultConfiguration());
  patience = configuration.patience;
  primary = {configuration.primary, loadBackend(configuration.primary)};
  check(primary.module != nullptr, "QVTableToDisk: invalid primary module");
  for (const std::string& path : configuration.fallback) {
    if (const Ref<TableBackend> module = loadBackend(path)) fallbacks.push_back({path, module});
  }
}

TableToDisk::~TableToDisk() = default;

std::optional<Record> TableToDisk::read(const std::string& filename, Directory directory,
                                        const std::optional<StoredFile>& initial) {
  const StoredFile file{filename, directory};
  if (const auto written = waiting.find(file); written != waiting.end()) return copy(written->second);
  if (awaited.contains(file) && !hasArrived(file)) return awaited.at(file);
  const Found<Record> stored = directory == Directory::kResource ? readResource(file) : readStored(file);
  if (stored.finding == Finding::kFound) return stored.content;
  if (stored.finding == Finding::kNotNow) return await(file);
  if (!initial) return std::nullopt;
  std::optional<Record> begun = read(initial->fileName, initial->directory);
  if (begun) write(*begun, filename, directory);
  return begun;
}

Found<Record> TableToDisk::readResource(const StoredFile& file) {
  const Found<Record> stored = QVTableToFile->look(file.fileName, file.directory);
  if (!stored.failure.empty()) reportFailure("%s", stored.failure);
  if (stored.finding == Finding::kFound) return stored;
  reportFailure(kReadFailed, file.fileName, kFileBackend);
  return {};
}

Found<Record> TableToDisk::readStored(const StoredFile& file) {
  const std::optional<Backend> recorded = recordedBackend(file);
  for (const Backend& holder : holders(recorded)) {
    const Found<Record> stored =
        patiently([&](int wait) { return holder.module->look(file.fileName, file.directory, wait); });
    if (stored.finding == Finding::kFound) keepCopy(file, stored.content);
    if (stored.finding == Finding::kFound || stored.finding == Finding::kNotNow) return stored;

    if (recorded && holder.module == recorded->module) reportFailure(kReadFailed, file.fileName, holder.path);
    const bool isDamaged = stored.finding == Finding::kDamaged;
    if (isDamaged) holder.module->setAside(file.fileName, file.directory);
    // Only a fallback's record goes for a good reason: the primary has saved the next one.
    if (!isDamaged && holder.module != primary.module) continue;
    Found<Record> copy = readCopy(file);
    if (copy.finding == Finding::kFound) store(copy.content, file);
    if (copy.finding == Finding::kFound || copy.finding == Finding::kNotNow) return copy;
  }
  return {};
}

std::vector<TableToDisk::Backend> TableToDisk::holders(const std::optional<Backend>& recorded) const {
  // A save by the primary removes what the others hold, so whatever they do hold is newer. Only records from before
  // that rule may be older, and of these it is known who has written last.
  std::vector<Backend> all;
  const auto add = [&](const Backend& backend) {
    if (std::ranges::count(all, backend.module, &Backend::module) == 0) all.push_back(backend);
  };
  if (recorded) add(*recorded);
  for (const Backend& fallback : fallbacks) {
    if (fallback.module != primary.module) add(fallback);
  }
  add(primary);
  return all;
}

std::optional<TableToDisk::Backend> TableToDisk::recordedBackend(const StoredFile& file) {
  const Found<std::string> writer = patiently([&](int wait) { return metadata->writerOf(file, wait); });
  if (writer.finding == Finding::kDamaged) {
    app().files.setAside(kMetadataFile, file.directory);
    metadata->forget();
  }
  if (writer.finding != Finding::kFound) return std::nullopt;
  // The name comes from a file that anybody can change, and loading a module runs it.
  const std::string& path = writer.content;
  bool isKnown = path == kDatabaseBackend || path == kFileBackend || path == primary.path;
  for (const Backend& fallback : fallbacks) isKnown |= path == fallback.path;
  if (const Ref<TableBackend> module = isKnown ? loadBackend(path) : nullptr) return Backend{path, module};
  reportFailure("QVTableToDiskMetadata: Invalid module for '%s': %s", file.fileName, path);
  return std::nullopt;
}

// --- copies of the last start --------------------------------------------------------------------------------------

void TableToDisk::keepCopy(const StoredFile& file, const Record& record) {
  if (file.directory != Directory::kDocuments || !copied.insert(file).second) return;
  // Nobody waits for the disk here: a power cut may cost the copy, but not what it was made from as well.
  app().files.replace(file.fileName + kCopySuffix, file.directory, encodeJson(record), Care::kUsual);
}

Found<Record> TableToDisk::readCopy(const StoredFile& file) {
  if (file.directory != Directory::kDocuments) return {};
  return patiently([&](int) { return QVTableToFile->look(file.fileName + kCopySuffix, file.directory); });
}

// --- what can't be read for now ------------------------------------------------------------------------------------

template <class Look>
std::invoke_result_t<Look, int> TableToDisk::patiently(Look look) {
  using std::chrono::steady_clock;
  for (;;) {
    const auto begin = steady_clock::now();
    const int wait = std::min(patience, kUsualPatience);
    const auto found = look(wait);
    const bool isPassing = found.finding == Finding::kNotNow;
    if (!isPassing || patience == 0) {
      const bool isToldAlready = isPassing && !awaited.empty();
      if (!found.failure.empty() && !isToldAlready) reportFailure("%s", found.failure);
      return found;
    }
    std::this_thread::sleep_until(begin + std::chrono::milliseconds(wait));
    const auto passed = std::chrono::duration_cast<std::chrono::milliseconds>(steady_clock::now() - begin);
    patience = std::max(0, patience - static_cast<int>(passed.count()));
  }
}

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
  const Found<Record> stored = readStored(file);
  if (stored.finding == Finding::kNotNow) return false;
  const auto arrived = awaited.extract(file);
  if (!arrived || stored.finding == Finding::kNone) return true;
  Record& record = arrived.mapped();
  StoredRecordEvent event(file.fileName, record, copy(record));
  takeOver(record, stored.content);
  app().events.dispatch(event);
  return true;
}

// --- writing -------------------------------------------------------------------------------------------------------

bool TableToDisk::write(const Record& data, const std::string& filename, Directory directory) {
  check(directory != Directory::kResource, "Can't write to ResourceDirectory");
  const StoredFile file{filename, directory};
  unsafe.try_emplace(file);
  const bool isFirst = waiting.empty();
  waiting.insert_or_assign(file, data);
  if (isFirst) {
    app().afterFrame([self = Weak<TableToDisk>(this)] {
      if (const Ref<TableToDisk> alive = self.lock()) alive->writeWaiting();
    });
  }
  return !unsafe.contains(file);
}

void TableToDisk::writeWaiting() {
  const std::map<StoredFile, Record> due = std::exchange(waiting, {});
  const bool areWritten = due.size() > 1 && awaited.empty() && primary.module->writeAll(due);
  for (const auto& [file, data] : due) {
    const bool isSafe = areWritten ? isFoundNext(primary, file) : writeAlone(data, file);
    if (!isSafe || waiting.contains(file)) continue;  // it may have been written again meanwhile
    const auto safe = unsafe.extract(file);
    if (!safe) continue;
    for (const auto& function : safe.mapped()) app().guard(function);
  }
}

bool TableToDisk::writeAlone(const Record& data, const StoredFile& file) {
  if (const auto expected = awaited.find(file); expected != awaited.end()) {
    const bool isLive = expected->second == data;  // else it is made of what stood in for the stored record
    if (!hasArrived(file) || !isLive) return false;
  }
  return store(data, file);
}

bool TableToDisk::isStored(const std::string& filename, Directory directory) {
  writeWaiting();
  return !unsafe.contains({filename, directory});
}

bool TableToDisk::whenStored(const std::string& filename, std::function<void()> function) {
  const bool isNow = isStored(filename);
  if (isNow) {
    app().guard(function);
  } else {
    unsafe[{filename}].push_back(std::move(function));
  }
  return isNow;
}

bool TableToDisk::clear(const std::string& filename, Directory directory) {
  write(Record(), filename, directory);
  const bool isEmpty = isStored(filename, directory);
  const std::string copy = filename + kCopySuffix;
  return (app().files.remove(copy, directory) || app().files.isMissing(copy, directory)) && isEmpty;
}

bool TableToDisk::store(const Record& data, const StoredFile& file) {
  std::vector<Backend> writers = {primary};
  for (const Backend& fallback : fallbacks) {
    if (fallback.module != primary.module) writers.push_back(fallback);
  }
  // A database that is damaged for good must not cost all that the player does from now on.
  const auto writer = std::ranges::find_if(
      writers, [&](const Backend& backend) { return backend.module->write(data, file.fileName, file.directory); });
  return writer != writers.end() && isFoundNext(*writer, file);
}

bool TableToDisk::isFoundNext(const Backend& writer, const StoredFile& file) {
  const bool isPrimary = writer.module == primary.module;
  bool isAlone = isPrimary;
  for (const Backend& fallback : fallbacks) {
    if (isPrimary && fallback.module != primary.module) {
      isAlone &= fallback.module->remove(file.fileName, file.directory);
    }
  }
  if (metadata->remember(writer.path, file) || isAlone) return true;
  // No record of the writer is better than a wrong one: what a fallback holds then counts as the newer one.
  metadata->forget();
  return !isPrimary && app().files.remove(kMetadataFile, file.directory);
}
