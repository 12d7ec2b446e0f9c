#include "StorageBackends.h"

#include <algorithm>
#include <utility>

#include "Persistent.h"
#include "QVConfiguration.h"
#include "QVDevices.h"

namespace {

constexpr char kDatabaseBackend[] = "qvenginelibrary.QVTableToDB";
constexpr char kFileBackend[] = "qvenginelibrary.QVTableToFile";
constexpr char kMetadataFile[] = "QVTableToDiskMetadata.db";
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
  std::optional<std::string> writerOf(const StoredFile& file) {
    const auto pathOf = [&]() -> std::optional<std::string> {
      const Ref<MetadataEntry> entry = entryOf(file.fileName);
      return entry ? std::optional(entry->usedModulePath.value_or("")) : std::nullopt;
    };
    const Found<std::string> writer =
        readDatabase(entries, kMetadataFile, file.directory, pathOf,
                     [&](const char* error) { return formatText(kSearchFailed, file.fileName, error); });
    return writer.finding == Finding::kFound ? std::optional(writer.content) : std::nullopt;
  }

  void remember(const std::string& writer, const NamedRecords& records, Directory directory) {
    const char* step = kWriteFailed;
    std::string current = kMetadataFile;
    const auto recordAll = [&] {
      for (const auto& record : records) {
        current = record.first;
        step = kSearchFailed;
        Ref<MetadataEntry> entry = entryOf(current);
        step = kWriteFailed;
        if (!entry) entry = make<MetadataEntry>();
        if (entry->usedModulePath.value_or("") == writer) continue;
        entry->filename = current;
        entry->usedModulePath = writer;
        entries.save(*entry);
        checkChanged(entries);
      }
    };
    changeDatabase(entries, kMetadataFile, directory, recordAll,
                   [&](const char* error) { return formatText(step, current, error); });
  }

 private:
  static constexpr char kSearchFailed[] = "QVTableToDiskMetadata: Failed to read '%s': %s";
  static constexpr char kWriteFailed[] = "QVTableToDiskMetadata: Failed to write to '%s': %s";

  Ref<MetadataEntry> entryOf(const std::string& fileName) {
    Ref<MetadataEntry> entry = entries.find_by(&MetadataEntry::filename, fileName)();
    const bool isRight = !entry || (entry->filename.value_or("") == fileName && entry->usedModulePath);
    if (!isRight) throw DatabaseError("found another file", DatabaseCode::kCorrupt);
    return entry;
  }

  PersistentClass<MetadataEntry> entries{"QVTableToDiskMetadata",
                                         {{"id", &MetadataEntry::id, "INTEGER PRIMARY KEY AUTOINCREMENT"},
                                          {"filename", &MetadataEntry::filename, "TEXT NOT NULL UNIQUE"},
                                          {"usedModulePath", &MetadataEntry::usedModulePath, "TEXT NOT NULL"}},
                                         {.quote = "`"}};
};

StorageBackends::StorageBackends() : metadata(std::make_unique<Metadata>()) {
  const auto configuration =
      gameConfiguration<QVTableToDiskConfig>("QVTableToDiskConfig").value_or(defaultConfiguration());
  primary = {configuration.primary, loadBackend(configuration.primary)};
  check(primary.module != nullptr, "QVTableToDisk: invalid primary module");
  for (const std::string& path : configuration.fallback) {
    const Ref<TableBackend> module = loadBackend(path);
    if (module) fallbacks.push_back({path, module});
  }
}

StorageBackends::~StorageBackends() = default;

// --- finding -------------------------------------------------------------------------------------------------------

std::optional<Record> StorageBackends::find(const StoredFile& file) {
  if (unreadable.contains(file.directory)) return std::nullopt;
  const bool isResource = file.directory == Directory::kResource;
  const std::optional<Backend> recorded =
      isResource ? Backend{kFileBackend, loadBackend(kFileBackend)} : recordedBackend(file);
  bool isRecorded = recorded.has_value();
  for (const Backend& holder : holders(recorded, file.directory)) {
    const Found<Record> stored = holder.module->look(file.fileName, file.directory);
    if (stored.finding == Finding::kFound) return stored.content;
    if (std::exchange(isRecorded, false)) reportFailure(kReadFailed, file.fileName, holder.path);
    if (stored.finding == Finding::kNotNow && !isResource) {
      unreadable.insert(file.directory);
      return std::nullopt;
    }
  }
  return std::nullopt;
}

std::vector<StorageBackends::Backend> StorageBackends::holders(const std::optional<Backend>& recorded,
                                                               Directory directory) const {
  std::vector<Backend> all = fallbacks;
  if (recorded) all.insert(all.begin(), *recorded);
  const bool isAmongThem = std::ranges::count(all, primary.module, &Backend::module) > 0;
  if (!isAmongThem && directory != Directory::kResource) {
    all.insert(all.begin() + recorded.has_value(), primary);  // it has written all that is not recorded any more
  }
  return all;
}

std::optional<StorageBackends::Backend> StorageBackends::recordedBackend(const StoredFile& file) {
  const std::optional<std::string> path = metadata->writerOf(file);
  if (!path) return std::nullopt;
  // The name comes from a file that anybody can change, and loading a module runs it.
  bool isKnown = *path == kDatabaseBackend || *path == kFileBackend || *path == primary.path;
  for (const Backend& fallback : fallbacks) isKnown |= *path == fallback.path;
  if (const Ref<TableBackend> module = isKnown ? loadBackend(*path) : nullptr) return Backend{*path, module};
  reportFailure("QVTableToDiskMetadata: Invalid module for '%s': %s", file.fileName, *path);
  return std::nullopt;
}

// --- storing -------------------------------------------------------------------------------------------------------

std::set<std::string> StorageBackends::store(const NamedRecords& records, Directory directory) {
  if (unreadable.contains(directory)) return {};
  metadata->remember(primary.path, records, directory);
  return primary.module->writeAll(records, directory);
}
