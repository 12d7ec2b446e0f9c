#include "Database.h"

#include <sqlite3.h>

#include <algorithm>

namespace {

constexpr int kBusyTimeout = 250;  // milliseconds

DatabaseCode codeOf(int code) { return static_cast<DatabaseCode>(code); }

int bindValue(sqlite3_stmt* statement, int place, const Value& value) {
  if (value.isAbsent()) return sqlite3_bind_null(statement, place);
  if (const auto text = value.as<std::string>()) {
    return sqlite3_bind_text64(statement, place, text->data(), text->size(), SQLITE_TRANSIENT, SQLITE_UTF8);
  }
  if (const auto flag = value.as<bool>()) return sqlite3_bind_int(statement, place, *flag);
  if (const auto whole = value.as<std::int64_t>()) return sqlite3_bind_int64(statement, place, *whole);
  if (const auto real = value.as<double>()) return sqlite3_bind_double(statement, place, *real);
  return SQLITE_MISMATCH;
}

Value columnValue(sqlite3_stmt* statement, int column) {
  switch (sqlite3_column_type(statement, column)) {
    case SQLITE_NULL:
      return {};
    case SQLITE_INTEGER:
      return sqlite3_column_int64(statement, column);
    case SQLITE_FLOAT:
      return sqlite3_column_double(statement, column);
    default: {
      const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
      return std::string(bytes ? bytes : "", static_cast<std::size_t>(sqlite3_column_bytes(statement, column)));
    }
  }
}

}  // namespace

bool isPassing(DatabaseCode code) {
  constexpr DatabaseCode kPassing[] = {DatabaseCode::kDenied,    DatabaseCode::kBusy,     DatabaseCode::kLocked,
                                       DatabaseCode::kNoMemory,  DatabaseCode::kReadOnly, DatabaseCode::kInterrupted,
                                       DatabaseCode::kDiskFails, DatabaseCode::kFull,     DatabaseCode::kCannotOpen,
                                       DatabaseCode::kProtocol};
  return std::ranges::count(kPassing, code) > 0;
}

Statement::Statement(const Database& owner, sqlite3_stmt* prepared) : database(&owner), statement(prepared) {}

Statement::~Statement() { sqlite3_finalize(usable()); }

sqlite3_stmt* Statement::usable() const { return database && database->isOpen() ? statement : nullptr; }

DatabaseCode Statement::bind(Arguments values) {
  sqlite3_stmt* const ready = usable();
  if (!ready) return DatabaseCode::kMisuse;
  sqlite3_reset(ready);
  sqlite3_clear_bindings(ready);
  int place = 0;
  for (const Value& value : values) {
    if (const int code = bindValue(ready, ++place, value); code != SQLITE_OK) return codeOf(code);
  }
  return DatabaseCode::kOk;
}

DatabaseCode Statement::step() { return usable() ? codeOf(sqlite3_step(usable())) : DatabaseCode::kMisuse; }

Record Statement::row() const {
  Record row;
  sqlite3_stmt* const ready = usable();
  const int columns = ready ? sqlite3_data_count(ready) : 0;
  for (int i = 0; i < columns; ++i) row.set(sqlite3_column_name(ready, i), columnValue(ready, i));
  return row;
}

Database::Database(const std::string& path) {
  code = codeOf(sqlite3_open_v2(path.c_str(), &database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr));
  if (code == DatabaseCode::kOk) {
    sqlite3_busy_timeout(database, kBusyTimeout);
    return;
  }
  message = database ? sqlite3_errmsg(database) : sqlite3_errstr(static_cast<int>(code));
  sqlite3_close(database);
  database = nullptr;
}

Database::~Database() { close(); }

void Database::waitForOthers(int longest) { sqlite3_busy_timeout(database, longest); }

std::string Database::errorMessage() const { return database ? sqlite3_errmsg(database) : message; }

/// Before the first statement, the folder is put under the database's care too: a power cut could else bring back the
/// journal of the last change, which would undo it. This already reads the file, and fails as the statement would.
bool Database::isReady() {
  if (isSafe) return true;
  code = database ? codeOf(sqlite3_exec(database, "PRAGMA synchronous = EXTRA", nullptr, nullptr, nullptr))
                  : DatabaseCode::kMisuse;
  isSafe = code == DatabaseCode::kOk;
  return isSafe;
}

Ref<Statement> Database::prepare(const std::string& text) {
  if (!isReady()) return {};
  sqlite3_stmt* prepared = nullptr;
  code = codeOf(sqlite3_prepare_v2(database, text.data(), static_cast<int>(text.size()), &prepared, nullptr));
  return prepared ? make<Statement>(*this, prepared) : Ref<Statement>();
}

std::vector<Record> Database::run(const std::string& text, Arguments values) {
  std::vector<Record> rows;
  const Ref<Statement> statement = prepare(text);
  if (!statement) return rows;
  code = statement->bind(values);
  if (code != DatabaseCode::kOk) return rows;
  while ((code = statement->step()) == DatabaseCode::kRow) rows.push_back(statement->row());
  if (code == DatabaseCode::kDone) code = DatabaseCode::kOk;
  return rows;
}

DatabaseCode Database::execute(const std::string& statements) {
  if (isReady()) code = codeOf(sqlite3_exec(database, statements.c_str(), nullptr, nullptr, nullptr));
  return code;
}

std::int64_t Database::lastInsertedRow() const { return database ? sqlite3_last_insert_rowid(database) : 0; }

std::int64_t Database::changedRows() const { return database ? sqlite3_changes(database) : 0; }

DatabaseCode Database::close() {
  if (!database) return DatabaseCode::kOk;
  while (sqlite3_stmt* open = sqlite3_next_stmt(database, nullptr)) sqlite3_finalize(open);
  code = codeOf(sqlite3_close(database));
  database = nullptr;
  isSafe = false;
  message.clear();
  return code;
}
