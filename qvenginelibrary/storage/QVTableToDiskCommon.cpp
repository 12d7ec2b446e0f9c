#include "QVTableToDiskCommon.h"

#include "Persistent.h"

bool open_connection_with_directory(PersistentTable& table, const std::string& dbFilename, Directory directory) {
  const std::optional<std::string> path = app().files.path(dbFilename, directory);
  if (!path) return false;
  if (table.connection()) {
    reportFailure("%s: trying to re-open connection to database %s", table.name, *path);
  }
  const bool isOpen = attempt([&] { table.establish_connection(*path); }, "%s: establish_connection to '%s' failed: %s",
                              table.name, *path);
  if (!isOpen) return false;
  const bool hasTable =
      attempt([&] { table.createTable(); }, "%s: execute sql_create to '%s' failed: %s", table.name, *path);
  if (!hasTable) close_connection_with_log(table);
  return hasTable;
}

void close_connection_with_log(PersistentTable& table) {
  const DatabaseCode code = table.close_connection();
  if (code != DatabaseCode::kOk) {
    reportFailure("%s: close_connection failed: %s", table.name, static_cast<int>(code));
  }
}
