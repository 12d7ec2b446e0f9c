#include "QVTableToDB.h"

#include <map>

#include "Json.h"
#include "Persistent.h"

namespace {

constexpr char kDatabaseFile[] = "tables.db";
constexpr char kSearchFailed[] = "QVTableToDB: Error searching for file '%s': %s";
constexpr char kWriteFailed[] = "QVTableToDB: Failed to write to '%s': %s";

std::string copyFile() { return std::string(kDatabaseFile) + kCopySuffix; }

std::optional<Record> recordIn(const std::string& text) {
  const std::optional<Value> decoded = decodeJson(text);
  return decoded ? decoded->as<Record>() : std::nullopt;
}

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
    // A damaged index leads to another file's row, which must be neither read nor written in its place, or to none.
    const bool isRight = entry ? entry->file.value_or("") == fileName && entry->content : !isHidden(fileName);
    if (!isRight) throw DatabaseError("found another file", DatabaseCode::kCorrupt);
    return entry;
  }

  /// Keeps what the database holds now, if all of it is whole, for the case that it turns out to be damaged.
  void keepCopy(Directory directory) {
    const std::vector<Record> told = connection()->run("PRAGMA integrity_check");
    if (told.size() != 1 || told[0]["integrity_check"].get("") != "ok") return;
    Rows next = find();
    while (const Ref<Entry> entry = next()) {
      if (!recordIn(entry->content.value_or(""))) return;
    }
    const std::optional<std::string> content = app().files.read(kDatabaseFile, directory);
    if (content) app().files.replace(copyFile(), directory, *content);
  }

 private:
  /// Whether there is a row that the index doesn't know.
  bool isHidden(const std::string& fileName) {
    const Value sought = fileName;
    return find_by_sql("SELECT * FROM " + table_name + " WHERE +file = ?", Arguments(&sought, 1))() != nullptr;
  }
};

TableToDB::TableToDB() : entries(std::make_unique<Entries>()) {}
TableToDB::~TableToDB() = default;

// --- reading -------------------------------------------------------------------------------------------------------

Found<Record> TableToDB::look(const std::string& fileName, Directory directory) {
  // The last start may have been killed when it had just put the database aside.
  const bool isLost = app().files.isMissing(kDatabaseFile, directory);
  if (isLost && !app().files.rename(copyFile(), kDatabaseFile, directory)) return {};
  const Found<Record> stored = lookIn(kDatabaseFile, fileName, directory);
  if (stored.finding != Finding::kDamaged || !app().files.exists(copyFile(), directory)) return stored;
  const Found<Record> copy = lookIn(copyFile(), fileName, directory);  // the other rows are none the worse for it
  if (copy.finding == Finding::kFound) write(copy.content, fileName, directory);  // no copy is made of damaged rows
  return copy.finding == Finding::kNone ? stored : copy;
}

Found<Record> TableToDB::lookIn(const std::string& database, const std::string& fileName, Directory directory) {
  const auto textOf = [&]() -> std::optional<std::string> {
    const Ref<Entry> entry = entries->entryOf(fileName);
    if (copied.insert(directory).second) entries->keepCopy(directory);
    return entry ? std::optional(entry->content.value_or("")) : std::nullopt;
  };
  const Found<std::string> text = readDatabase(*entries, database, directory, textOf, [&](const char* error) {
    return formatText(kSearchFailed, fileName, error);
  });
  if (text.finding != Finding::kFound) return {.finding = text.finding};
  if (const std::optional<Record> record = recordIn(text.content)) return {Finding::kFound, *record};
  app().files.write(fileName + kDamagedSuffix, directory, text.content);
  reportFailure("QVTableToDB: File '%s' is not a JSON file.", fileName);
  return {.finding = Finding::kDamaged};
}

std::optional<Record> TableToDB::read(const std::string& fileName, Directory directory,
                                      const std::optional<StoredFile>& initial) {
  const Found<Record> stored = look(fileName, directory);
  if (stored.finding == Finding::kFound) return stored.content;
  if (!initial || stored.finding == Finding::kNotNow) return std::nullopt;
  std::optional<Record> copied = read(initial->fileName, initial->directory);
  if (copied) write(*copied, fileName, directory);
  return copied;
}

// --- writing -------------------------------------------------------------------------------------------------------

std::set<std::string> TableToDB::writeAll(const NamedRecords& tables, Directory directory) {
  check(directory != Directory::kResource, "Can't write to ResourceDirectory");
  std::map<std::string, std::string> texts;  // first, as it may have failures to tell of
  std::set<std::string> names;
  for (const auto& [fileName, table] : tables) {
    texts[fileName] = storedTextOf(table);
    names.insert(fileName);
  }
  const char* step = kWriteFailed;
  std::string current = kDatabaseFile;
  const auto writeEach = [&] {
    for (const auto& [fileName, content] : texts) {
      current = fileName;
      step = kSearchFailed;
      Ref<Entry> entry = entries->entryOf(fileName);
      if (!entry) entry = make<Entry>();
      entry->file = fileName;
      entry->content = content;
      step = kWriteFailed;
      entries->save(*entry);
      checkChanged(*entries);
    }
  };
  const bool isWritten = changeDatabase(*entries, kDatabaseFile, directory, writeEach,
                                        [&](const char* error) { return formatText(step, current, error); });
  return isWritten ? names : std::set<std::string>();
}
