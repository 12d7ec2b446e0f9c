#include "QVTableToDisk.h"

#include <algorithm>
#include <filesystem>

#include "Persistent.h"
#include "QVConfiguration.h"
#include "QVDevices.h"

namespace {

constexpr char kDatabaseBackend[] = "qvenginelibrary.QVTableToDB";
constexpr char kFileBackend[] = "qvenginelibrary.QVTableToFile";
constexpr char kMetadataFile[] = "QVTableToDiskMetadata.db";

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

/// When the file on the disk that holds the record was last written; nothing when there is none.
std::optional<std::filesystem::file_time_type> lastWriting(const Ref<TableBackend>& backend,
                                                           const std::string& filename, Directory directory) {
  const std::optional<std::string> path = app().files.path(backend->holderOf(filename), directory);
  if (!path) return std::nullopt;
  std::error_code missing;
  const auto time = std::filesystem::last_write_time(*path, missing);
  return missing ? std::nullopt : std::optional(time);
}

}  // namespace

/// Which backend last wrote each file, in a small database beside the files.
class TableToDisk::Metadata {
 public:
  /// The module path of the backend, or nothing.
  std::optional<std::string> writerOf(const std::string& filename, Directory directory) {
    if (!open_connection_with_directory(entries, kMetadataFile, directory)) return std::nullopt;
    const Ref<MetadataEntry> entry = entryOf(filename);
    close_connection_with_log(entries);
    return entry ? std::optional(entry->usedModulePath.value_or("")) : std::nullopt;
  }

  void remember(const std::string& writer, const std::string& filename, Directory directory) {
    if (!open_connection_with_directory(entries, kMetadataFile, directory)) return;
    Ref<MetadataEntry> entry = entryOf(filename);
    const bool isNew = !entry;
    if (isNew) {
      entry = make<MetadataEntry>();
      entry->filename = filename;
    }
    bool isRight = entry->usedModulePath.value_or("") == writer;
    if (!isRight) {
      entry->usedModulePath = writer;
      isRight = attempt([&] { entries.save(*entry); }, "QVTableToDiskMetadata: Failed to write to '%s': %s", filename);
    }
    close_connection_with_log(entries);
    // None is better than a wrong one, which would bring back an old state of the file.
    if (!isRight && !isNew) app().files.remove(kMetadataFile, directory);
  }

 private:
  Ref<MetadataEntry> entryOf(const std::string& filename) {
    Ref<MetadataEntry> entry;
    attempt([&] { entry = entries.find_by(&MetadataEntry::filename, filename)(); },
            "QVTableToDiskMetadata: Failed to read '%s': %s", filename);
    return entry;
  }

  PersistentClass<MetadataEntry> entries{"QVTableToDiskMetadata",
                                         {{"id", &MetadataEntry::id, "INTEGER PRIMARY KEY AUTOINCREMENT"},
                                          {"filename", &MetadataEntry::filename, "TEXT NOT NULL UNIQUE"},
                                          {"usedModulePath", &MetadataEntry::usedModulePath, "TEXT NOT NULL"}}};
};

// --- the facade ----------------------------------------------------------------------------------------------------

TableToDisk::TableToDisk() : metadata(std::make_unique<Metadata>()) {
  const auto configuration =
      gameConfiguration<QVTableToDiskConfig>("QVTableToDiskConfig").value_or(defaultConfiguration());
  primary = {configuration.primary, loadBackend(configuration.primary)};
  check(primary.module != nullptr, "QVTableToDisk: invalid primary module");
  for (const std::string& path : configuration.fallback) {
    if (const Ref<TableBackend> module = loadBackend(path)) fallbacks.push_back({path, module});
  }
}

TableToDisk::~TableToDisk() = default;

std::optional<Record> TableToDisk::read(const std::string& filename, Directory directory,
                                        const std::optional<StoredFile>& initial) {
  if (auto stored = readStored(filename, directory)) return stored;
  if (!initial) return std::nullopt;
  std::optional<Record> copied = read(initial->fileName, initial->directory);
  if (copied) write(*copied, filename, directory);
  return copied;
}

std::optional<Record> TableToDisk::readStored(const std::string& filename, Directory directory) {
  const std::optional<Backend> recorded = recordedBackend(filename, directory);
  if (recorded) {
    if (auto stored = recorded->module->read(filename, directory)) return stored;
    reportFailure("QVTableToDisk: read for '%s' failed with saved module '%s'", filename, recorded->path);
  }
  for (const Backend& other : otherBackends(recorded, filename, directory)) {
    if (auto stored = other.module->read(filename, directory)) return stored;
  }
  return std::nullopt;
}

std::vector<TableToDisk::Backend> TableToDisk::otherBackends(const std::optional<Backend>& recorded,
                                                             const std::string& filename, Directory directory) const {
  std::vector<Backend> others = fallbacks;
  const bool isFallback = std::ranges::count(fallbacks, primary.module, &Backend::module) > 0;
  const bool isAsked = isFallback || (recorded && recorded->module == primary.module);
  if (isAsked || directory == Directory::kResource) return others;
  // The metadata may be lost while the file itself is not: nobody may take it for missing and write over it. What was
  // written last counts, since a fallback may hold an old copy as well as what the primary could not store.
  if (const auto written = lastWriting(primary.module, filename, directory)) {
    const auto isOlder = [&](const Backend& other) { return lastWriting(other.module, filename, directory) < written; };
    others.insert(std::ranges::find_if(others, isOlder), primary);
  }
  return others;
}

std::optional<TableToDisk::Backend> TableToDisk::recordedBackend(const std::string& filename, Directory directory) {
  if (directory == Directory::kResource) return Backend{kFileBackend, loadBackend(kFileBackend)};
  const std::optional<std::string> path = metadata->writerOf(filename, directory);
  if (!path) return std::nullopt;
  // The name comes from a file that anybody can change, and loading a module runs it.
  bool isKnown = path == kDatabaseBackend || path == kFileBackend || path == primary.path;
  for (const Backend& fallback : fallbacks) isKnown |= path == fallback.path;
  const Ref<TableBackend> module = isKnown ? loadBackend(*path) : nullptr;
  if (module) return Backend{*path, module};
  reportFailure("QVTableToDiskMetadata: Invalid module for '%s': %s", filename, *path);
  return std::nullopt;
}

bool TableToDisk::write(const Record& data, const std::string& filename, Directory directory) {
  check(directory != Directory::kResource, "Can't write to ResourceDirectory");
  std::vector<Backend> writers = {primary};
  for (const Backend& fallback : fallbacks) {
    if (fallback.module != primary.module) writers.push_back(fallback);
  }
  // A database that is damaged for good must not cost all that the player does from now on.
  for (const Backend& writer : writers) {
    if (!writer.module->write(data, filename, directory)) continue;
    metadata->remember(writer.path, filename, directory);
    return true;
  }
  return false;
}
