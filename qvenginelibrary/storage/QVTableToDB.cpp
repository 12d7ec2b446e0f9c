#include "QVTableToDB.h"

#include <algorithm>

#include "Json.h"
#include "Persistent.h"

namespace {

constexpr char kDatabaseFile[] = "tables.db";
/// What the database itself may leave beside its file, which means nothing to the next one.
constexpr const char* kBesideDatabase[] = {"-journal", "-wal", "-shm"};

constexpr char kSearchFailed[] = "QVTableToDB: Error searching for file '%s': %s";
constexpr char kWriteFailed[] = "QVTableToDB: Failed to write to '%s': %s";
constexpr char kNotJson[] = "QVTableToDB: File '%s' is not a JSON file.";

struct Entry : PersistentObject {
  Attribute<std::int64_t> id;
  Attribute<std::string> file;
  Attribute<std::string> content;
};

}  // namespace

class TableToDB::Entries : public PersistentClass<Entry> {
 public:
  Entries()
      : PersistentClass("TableToDB", {{"id", &Entry::id, "INTEGER PRIMARY KEY"},
                                      {"file", &Entry::file, "CHAR UNIQUE NOT NULL"},
                                      {"content", &Entry::content, "CHAR"}}) {}

  /// Raises an error when it can't tell.
  Ref<Entry> entryOf(const std::string& fileName) {
    Ref<Entry> entry = find_by(&Entry::file, fileName)();
    // A damaged index leads to another file's row, which must be neither read nor written in its place.
    if (entry && entry->file.value_or("") != fileName)
      throw DatabaseError("found another file", DatabaseCode::kCorrupt);
    return entry;
  }

  /// Raises an error also when a damaged table has let the row be found, but not be changed.
  void keep(Entry& entry) {
    save(entry);
    if (connection()->changedRows() == 0) throw DatabaseError("changed no row", DatabaseCode::kCorrupt);
  }
};

TableToDB::TableToDB() : entries(std::make_unique<Entries>()) {}
TableToDB::~TableToDB() = default;

// --- reading -------------------------------------------------------------------------------------------------------

Found<std::string> TableToDB::textOf(const std::string& fileName, Directory directory, int patience) {
  if (app().files.isMissing(kDatabaseFile, directory)) return {};
  const Found<Ref<Database>> opened = connect(*entries, kDatabaseFile, directory, patience);
  if (opened.finding != Finding::kFound) return {.finding = opened.finding, .failure = opened.failure};
  Found<std::string> text;
  try {
    if (const Ref<Entry> entry = entries->entryOf(fileName)) text = {Finding::kFound, entry->content.value_or("")};
  } catch (const std::exception& error) {
    text = {.finding = findingOf(error), .failure = formatText(kSearchFailed, fileName, error.what())};
  }
  close_connection_with_log(*entries);
  return text;
}

Found<Record> TableToDB::look(const std::string& fileName, Directory directory, int patience) {
  const Found<std::string> text = textOf(fileName, directory, patience);
  if (text.finding != Finding::kFound) return {.finding = text.finding, .failure = text.failure};
  const std::optional<Value> decoded = decodeJson(text.content);
  if (decoded && decoded->isRecord()) return {Finding::kFound, *decoded->as<Record>()};
  return {.finding = Finding::kDamaged, .failure = formatText(kNotJson, fileName)};
}

std::optional<Record> TableToDB::read(const std::string& fileName, Directory directory,
                                      const std::optional<StoredFile>& initial) {
  const Found<Record> stored = look(fileName, directory, kUsualPatience);
  if (!stored.failure.empty()) reportFailure("%s", stored.failure);
  if (stored.finding == Finding::kFound) return stored.content;
  if (!initial || stored.finding == Finding::kNotNow) return std::nullopt;
  std::optional<Record> copied = read(initial->fileName, initial->directory);
  if (copied) write(*copied, fileName, directory);
  return copied;
}

// --- writing -------------------------------------------------------------------------------------------------------

bool TableToDB::write(const Record& table, const std::string& fileName, Directory directory) {
  check(directory != Directory::kResource, "Can't write to ResourceDirectory");
  return writeAll({{{fileName, directory}, table}});
}

bool TableToDB::writeAll(const std::map<StoredFile, Record>& tables) {
  const Directory directory = tables.begin()->first.directory;  // each has a database of its own
  if (std::ranges::any_of(tables, [&](const auto& entry) { return entry.first.directory != directory; })) return false;
  if (!open_connection_with_directory(*entries, kDatabaseFile, directory)) return false;
  bool areSaved = attempt([&] { entries->execute("BEGIN IMMEDIATE"); }, kWriteFailed, kDatabaseFile);
  for (const auto& [file, table] : tables) areSaved = areSaved && put(file.fileName, storedTextOf(table));
  areSaved = areSaved && attempt([&] { entries->execute("COMMIT"); }, kWriteFailed, kDatabaseFile);
  close_connection_with_log(*entries);  // which takes back all that was not committed
  return areSaved;
}

bool TableToDB::put(const std::string& fileName, const std::string& content) {
  Ref<Entry> entry;
  if (!attempt([&] { entry = entries->entryOf(fileName); }, kSearchFailed, fileName)) return false;
  if (!entry) {
    entry = make<Entry>();
    entry->file = fileName;
  }
  entry->content = content;
  return attempt([&] { entries->keep(*entry); }, kWriteFailed, fileName);
}

void TableToDB::setAside(const std::string& fileName, Directory directory) {
  const Found<std::string> text = textOf(fileName, directory, kUsualPatience);
  if (text.finding == Finding::kFound) {  // the other rows are none the worse for it
    app().files.write(fileName + kDamagedSuffix, directory, text.content);
  } else if (text.finding == Finding::kDamaged) {
    app().files.setAside(kDatabaseFile, directory);
    for (const char* suffix : kBesideDatabase) app().files.setAside(kDatabaseFile + std::string(suffix), directory);
  }
}

bool TableToDB::remove(const std::string& fileName, Directory directory) {
  if (app().files.isMissing(kDatabaseFile, directory)) return true;
  if (!open_connection_with_directory(*entries, kDatabaseFile, directory)) return false;
  const bool isRemoved = attempt(
      [&] {
        if (const Ref<Entry> entry = entries->entryOf(fileName)) entries->delete_(*entry);
      },
      kWriteFailed, fileName);
  close_connection_with_log(*entries);
  return isRemoved;
}
