#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Value.h"

struct sqlite3;
struct sqlite3_stmt;

/// What the database answers, by its own numbers.
enum class DatabaseCode : int {
  kOk = 0,
  kError = 1,
  kDenied = 3,
  kBusy = 5,
  kLocked = 6,
  kNoMemory = 7,
  kReadOnly = 8,
  kInterrupted = 9,
  kDiskFails = 10,
  kCorrupt = 11,
  kFull = 13,
  kCannotOpen = 14,
  kProtocol = 15,
  kConstraint = 19,
  kMisuse = 21,
  kNoDatabase = 26,
  kRow = 100,
  kDone = 101
};

/// Whether the same may work at another moment: somebody else holds the file, or the system refuses for now.
bool isPassing(DatabaseCode code);

class Database;

/// A prepared statement. Values are bound to its places, never written into its text.
class Statement : public Counted {
 public:
  /// Binds the values in order, in the database's own kinds: absent, whole numbers, reals and texts. The next step
  /// gives the first row.
  DatabaseCode bind(Arguments values);
  /// `kRow` with the next row, `kDone` after the last, else what went wrong.
  DatabaseCode step();
  /// The current row by column name; a column that holds nothing is absent.
  Record row() const;

  /// For `Database::prepare`.
  Statement(const Database& owner, sqlite3_stmt* prepared);

 protected:
  ~Statement() override;

 private:
  sqlite3_stmt* usable() const;  ///< nothing once the database is closed

  Weak<Database> database;
  sqlite3_stmt* const statement;
};

/// An SQLite database in a file.
class Database : public Counted {
 public:
  /// Opens the file, which is made when it is missing. `isOpen`, `errorCode` and `errorMessage` tell the outcome.
  explicit Database(const std::string& path);

  bool isOpen() const { return database != nullptr; }
  DatabaseCode errorCode() const { return code; }
  std::string errorMessage() const;
  /// How long a statement waits for others to let go of the file, in milliseconds; a quarter of a second at first.
  void waitForOthers(int longest);

  /// Nothing when the text is no statement; the code and the message tell why.
  Ref<Statement> prepare(const std::string& text);
  /// Runs a statement to its end and answers its rows; the code tells whether all went well.
  std::vector<Record> run(const std::string& text, Arguments values = {});
  /// Runs several statements of fixed text.
  DatabaseCode execute(const std::string& statements);
  std::int64_t lastInsertedRow() const;
  /// How many rows the last change has reached.
  std::int64_t changedRows() const;
  /// Finalises what is still open.
  DatabaseCode close();

 protected:
  ~Database() override;

 private:
  bool isReady();

  sqlite3* database = nullptr;
  bool isSafe = false;  ///< what it has stored outlives a power cut
  DatabaseCode code = DatabaseCode::kOk;
  std::string message;
};
