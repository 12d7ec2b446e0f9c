#include "QVTableToDiskCommon.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "Json.h"
#include "Persistent.h"

namespace {

/// A copy without the records that hold themselves or are nested too deeply. `around` are those that it lies in.
Record withoutEndless(const Record& record, std::vector<Record>& around) {
  Record copy;
  around.push_back(record);
  for (const auto& [key, value] : record.entries()) {
    const std::optional<Record> inner = value.as<Record>();
    if (!inner) {
      copy.set(key, value);
    } else if (around.size() < kDeepestJson && std::ranges::count(around, *inner) == 0) {
      copy.set(key, withoutEndless(*inner, around));
    }
  }
  around.pop_back();
  return copy;
}

/// Only the database itself can tell that it is damaged.
Finding findingOf(const std::exception& error) {
  const auto* const failure = dynamic_cast<const DatabaseError*>(&error);
  return failure && !isPassing(failure->code) ? Finding::kDamaged : Finding::kNotNow;
}

/// A file that can only be read gives way to a copy that can be written, unless a change is still under way in it.
bool renewDatabase(const std::string& dbFilename, Directory directory) {
  constexpr std::size_t kVersionToWrite = 18, kVersionToRead = 19;  // which a program has to know, says its header
  if (app().files.read(dbFilename + "-journal", directory).value_or("") != "") return false;
  std::optional<std::string> content = app().files.read(dbFilename, directory);
  if (!content || content->size() <= kVersionToRead) return false;
  (*content)[kVersionToWrite] = (*content)[kVersionToRead];
  return static_cast<bool>(app().files.replace(dbFilename, directory, *content));
}

/// With all that the database may have left beside its file, which would spoil the next one. Answers whether its copy
/// has taken its place.
bool setDatabaseAside(const std::string& dbFilename, Directory directory) {
  for (const char* suffix : {"-journal", "-wal", "-shm", ""}) app().files.setAside(dbFilename + suffix, directory);
  return app().files.rename(dbFilename + kCopySuffix, dbFilename, directory).isDone;
}

enum class Change { kDone, kNotNow, kReadOnly, kNever };

Change tryToChange(PersistentTable& table, const std::string& dbFilename, Directory directory,
                   const std::function<void()>& statements, const DescribeError& describe) {
  const Finding opened = open_connection_with_directory(table, dbFilename, directory);
  if (opened != Finding::kFound) return opened == Finding::kDamaged ? Change::kNever : Change::kNotNow;
  Change change = Change::kDone;
  std::string failure;
  try {
    table.execute("BEGIN IMMEDIATE");
    statements();
    table.execute("COMMIT");
  } catch (const std::exception& error) {
    const auto* const refused = dynamic_cast<const DatabaseError*>(&error);
    const bool isReadOnly = refused && refused->code == DatabaseCode::kReadOnly;
    change = isReadOnly ? Change::kReadOnly : findingOf(error) == Finding::kDamaged ? Change::kNever : Change::kNotNow;
    failure = describe(error.what());
  }
  close_connection_with_log(table);
  if (change != Change::kDone) reportFailure("%s", failure);  // whoever hears of it may want to use the database
  return change;
}

}  // namespace

std::string storedTextOf(const Record& record) {
  try {
    return encodeJson(record);
  } catch (const Error& error) {
    reportFailure("%s", error.what());
  }
  std::vector<Record> around;
  return encodeJson(withoutEndless(record, around));
}

Finding open_connection_with_directory(PersistentTable& table, const std::string& dbFilename, Directory directory) {
  constexpr int kPatience = 250;  // milliseconds
  const std::optional<std::string> path = app().files.path(dbFilename, directory);
  if (!path) return Finding::kNone;
  std::error_code ignored;
  if (std::filesystem::file_size(*path, ignored) == 0) return Finding::kDamaged;  // it would pass for a new one
  if (table.connection()) {
    reportFailure("%s: trying to re-open connection to database %s", table.name, *path);
  }
  const char* failure = "%s: establish_connection to '%s' failed: %s";
  try {
    const Ref<Database> database = table.establish_connection(*path);
    database->waitForOthers(kPatience);
    failure = "%s: execute sql_create to '%s' failed: %s";
    table.createTable();
    return Finding::kFound;
  } catch (const std::exception& error) {
    close_connection_with_log(table);
    reportFailure(failure, table.name, *path, error.what());
    const bool isFolder = std::filesystem::is_directory(*path, ignored);  // which never opens
    return isFolder ? Finding::kDamaged : findingOf(error);
  }
}

void close_connection_with_log(PersistentTable& table) {
  const DatabaseCode code = table.close_connection();
  if (code != DatabaseCode::kOk) {
    reportFailure("%s: close_connection failed: %s", table.name, static_cast<int>(code));
  }
}

Found<std::string> readDatabase(PersistentTable& table, const std::string& dbFilename, Directory directory,
                                const std::function<std::optional<std::string>()>& look,
                                const DescribeError& describe) {
  Found<std::string> found{.finding = open_connection_with_directory(table, dbFilename, directory)};
  if (found.finding == Finding::kFound) {
    std::string failure;
    try {
      const std::optional<std::string> text = look();
      found = text ? Found<std::string>{Finding::kFound, *text} : Found<std::string>{};
    } catch (const std::exception& error) {
      found.finding = findingOf(error);
      failure = describe(error.what());
    }
    close_connection_with_log(table);
    if (!failure.empty()) reportFailure("%s", failure);
  }
  const bool isReplaced = found.finding == Finding::kDamaged && setDatabaseAside(dbFilename, directory);
  return isReplaced ? readDatabase(table, dbFilename, directory, look, describe) : found;
}

bool changeDatabase(PersistentTable& table, const std::string& dbFilename, Directory directory,
                    const std::function<void()>& statements, const DescribeError& describe) {
  const auto change = [&] { return tryToChange(table, dbFilename, directory, statements, describe); };
  Change outcome = change();
  if (outcome == Change::kReadOnly && renewDatabase(dbFilename, directory)) outcome = change();
  for (bool isReplaced = true; isReplaced && outcome == Change::kNever;) {
    isReplaced = setDatabaseAside(dbFilename, directory);
    outcome = change();
  }
  return outcome == Change::kDone;
}

void checkChanged(const PersistentTable& table) {
  if (table.connection()->changedRows() == 0) throw DatabaseError("changed no row", DatabaseCode::kCorrupt);
}
