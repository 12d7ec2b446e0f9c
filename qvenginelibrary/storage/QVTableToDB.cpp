#include "QVTableToDB.h"

#include "Json.h"
#include "Persistent.h"

namespace {

constexpr char kDatabaseFile[] = "tables.db", kNewDatabaseFile[] = "tables.db-new";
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
    const bool isRight = !entry || (entry->file.value_or("") == fileName && entry->content);
    if (!isRight) throw DatabaseError("found another file", DatabaseCode::kCorrupt);
    return entry;
  }
};

TableToDB::TableToDB() : entries(std::make_unique<Entries>()) {}
TableToDB::~TableToDB() = default;

// --- reading -------------------------------------------------------------------------------------------------------

Found<std::string> TableToDB::textOf(const std::string& fileName, Directory directory, int patience) {
  if (app().files.isMissing(kDatabaseFile, directory)) return {};
  const Found<Ref<Database>> opened = open_connection_with_directory(*entries, kDatabaseFile, directory, patience);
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

std::set<std::string> TableToDB::writeAll(const NamedRecords& tables, Directory directory) {
  check(directory != Directory::kResource, "Can't write to ResourceDirectory");
  Texts texts;
  std::set<std::string> names;
  for (const auto& [fileName, table] : tables) {
    texts[fileName] = storedTextOf(table);
    names.insert(fileName);
  }
  std::optional<ChangeFailure> failure = put(texts, kDatabaseFile, directory);
  if (failure) reportFailure("%s", failure->text);
  if (failure && failure->isLasting && renew(directory)) failure = put(texts, kDatabaseFile, directory);
  return failure ? std::set<std::string>() : names;
}

std::optional<ChangeFailure> TableToDB::put(const Texts& texts, const std::string& database, Directory directory) {
  const char* step = kWriteFailed;
  std::string current = database;
  const auto putAll = [&] {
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
  return changeDatabase(*entries, database, directory, putAll,
                        [&](const char* error) { return formatText(step, current, error); });
}

// --- damage --------------------------------------------------------------------------------------------------------

/// Damage may have given the columns other names, so each text is known by what it is.
Found<TableToDB::Texts> TableToDB::readableTexts(Directory directory) {
  const Found<Ref<Database>> opened = open_connection_with_directory(*entries, kDatabaseFile, directory);
  Found<Texts> texts{.finding = opened.finding};
  if (opened.finding != Finding::kFound) return texts;
  for (const char* order : {"ASC", "DESC"}) {  // what is damaged in the middle is read from both ends
    try {
      RecordRows rows = entries->nrows(std::string("SELECT * FROM tabletodb ORDER BY rowid ") + order);
      while (const std::optional<Record> row = rows()) {
        std::string fileName, content;
        for (const auto& [column, value] : row->entries()) {
          const std::string text = value.get("");
          const std::optional<Value> decoded = decodeJson(text);
          (decoded && decoded->isRecord() ? content : fileName) += text;
        }
        if (!fileName.empty() && !content.empty()) texts.content.emplace(fileName, content);
      }
      break;
    } catch (const std::exception& error) {
      texts.finding = findingOf(error);
    }
  }
  close_connection_with_log(*entries);
  return texts;
}

bool TableToDB::renew(Directory directory) {
  const Found<Texts> texts = readableTexts(directory);
  if (texts.finding == Finding::kNotNow || texts.finding == Finding::kNone) return false;
  const Files& files = app().files;
  const bool isAnyLeft = !texts.content.empty();
  if (isAnyLeft) {
    files.remove(kNewDatabaseFile, directory);
    if (put(texts.content, kNewDatabaseFile, directory)) return false;
    const auto old = files.read(kDatabaseFile, directory);
    files.write(kDatabaseFile + std::string(kDamagedSuffix), directory, old.value_or(""));
  } else {
    files.setAside(kDatabaseFile, directory);
  }
  for (const char* suffix : kBesideDatabase) files.setAside(kDatabaseFile + std::string(suffix), directory);
  return !isAnyLeft || files.rename(kNewDatabaseFile, kDatabaseFile, directory);
}

void TableToDB::setAside(const std::string& fileName, Directory directory) {
  const Found<std::string> text = textOf(fileName, directory, kUsualPatience);
  if (text.finding == Finding::kFound) {  // the other rows are none the worse for it
    app().files.write(fileName + kDamagedSuffix, directory, text.content);
  } else if (text.finding == Finding::kDamaged) {
    renew(directory);
  }
}

bool TableToDB::remove(const std::string& fileName, Directory directory) {
  if (app().files.isMissing(kDatabaseFile, directory)) return true;
  const auto failure = changeDatabase(
      *entries, kDatabaseFile, directory,
      [&] {
        if (const Ref<Entry> entry = entries->entryOf(fileName)) entries->delete_(*entry);
      },
      [&](const char* error) { return formatText(kWriteFailed, fileName, error); });
  if (failure) reportFailure("%s", failure->text);
  return !failure;
}
