#include "Persistent.h"

#include <algorithm>
#include <array>

#include "Console.h"
#include "Json.h"
#include "QVString.h"

using detail::expect;

namespace {

constexpr std::array kCodeTexts = {
    "Successful result",
    "SQL error or missing database",
    "Internal logic error in SQLite",
    "Access permission denied",
    "Callback routine requested an abort",
    "The database file is locked",
    "A table in the database is locked",
    "A malloc() failed",
    "Attempt to write a readonly database",
    "Operation terminated by sqlite3_interrupt(",
    "Some kind of disk I/O error occurred",
    "The database disk image is malformed",
    "Unknown opcode in sqlite3_file_control()",
    "Insertion failed because database is full",
    "Unable to open the database file",
    "Database lock protocol error",
    "Database is empty",
    "The database schema changed",
    "String or BLOB exceeds size limit",
    "Abort due to constraint violation",
    "Data type mismatch",
    "Library used incorrectly",
    "Uses OS features not supported on host",
    "Authorization denied",
    "Auxiliary database format error",
    "2nd parameter to sqlite3_bind out of range",
    "File opened that is not a database file",
    "Notifications from sqlite3_log()",
    "Warnings from sqlite3_log()",
};

std::string codeText(DatabaseCode code) {
  if (code == DatabaseCode::kRow) return "sqlite3_step() has another row ready";
  if (code == DatabaseCode::kDone) return "sqlite3_step() has finished executing";
  const auto place = static_cast<std::size_t>(code);
  return place < kCodeTexts.size() ? kCodeTexts[place] : "Unknown result";
}

void checkCode(DatabaseCode code) {
  if (code == DatabaseCode::kOk) return;
  throw DatabaseError("exec failed: " + std::to_string(static_cast<int>(code)) + " - " + codeText(code), code);
}

std::string tableNameOf(const std::string& className, std::string tableName) {
  if (tableName.empty()) {
    tableName = className;
    std::ranges::replace(tableName, '.', '_');
  }
  return lowerCase(std::move(tableName));
}

}  // namespace

DatabaseError::DatabaseError(const std::string& message, DatabaseCode code) : Error(message), code(code) {
  app().console.print(stackTrace());
}

// --- values in columns ---------------------------------------------------------------------------------------------

Value detail::toColumn(const Value& value) {
  if (const auto flag = value.as<bool>()) return *flag ? "true" : "false";
  return value.isRecord() ? Value(encodeJson(value)) : value;
}

std::optional<bool> detail::flagOf(const Value& column) {
  const auto text = column.as<std::string>();
  return text ? std::optional(lowerCase(*text) == "true") : std::nullopt;
}

std::optional<Record> detail::recordOf(const Value& column) {
  const auto text = column.as<std::string>();
  const auto decoded = text ? decodeJson(*text) : std::nullopt;
  return decoded ? decoded->as<Record>() : std::nullopt;
}

// --- connections ---------------------------------------------------------------------------------------------------

Ref<Database> PersistentLayer::establish_connection(const std::string& path) {
  if (Ref<Database> open = connection(path)) return open;
  auto opened = make<Database>(path);
  if (opened->isOpen()) return connections[path] = opened;
  const DatabaseCode code = opened->errorCode();
  throw DatabaseError("Failed to establish_connection: Code: " + std::to_string(static_cast<int>(code)) +
                          ", Message: " + opened->errorMessage(),
                      code);
}

Ref<Database> PersistentLayer::connection(const std::string& path) const {
  const auto found = connections.find(path);
  return found == connections.end() ? nullptr : found->second;
}

DatabaseCode PersistentLayer::close_connection(const std::string& path) {
  const auto found = connections.extract(path);
  return found ? found.mapped()->close() : DatabaseCode::kOk;
}

PersistentTable::PersistentTable(const std::string& name, Options options, std::vector<ColumnFacts> described)
    : name(name),
      table_name(tableNameOf(name, std::move(options.table_name))),
      quote(std::move(options.quote)),
      columns(std::move(described)) {}

Ref<Database> PersistentTable::establish_connection(const std::string& file) {
  path = file;
  return Persistent->establish_connection(path);
}
DatabaseCode PersistentTable::close_connection() { return Persistent->close_connection(path); }
Ref<Database> PersistentTable::connection() const { return Persistent->connection(path); }

Ref<Database> PersistentTable::openConnection() {
  expect(!path.empty(), "No connection for class " + name);
  return Persistent->establish_connection(path);
}

// --- statements ----------------------------------------------------------------------------------------------------

