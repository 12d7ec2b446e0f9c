#include "Database.h"

#include "Files.h"
#include "TestApplication.h"

namespace {

class DatabaseTest : public TestApplication {
 protected:
  DatabaseTest() {
    database->execute("CREATE TABLE scores (id INTEGER PRIMARY KEY, name TEXT UNIQUE, best, kept BLOB)");
  }

  Ref<Database> open() { return make<Database>(*app().files.path("scores.db", Directory::kDocuments)); }
  void add(const Value& name, const Value& best) {
    const Value values[] = {name, best};
    database->run("INSERT INTO scores (name, best) VALUES (?, ?)", values);
  }
  Ref<Database> database = open();
};

TEST_F(DatabaseTest, ValuesComeBackInTheirKinds) {
  const std::string evil("Robert'); DROP TABLE scores;--\0 é", 35);
  for (const Value& value : {Value(evil), Value(7), Value(2.5), Value(true), Value()}) add({}, value);
  EXPECT_EQ(database->errorCode(), DatabaseCode::kOk);
  EXPECT_EQ(database->lastInsertedRow(), 5);

  const std::vector<Record> rows = database->run("SELECT best, typeof(best) AS kind FROM scores ORDER BY id");
  ASSERT_EQ(rows.size(), 5);
  EXPECT_EQ(rows[0]["best"].get(""), evil);
  EXPECT_EQ(rows[1]["best"].get(0), 7);
  EXPECT_EQ(rows[1]["kind"].get(""), "integer");
  EXPECT_EQ(rows[2]["best"].get(0.0), 2.5);
  EXPECT_EQ(rows[3]["best"].get(0), 1);
  EXPECT_TRUE(rows[4]["best"].isAbsent());
  EXPECT_EQ(rows[4]["kind"].get(""), "null");
}

TEST_F(DatabaseTest, StatementsStepRowByRow) {
  for (const char* name : {"Ann", "Bob"}) add(name, 1);
  const Ref<Statement> statement = database->prepare("SELECT * FROM scores WHERE name >= ? ORDER BY name");
  const auto from = [&](const char* first) { return statement->bind(std::vector<Value>{first}); };
  EXPECT_EQ(from("A"), DatabaseCode::kOk);
  EXPECT_EQ(statement->step(), DatabaseCode::kRow);
  EXPECT_EQ(statement->row()["name"].get(""), "Ann");
  EXPECT_EQ(from("B"), DatabaseCode::kOk);  // starts anew
  EXPECT_EQ(statement->step(), DatabaseCode::kRow);
  EXPECT_EQ(statement->row()["name"].get(""), "Bob");
  EXPECT_EQ(statement->step(), DatabaseCode::kDone);
  EXPECT_TRUE(statement->row().isEmpty());

  from("A");
  EXPECT_EQ(statement->step(), DatabaseCode::kRow);
  EXPECT_EQ(database->close(), DatabaseCode::kOk);
  EXPECT_FALSE(database->isOpen());
  EXPECT_EQ(statement->step(), DatabaseCode::kMisuse);
  EXPECT_TRUE(statement->row().isEmpty());
  EXPECT_EQ(database->close(), DatabaseCode::kOk);
  EXPECT_FALSE(database->prepare("SELECT 1"));
}

TEST_F(DatabaseTest, FailuresAreCodesWithMessages) {
  EXPECT_FALSE(database->prepare("SELEKT"));
  EXPECT_EQ(database->errorCode(), DatabaseCode::kError);
  EXPECT_EQ(database->errorMessage(), "near \"SELEKT\": syntax error");
  add("Ann", 1);
  add("Ann", 2);
  EXPECT_EQ(database->errorCode(), DatabaseCode::kConstraint);
  EXPECT_EQ(database->errorMessage(), "UNIQUE constraint failed: scores.name");
  EXPECT_EQ(database->run("SELECT * FROM scores").size(), 1);
  EXPECT_EQ(database->errorCode(), DatabaseCode::kOk);

  const Ref<Database> nowhere = make<Database>(documents + "/missing/scores.db");
  EXPECT_FALSE(nowhere->isOpen());
  EXPECT_EQ(static_cast<int>(nowhere->errorCode()), 14);
  EXPECT_EQ(nowhere->errorMessage(), "unable to open database file");
}

TEST_F(DatabaseTest, APowerCutUndoesNothing) {
  constexpr int kExtra = 3;  // the folder reaches the disk too when the journal has gone from it
  EXPECT_EQ(database->run("PRAGMA synchronous").at(0)["synchronous"].get(0), kExtra);
}

TEST_F(DatabaseTest, WaitsAQuarterOfASecondForAnother) {
  const Ref<Database> other = open();
  other->execute("BEGIN IMMEDIATE");
  add("Ann", 1);
  EXPECT_EQ(database->errorCode(), DatabaseCode::kBusy);
  EXPECT_EQ(database->run("PRAGMA busy_timeout").at(0)["timeout"].get(0), 250);
  other->execute("COMMIT");
  add("Ann", 1);
  EXPECT_EQ(database->errorCode(), DatabaseCode::kOk);
}

}  // namespace
