#include "StorageBackends.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "Json.h"
#include "Persistent.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVTableToFile.h"

namespace {

constexpr char kDatabaseBackend[] = "qvenginelibrary.QVTableToDB";
constexpr char kFileBackend[] = "qvenginelibrary.QVTableToFile";
constexpr char kMetadataFile[] = "QVTableToDiskMetadata.db";
constexpr char kCopySuffix[] = "-copy";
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

}  // namespace

/// Which backend last wrote each file, in a small database beside the files.
class StorageBackends::Metadata {
 public:
  /// The module path of the backend.
  Found<std::string> writerOf(const StoredFile& file, int patience) {
    if (app().files.isMissing(kMetadataFile, file.directory)) return {};
    const Found<Ref<Database>> opened =
        open_connection_with_directory(entries, kMetadataFile, file.directory, patience);
    if (opened.finding != Finding::kFound) return {.finding = opened.finding, .failure = opened.failure};
    Found<std::string> writer;
    try {
      if (const Ref<MetadataEntry> entry = entryOf(file)) {
        writer = {Finding::kFound, entry->usedModulePath.value_or("")};
        recorded[file] = writer.content;
      }
    } catch (const std::exception& error) {
      writer = {.finding = findingOf(error), .failure = formatText(kSearchFailed, file.fileName, error.what())};
    }
    close_connection_with_log(entries);
    return writer;
  }

  /// The same as far as it is known without a look at the database; else empty.
  std::string knownWriterOf(const StoredFile& file) const {
    const auto known = recorded.find(file);
    return known == recorded.end() ? "" : known->second;
  }

  /// Answers whether it is recorded now.
  bool remember(const std::string& writer, const std::set<std::string>& names, Directory directory) {
    const auto isKnown = [&](const std::string& name) { return knownWriterOf({name, directory}) == writer; };
    if (std::ranges::all_of(names, isKnown)) return true;
    auto failure = record(writer, names, directory);
    if (failure) reportFailure("%s", failure->text);
    if (failure && failure->isLasting) {
      setAside(directory);
      failure = record(writer, names, directory);
    }
    if (failure) return false;
    for (const std::string& name : names) recorded[{name, directory}] = writer;
    return true;
  }
  void setAside(Directory directory) {
    app().files.setAside(kMetadataFile, directory);
    forget();
  }
  /// The database is gone.
  void forget() { recorded.clear(); }

 private:
  static constexpr char kSearchFailed[] = "QVTableToDiskMetadata: Failed to read '%s': %s";
  static constexpr char kWriteFailed[] = "QVTableToDiskMetadata: Failed to write to '%s': %s";

  std::optional<ChangeFailure> record(const std::string& writer, const std::set<std::string>& names,
                                      Directory directory) {
    const char* step = kWriteFailed;
    std::string current = kMetadataFile;
    const auto recordAll = [&] {
      for (const std::string& name : names) {
        current = name;
        step = kSearchFailed;
        Ref<MetadataEntry> entry = entryOf({name, directory});
        step = kWriteFailed;
        if (!entry) entry = make<MetadataEntry>();
        if (entry->usedModulePath.value_or("") == writer) continue;
        entry->filename = name;
        entry->usedModulePath = writer;
        entries.save(*entry);
        checkChanged(entries);
      }
    };
    return changeDatabase(entries, kMetadataFile, directory, recordAll,
                          [&](const char* error) { return formatText(step, current, error); });
  }

  Ref<MetadataEntry> entryOf(const StoredFile& file) {
    Ref<MetadataEntry> entry = entries.find_by(&MetadataEntry::filename, file.fileName)();
    const bool isRight = !entry || (entry->filename.value_or("") == file.fileName && entry->usedModulePath);
    if (!isRight) throw DatabaseError("found another file", DatabaseCode::kCorrupt);
    return entry;
  }

  PersistentClass<MetadataEntry> entries{"QVTableToDiskMetadata",
                                         {{"id", &MetadataEntry::id, "INTEGER PRIMARY KEY AUTOINCREMENT"},
                                          {"filename", &MetadataEntry::filename, "TEXT NOT NULL UNIQUE"},
                                          {"usedModulePath", &MetadataEntry::usedModulePath, "TEXT NOT NULL"}}};
  std::map<StoredFile, std::string> recorded;  ///< since the start
};