std::optional<Record> RecordRows::operator()() {
  if (!statement) return std::nullopt;
  const DatabaseCode code = statement->step();
  if (code == DatabaseCode::kRow) return statement->row();
  statement = nullptr;
  checkCode(code == DatabaseCode::kDone ? DatabaseCode::kOk : code);
  return std::nullopt;
}

Ref<Statement> PersistentTable::prepare(const std::string& sql, Arguments values) {
  const Ref<Database> database = openConnection();
  Ref<Statement> statement = database->prepare(sql);
  checkCode(database->errorCode());
  expect(statement != nullptr, "an empty statement for class " + name);
  checkCode(statement->bind(values));
  return statement;
}

void PersistentTable::run(const std::string& sql, Arguments values) {
  RecordRows rows(prepare(sql, values));
  while (rows()) {
  }
}

void PersistentTable::execute(const std::string& sql) {
  if (Persistent->trace) Persistent->trace("#", sql);
  checkCode(openConnection()->execute(sql));
}

RecordRows PersistentTable::nrows(const std::string& sql, Arguments values) {
  if (Persistent->trace) Persistent->trace("#", sql);
  return RecordRows(prepare(sql, values));
}

RecordRows PersistentTable::select(const Selection& selection) {
  const ColumnFacts& key = columns.front();
  const char* const text = selection.keyOrCondition();
  const std::string all = "SELECT * FROM " + table_name;
  if (text && key.isNumber) return nrows(all + " WHERE " + text);
  const Value sought = text ? Value(text) : selection.key();
  if (sought.isAbsent()) return nrows(all);
  expect(sought.isNumber() == key.isNumber, name + " has keys of another kind than " + sought.toText());
  return selectBy(key.name, sought);
}

RecordRows PersistentTable::selectBy(const std::string& column, const Value& value) {
  return nrows("SELECT * FROM " + table_name + " WHERE " + column + " = ?", Arguments(&value, 1));
}

std::int64_t PersistentTable::getNumberOfRow(Condition condition) {
  const std::string narrowing = condition.sql ? std::string(" WHERE ") + condition.sql : "";
  RecordRows rows(prepare("SELECT COUNT(*) AS count FROM " + table_name + narrowing, {}));
  const std::optional<Record> row = rows();
  return row ? (*row)["count"].get(std::int64_t{0}) : 0;
}

void PersistentTable::createTable() { checkCode(tryToCreateTable()); }

DatabaseCode PersistentTable::tryToCreateTable() {
  const Ref<Database> database = openConnection();
  const auto run = [&](const std::string& sql) {
    if (Persistent->trace) Persistent->trace("#", sql);
    return database->execute(sql);
  };
  std::string described;
  for (const ColumnFacts& column : columns) {
    described += (described.empty() ? "" : ", ") + quote + column.name + quote + " " + column.declaration;
  }
  DatabaseCode code = run("CREATE TABLE IF NOT EXISTS " + quote + table_name + quote + " (" + described + ")");
  if (code != DatabaseCode::kOk) return code;

  std::vector<std::string> present;
  for (const Record& column : database->run("PRAGMA table_info(" + table_name + ")")) {
    present.push_back(lowerCase(column["name"].get("")));
  }
  code = database->errorCode();
  for (const ColumnFacts& column : columns) {
    if (code != DatabaseCode::kOk) break;
    if (std::ranges::count(present, lowerCase(column.name)) > 0) continue;
    code = run("ALTER TABLE " + table_name + " ADD COLUMN " + column.name + " " + column.declaration);
  }
  return code;
}

std::optional<std::int64_t> PersistentTable::insert(const std::vector<Written>& values) {
  std::string names, places;
  std::vector<Value> bound;
  for (const Written& written : values) {
    names += (names.empty() ? "" : ", ") + written.column;
    places += places.empty() ? "?" : ", ?";
    bound.push_back(written.value);
  }
  run("INSERT INTO " + table_name + (values.empty() ? " DEFAULT VALUES" : " (" + names + ") VALUES (" + places + ")"),
      bound);
  return columns.front().isNumber ? std::optional(connection()->lastInsertedRow()) : std::nullopt;
}

void PersistentTable::update(const std::vector<Written>& values, const Value& key) {
  std::string settings;
  std::vector<Value> bound;
  for (const Written& written : values) {
    settings += (settings.empty() ? "" : ", ") + written.column + " = ?";
    bound.push_back(written.value);
  }
  bound.push_back(key);
  run("UPDATE " + table_name + " SET " + settings + " WHERE " + columns.front().name + " = ?", bound);
}

void PersistentTable::remove(const Value& key) {
  run("DELETE FROM " + table_name + " WHERE " + columns.front().name + " = ?", Arguments(&key, 1));
}
