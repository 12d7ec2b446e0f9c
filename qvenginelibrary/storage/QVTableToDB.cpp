#include "QVTableToDB.h"

#include "Json.h"
#include "Persistent.h"

namespace {

constexpr char kDatabaseFile[] = "tables.db";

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

  Ref<Entry> entryOf(const std::string& fileName) {
    Ref<Entry> entry;
    attempt([&] { entry = find_by(&Entry::file, fileName)(); }, "QVTableToDB: Error searching for file '%s': %s",
            fileName);
    return entry;
  }
};

TableToDB::TableToDB() : entries(std::make_unique<Entries>()) {}
TableToDB::~TableToDB() = default;

std::string TableToDB::holderOf(const std::string&) const { return kDatabaseFile; }

std::optional<Record> TableToDB::read(const std::string& fileName, Directory directory,
                                      const std::optional<StoredFile>& initial) {
  Attribute<std::string> content;
  if (open_connection_with_directory(*entries, kDatabaseFile, directory)) {
    if (const Ref<Entry> entry = entries->entryOf(fileName)) content = entry->content;
    close_connection_with_log(*entries);
  }
  if (content) {
    const std::optional<Value> decoded = decodeJson(*content);
    if (decoded && decoded->isRecord()) return decoded->as<Record>();
    reportFailure("QVTableToDB: File '%s' is not a JSON file.", fileName);
  }
  if (!initial) return std::nullopt;
  std::optional<Record> copied = read(initial->fileName, initial->directory);
  if (copied) write(*copied, fileName, directory);
  return copied;
}

bool TableToDB::write(const Record& table, const std::string& fileName, Directory directory) {
  check(directory != Directory::kResource, "Can't write to ResourceDirectory");
  const std::string content = encodeJson(table);
  if (!open_connection_with_directory(*entries, kDatabaseFile, directory)) return false;
  Ref<Entry> entry = entries->entryOf(fileName);
  if (!entry) {
    entry = make<Entry>();
    entry->file = fileName;
  }
  entry->content = content;
  const bool isSaved = attempt([&] { entries->save(*entry); }, "QVTableToDB: Failed to write to '%s': %s", fileName);
  close_connection_with_log(*entries);
  return isSaved;
}