StorageBackends::StorageBackends() : metadata(std::make_unique<Metadata>()) {
  const auto configuration =
      gameConfiguration<QVTableToDiskConfig>("QVTableToDiskConfig").value_or(defaultConfiguration());
  patience = configuration.patience;
  primary = {configuration.primary, loadBackend(configuration.primary)};
  check(primary.module != nullptr, "QVTableToDisk: invalid primary module");
  for (const std::string& path : configuration.fallback) {
    const Ref<TableBackend> module = loadBackend(path);
    if (module && module != primary.module) fallbacks.push_back({path, module});
  }
}

StorageBackends::~StorageBackends() = default;

// --- finding -------------------------------------------------------------------------------------------------------

Found<Record> StorageBackends::find(const StoredFile& file, bool isAwaited) {
  isToldAlready = isAwaited;
  return file.directory == Directory::kResource ? findResource(file) : findStored(file);
}

Found<Record> StorageBackends::findStored(const StoredFile& file) {
  const std::optional<Backend> recorded = recordedBackend(file);
  for (const Backend& holder : holders(recorded)) {
    const auto look = [&](int wait) { return holder.module->look(file.fileName, file.directory, wait); };
    Found<Record> stored = patiently(look);
    const bool isDamaged = stored.finding == Finding::kDamaged;
    if (isDamaged) {
      holder.module->setAside(file.fileName, file.directory);
      stored = look(0);
    }
    if (stored.finding == Finding::kFound) {
      keepCopy(file, stored.content);
      // What was left behind by a program that was killed must not come back at a later start.
      if (holder.module == primary.module) isPrimaryAlone({file.fileName}, file.directory);
    }
    if (stored.finding == Finding::kFound || stored.finding == Finding::kNotNow) return stored;

    if (recorded && holder.module == recorded->module) reportFailure(kReadFailed, file.fileName, holder.path);
    // Only a fallback's record goes for a good reason: the primary has saved the next one.
    if (!isDamaged && holder.module != primary.module) continue;
    Found<Record> copy = readCopy(file);
    if (copy.finding == Finding::kFound) store({{file.fileName, copy.content}}, file.directory);
    if (copy.finding == Finding::kFound || copy.finding == Finding::kNotNow) return copy;
  }
  return {};
}

std::vector<StorageBackends::Backend> StorageBackends::holders(const std::optional<Backend>& recorded) const {
  // A save by the primary removes what the others hold, so whatever they do hold is newer. Only records from before
  // that rule may be older, and of these it is known who has written last.
  std::vector<Backend> all;
  const auto add = [&](const Backend& backend) {
    if (std::ranges::count(all, backend.module, &Backend::module) == 0) all.push_back(backend);
  };
  if (recorded) add(*recorded);
  for (const Backend& fallback : fallbacks) add(fallback);
  add(primary);
  return all;
}

std::optional<StorageBackends::Backend> StorageBackends::recordedBackend(const StoredFile& file) {
  const Found<std::string> writer = patiently([&](int wait) { return metadata->writerOf(file, wait); });
  if (writer.finding == Finding::kDamaged) metadata->setAside(file.directory);
  if (writer.finding != Finding::kFound) return std::nullopt;
  // The name comes from a file that anybody can change, and loading a module runs it.
  const std::string& path = writer.content;
  bool isKnown = path == kDatabaseBackend || path == kFileBackend || path == primary.path;
  for (const Backend& fallback : fallbacks) isKnown |= path == fallback.path;
  if (const Ref<TableBackend> module = isKnown ? loadBackend(path) : nullptr) return Backend{path, module};
  reportFailure("QVTableToDiskMetadata: Invalid module for '%s': %s", file.fileName, path);
  return std::nullopt;
}

Found<Record> StorageBackends::findResource(const StoredFile& file) {
  const Found<Record> stored = QVTableToFile->look(file.fileName, file.directory);
  if (!stored.failure.empty()) reportFailure("%s", stored.failure);
  if (stored.finding == Finding::kFound) return stored;
  reportFailure(kReadFailed, file.fileName, kFileBackend);
  return {};
}

