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

/// A file that can be read but never written is as good as damaged.
bool isLasting(const std::exception& error) {
  const auto* const failure = dynamic_cast<const DatabaseError*>(&error);
  return findingOf(error) == Finding::kDamaged || (failure && failure->code == DatabaseCode::kReadOnly);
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

Finding findingOf(const std::exception& error) {
  const auto* const failure = dynamic_cast<const DatabaseError*>(&error);
  if (!failure) return Finding::kDamaged;
  if (failure->code == DatabaseCode::kFull) return Finding::kNone;  // it only keeps a table from being made
  return isPassing(failure->code) ? Finding::kNotNow : Finding::kDamaged;
}

Found<Ref<Database>> open_connection_with_directory(PersistentTable& table, const std::string& dbFilename,
                                                    Directory directory, int patience, const char* begin) {
  const std::optional<std::string> path = app().files.path(dbFilename, directory);
  if (!path) return {};
  if (table.connection()) {
    reportFailure("%s: trying to re-open connection to database %s", table.name, *path);
  }
  const char* failure = "%s: establish_connection to '%s' failed: %s";
  try {
    const Ref<Database> database = table.establish_connection(*path);
    database->waitForOthers(patience);
    failure = "%s: execute sql_create to '%s' failed: %s";
    table.execute(begin);
    table.createTable();
    return {Finding::kFound, database};
  } catch (const std::exception& error) {
    close_connection_with_log(table);
    std::error_code ignored;
    const bool isFolder = std::filesystem::is_directory(*path, ignored);  // which never opens
    return {.finding = isFolder ? Finding::kDamaged : findingOf(error),
            .failure = formatText(failure, table.name, *path, error.what()),
            .isLasting = isFolder || isLasting(error)};
  }
}

void close_connection_with_log(PersistentTable& table) {
  const DatabaseCode code = table.close_connection();
  if (code != DatabaseCode::kOk) {
    reportFailure("%s: close_connection failed: %s", table.name, static_cast<int>(code));
  }
}

std::optional<ChangeFailure> changeDatabase(PersistentTable& table, const std::string& dbFilename, Directory directory,
                                            const std::function<void()>& statements,
                                            const std::function<std::string(const char* error)>& describe) {
  const Found<Ref<Database>> opened =
      open_connection_with_directory(table, dbFilename, directory, kUsualPatience, "BEGIN IMMEDIATE");
  if (opened.finding != Finding::kFound) return ChangeFailure{opened.failure, opened.isLasting};
  std::optional<ChangeFailure> failure;
  try {
    statements();
    table.execute("COMMIT");
  } catch (const std::exception& error) {
    failure = {describe(error.what()), isLasting(error)};
  }
  close_connection_with_log(table);
  return failure;
}

void checkChanged(const PersistentTable& table) {
  if (table.connection()->changedRows() == 0) throw DatabaseError("changed no row", DatabaseCode::kCorrupt);
}