template <class Look>
std::invoke_result_t<Look, int> StorageBackends::patiently(Look look) {
  using std::chrono::steady_clock;
  for (;;) {
    const auto begin = steady_clock::now();
    const int wait = std::min(patience, kUsualPatience);
    const auto found = look(wait);
    const bool isPassing = found.finding == Finding::kNotNow;
    if (!isPassing || patience == 0) {
      if (!found.failure.empty() && !(isPassing && isToldAlready)) reportFailure("%s", found.failure);
      return found;
    }
    std::this_thread::sleep_until(begin + std::chrono::milliseconds(wait));
    const auto passed = std::chrono::duration_cast<std::chrono::milliseconds>(steady_clock::now() - begin);
    patience = std::max(0, patience - static_cast<int>(passed.count()));
  }
}

// --- copies of the last start --------------------------------------------------------------------------------------

void StorageBackends::keepCopy(const StoredFile& file, const Record& record) {
  if (file.directory != Directory::kDocuments || !copied.insert(file).second) return;
  // Nobody waits for the disk here: a power cut may cost the copy, but not what it was made from as well.
  app().files.replace(file.fileName + kCopySuffix, file.directory, encodeJson(record), Care::kUsual);
}

bool StorageBackends::removeCopy(const StoredFile& file) const {
  const std::string copy = file.fileName + kCopySuffix;
  return app().files.remove(copy, file.directory) || app().files.isMissing(copy, file.directory);
}

Found<Record> StorageBackends::readCopy(const StoredFile& file) {
  if (file.directory != Directory::kDocuments) return {};
  return patiently([&](int) { return QVTableToFile->look(file.fileName + kCopySuffix, file.directory); });
}

// --- storing -------------------------------------------------------------------------------------------------------

std::set<std::string> StorageBackends::store(NamedRecords records, Directory directory) {
  std::set<std::string> stored;
  if (bringBack(records, directory)) stored = storeWith(primary, records, directory);
  // A database that can't be written must not cost all that the player does from now on.
  for (const Backend& fallback : fallbacks) {
    std::erase_if(records, [&](const auto& record) { return stored.contains(record.first); });
    if (records.empty()) break;
    stored.merge(storeWith(fallback, records, directory));
  }
  return stored;
}

bool StorageBackends::bringBack(const NamedRecords& records, Directory directory) {
  NamedRecords away;
  for (const Backend& fallback : fallbacks) {
    for (const auto& [name, record] : records) {
      if (metadata->knownWriterOf({name, directory}) != fallback.path) continue;
      const Found<Record> held = fallback.module->look(name, directory, 0);
      if (held.finding == Finding::kFound) away.emplace_back(name, held.content);
    }
  }
  return away.empty() || storeWith(primary, away, directory).size() == away.size();
}

std::set<std::string> StorageBackends::storeWith(const Backend& writer, const NamedRecords& records,
                                                 Directory directory) {
  std::set<std::string> written = writer.module->writeAll(records, directory);
  if (!written.empty() && !isFoundNext(writer, written, directory)) written.clear();
  return written;
}

bool StorageBackends::isFoundNext(const Backend& writer, const std::set<std::string>& names, Directory directory) {
  const bool isRecorded = metadata->remember(writer.path, names, directory);  // all of them change their place at once
  const bool isPrimary = writer.module == primary.module;
  const bool isAlone = isPrimary && isPrimaryAlone(names, directory);
  if (isRecorded || isAlone) return true;
  // No record of the writer is better than a wrong one: what a fallback holds then counts as the newer one.
  metadata->forget();
  return !isPrimary && app().files.remove(kMetadataFile, directory, Care::kReachDisk);
}

bool StorageBackends::isPrimaryAlone(const std::set<std::string>& names, Directory directory) {
  bool isAlone = true;
  for (const Backend& fallback : fallbacks) {
    for (const std::string& name : names) isAlone &= fallback.module->remove(name, directory);
  }
  return isAlone;
}
