#include "QVTableToDisk.h"

#include <gmock/gmock.h>
#include <sys/resource.h>

#include <thread>

#include "Database.h"
#include "Json.h"
#include "QVTableToDB.h"
#include "QVTableToFile.h"
#include "Stored.h"

namespace {

using testing::HasSubstr;

struct QVTableToDiskTest : Stored {
  /// The rows of a table, one a line.
  std::string rowsOf(const std::string& file, const std::string& table) const {
    std::string text;
    for (const Record& row : make<Database>(pathOf(file))->run("SELECT * FROM " + table)) {
      for (const auto& [name, value] : row.entries()) text += name.toText() + "=" + value.toText() + " ";
      text += "\n";
    }
    return text;
  }
  void changeMetadata(const std::string& statement) const {
    make<Database>(pathOf("QVTableToDiskMetadata.db"))->execute(statement);
  }
  Ref<Database> lock(const char* file) const {
    auto other = make<Database>(pathOf(file));
    EXPECT_EQ(other->execute("BEGIN EXCLUSIVE"), DatabaseCode::kOk);
    return other;
  }
  /// Answers whether the record is safely stored.
  static bool write(const Record& record, const char* file) {
    QVTableToDisk->write(record, file);
    return QVTableToDisk->isStored(file);
  }
  static std::string read(const std::string& file) {
    const auto record = QVTableToDisk->read(file);
    return record ? encodeJson(*record) : "nothing";
  }
};

TEST_F(QVTableToDiskTest, DevicesKeepFilesInTheDatabase) {
  start("device");
  EXPECT_EQ(read("a.json"), "nothing");
  EXPECT_FALSE(exists("tables.db"));
  for (const int coins : {1, 2}) EXPECT_TRUE(write(Record{{"coins", coins}}, "a.json"));
  EXPECT_EQ(rowsOf("tables.db", "tabletodb"), "content={\"coins\":2} file=a.json id=1 \n");
  EXPECT_EQ(rowsOf("QVTableToDiskMetadata.db", "qvtabletodiskmetadata"),
            "filename=a.json id=1 usedModulePath=qvenginelibrary.QVTableToDB \n");
  EXPECT_FALSE(exists("a.json"));
  EXPECT_EQ(read("a.json"), "{\"coins\":2}");
  EXPECT_EQ(hits, "");
}

TEST_F(QVTableToDiskTest, AFrameIsStoredAsOne) {
  start("device");
  for (const char* file : {"a.json", "b.json"}) QVTableToDisk->write(Record{{"coins", 1}}, file);
  constexpr std::size_t kChangeCounter = 27;  // the last byte of how often the database was changed
  const int before = contentOf("tables.db").at(kChangeCounter);
  app().step(16, [this] {
    Record live{{"coins", 2}};
    for (const char* file : {"a.json", "b.json"}) QVTableToDisk->write(live, file);
    QVTableToDisk->write(live, "c.json", Directory::kCaches);
    live.set("coins", 3);
    EXPECT_EQ(read("a.json"), "{\"coins\":3}");
    QVTableToDisk->whenStored("a.json", [this] {
      hits += "safe\n";
      QVTableToDisk->write(Record(), "b.json");
    });
    EXPECT_EQ(hits, "");
  });
  EXPECT_EQ(contentOf("tables.db").at(kChangeCounter), before + 2);
  EXPECT_EQ(rowsOf("tables.db", "tabletodb"),
            "content={\"coins\":3} file=a.json id=1 \ncontent={} file=b.json id=2 \n");
  EXPECT_EQ(encodeJson(*QVTableToDisk->read("c.json", Directory::kCaches)), "{\"coins\":3}");
  EXPECT_EQ(hits, "safe\n");
}

/// Whoever counts the failures stores their number.
TEST_F(QVTableToDiskTest, WhatCouldNotBeStoredComesWithTheNext) {
  start("simulator");
  int failures = 0;
  QVServiceHooks->sendErrorHit.replace([&](const std::string&) {
    QVTableToDisk->write(Record{{"failures", ++failures}}, "failures.json");
  });
  std::filesystem::create_directory(pathOf("a.json-new"));
  EXPECT_FALSE(write(Record{{"coins", 1}}, "a.json"));
  std::filesystem::remove(pathOf("a.json-new"));
  EXPECT_FALSE(exists("a.json"));
  QVTableToDisk->write(Record(), "b.json");
  EXPECT_EQ(contentOf("a.json"), "{\"coins\":1}");
  EXPECT_EQ(contentOf("failures.json"), "{\"failures\":" + std::to_string(failures) + "}");
}

TEST_F(QVTableToDiskTest, SimulatorsKeepFilesAsTheyAre) {
  start("simulator");
  EXPECT_TRUE(write(Record{{"coins", 1}}, "a.json"));
  EXPECT_EQ(contentOf("a.json"), "{\"coins\":1}");
  EXPECT_FALSE(exists("a.json-new"));
  EXPECT_THAT(rowsOf("QVTableToDiskMetadata.db", "qvtabletodiskmetadata"), HasSubstr("QVTableToFile"));
  EXPECT_EQ(hits, "");
  // What one backend wrote, the other environment finds, and then keeps in its own way.
  start("device");
  EXPECT_EQ(read("a.json"), "{\"coins\":1}");
  QVTableToDisk->write(Record{{"coins", 2}}, "a.json");
  start("simulator");
  EXPECT_EQ(read("a.json"), "{\"coins\":2}");
}

TEST_F(QVTableToDiskTest, ALostRecordOfTheWriterCostsNothing) {
  const std::function<void()> kLosses[] = {
      [this] { std::filesystem::remove(pathOf("QVTableToDiskMetadata.db")); },
      [this] { put("QVTableToDiskMetadata.db", "no database, but long enough to be taken for one"); },
      [this] {
        std::filesystem::remove(pathOf("QVTableToDiskMetadata.db"));
        std::filesystem::create_directory(pathOf("QVTableToDiskMetadata.db"));
      },
  };
  for (const auto& lose : kLosses) {
    start("device");
    QVTableToDisk->write(Record{{"coins", 1}}, "a.json");
    lose();
    start("device");
    EXPECT_EQ(read("a.json"), "{\"coins\":1}");
  }
}

TEST_F(QVTableToDiskTest, TheLastWriterCountsWhateverIsKnownOfIt) {
  start("device");
  const auto save = [](int coins) { return write(Record{{"coins", coins}}, "a.json"); };
  save(1);
  {
    const Ref<Database> busy = lock("tables.db");
    EXPECT_TRUE(save(2));  // into a file
    EXPECT_EQ(contentOf("a.json"), "{\"coins\":2}");
  }
  QVTableToDisk->write(Record(), "b.json");  // a newer database with an older record
  std::filesystem::remove(pathOf("QVTableToDiskMetadata.db"));
  EXPECT_EQ(read("a.json"), "{\"coins\":2}");
  {
    const Ref<Database> busy = lock("tables.db");
    EXPECT_TRUE(save(3));
  }
  const Ref<Database> busy = lock("QVTableToDiskMetadata.db");
  EXPECT_TRUE(save(4));  // into the database, which can't be recorded
  busy->close();
  EXPECT_EQ(read("a.json"), "{\"coins\":4}");
}

/// The system gives no more files to the program for a while.
struct NoFiles {
  NoFiles() {
    getrlimit(RLIMIT_NOFILE, &before);
    const rlimit none{.rlim_cur = 3, .rlim_max = before.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
  }
  ~NoFiles() { setrlimit(RLIMIT_NOFILE, &before); }
  rlimit before{};
};

TEST_F(QVTableToDiskTest, WhatCannotBeReadForNowIsNotReplaced) {
  for (const char* backend : {"qvenginelibrary.QVTableToDB", "qvenginelibrary.QVTableToFile"}) {
    SCOPED_TRACE(backend);
    const auto startOver = [&] {
      start("device");
      configure("QVTableToDiskConfig", QVTableToDiskConfig{.primary = backend, .patience = 20});
    };
    startOver();
    QVTableToDisk->write(Record{{"coins", 5}}, "a.json");
    startOver();
    Record record, another;
    {
      const NoFiles forNow;
      record = QVTableToDisk->read("a.json").value();
      EXPECT_TRUE(record.isEmpty());
      record.set("coins", 1);
      EXPECT_FALSE(write(record, "a.json"));
      EXPECT_EQ(QVTableToDisk->read("a.json"), record);
    }
    std::string before;
    app().events.addListener("storedRecord",
                             [&](const StoredRecordEvent& event) { before = encodeJson(event.before); });
    advance(1100, 100);
    EXPECT_EQ(encodeJson(record), "{\"coins\":5}");
    EXPECT_EQ(before, "{\"coins\":1}");
    record.set("coins", 6);
    EXPECT_TRUE(write(record, "a.json"));
    EXPECT_EQ(read("a.json"), "{\"coins\":6}");
  }
}

TEST_F(QVTableToDiskTest, AShortLockOnlyDelaysTheStart) {
  start("device");
  QVTableToDisk->write(Record{{"coins", 5}}, "a.json");
  start("device");
  const Ref<Database> busy = lock("tables.db");
  std::thread other([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(400));
    busy->execute("ROLLBACK");
  });
  EXPECT_EQ(read("a.json"), "{\"coins\":5}");
  other.join();
  EXPECT_EQ(hits, "");
}

TEST_F(QVTableToDiskTest, DamagedRecordsComeFromTheLastStart) {
  for (const char* environment : {"device", "simulator"}) {
    start(environment);
    QVTableToDisk->write(Record{{"coins", 1}}, "a.json");
    QVTableToDisk->write(Record{{"coins", 1}}, "b.json");
    start(environment);
    read("a.json"), read("b.json");
    QVTableToDisk->write(Record{{"coins", 2}}, "a.json");
    QVTableToDisk->write(Record{{"coins", 2}}, "b.json");
    const bool isDevice = environment == std::string("device");
    if (isDevice) {
      make<Database>(pathOf("tables.db"))->execute("UPDATE tabletodb SET content = '{' WHERE file = 'a.json'");
    } else {
      put("a.json", "{");
    }
    start(environment);
    EXPECT_EQ(read("a.json"), "{\"coins\":1}");
    EXPECT_EQ(read("b.json"), "{\"coins\":2}");
    EXPECT_EQ(contentOf("a.json-damaged"), "{");
    EXPECT_THAT(hits, HasSubstr("File 'a.json' is not a JSON file."));
    start(environment);
    EXPECT_EQ(read("a.json"), "{\"coins\":1}");
    EXPECT_EQ(hits, "");
  }
}

/// One wrong bit in the definition of the table: rows are still found by their file, but no longer by their key.
TEST_F(QVTableToDiskTest, ADatabaseThatCannotBeChangedIsReplacedByOneWithItsRows) {
  start("device");
  for (const char* file : {"a.json", "b.json"}) QVTableToDisk->write(Record{{"coins", 1}}, file);
  std::string database = contentOf("tables.db");
  ++database.at(database.find("PRIMARY"));
  put("tables.db", database);
  start("device");
  EXPECT_TRUE(write(Record{{"coins", 2}}, "a.json"));
  EXPECT_THAT(hits, HasSubstr("changed no row"));
  EXPECT_EQ(contentOf("tables.db-damaged"), database);
  start("device");
  EXPECT_TRUE(write(Record{{"coins", 3}}, "a.json"));
  EXPECT_EQ(read("a.json") + read("b.json"), "{\"coins\":3}{\"coins\":1}");
  EXPECT_EQ(hits, "");
}

/// Killed after it had written into a file, as the database was busy, and before it could record that.
TEST_F(QVTableToDiskTest, AnUnfinishedSaveDoesNotComeBackLater) {
  start("device");
  QVTableToDisk->write(Record{{"coins", 1}}, "a.json");
  put("a.json", "{\"coins\":2}");
  start("device");
  EXPECT_EQ(read("a.json"), "{\"coins\":1}");
  std::filesystem::remove(pathOf("QVTableToDiskMetadata.db"));
  start("device");
  EXPECT_EQ(read("a.json"), "{\"coins\":1}");
}

TEST_F(QVTableToDiskTest, OnlyKnownBackendsAreLoaded) {
  start("device");
  QVTableToDisk->write(Record{{"coins", 1}}, "a.json");
  changeMetadata("UPDATE qvtabletodiskmetadata SET usedModulePath = 'evil'");
  start("device");
  bool isLoaded = false;
  app().modules.add("evil", [&] { return Value(isLoaded = true); });
  EXPECT_EQ(read("a.json"), "{\"coins\":1}");
  EXPECT_FALSE(isLoaded);
  EXPECT_EQ(hits, "QVTableToDiskMetadata: Invalid module for 'a.json': evil\n");
}

TEST_F(QVTableToDiskTest, AMissingFileStartsAsACopy) {
  for (const char* environment : {"device", "simulator"}) {
    start(environment);
    const StoredFile initial{.fileName = "QVBuildSettings.json", .directory = Directory::kResource};
    const std::string name = std::string(environment) + ".json";
    EXPECT_TRUE(QVTableToDisk->read(name, Directory::kDocuments, initial));
    EXPECT_THAT(read(name), HasSubstr("appName"));
  }
  EXPECT_FALSE(QVTableToDisk->read("a.json", Directory::kDocuments, StoredFile{.fileName = "b.json"}));
  EXPECT_TRUE(QVTableToFile->read("c.json", Directory::kDocuments, StoredFile{.fileName = "simulator.json"}));
  EXPECT_EQ(contentOf("c.json"), contentOf("simulator.json"));
  EXPECT_TRUE(QVTableToDB->read("c.json", Directory::kDocuments, StoredFile{.fileName = "device.json"}));
}

TEST_F(QVTableToDiskTest, ResourcesAreOnlyRead) {
  start("device");
  EXPECT_TRUE(QVTableToDisk->read("QVBuildSettings.json", Directory::kResource));
  EXPECT_EQ(hits, "");
  EXPECT_FALSE(QVTableToDisk->read("none.json", Directory::kResource));
  EXPECT_EQ(hits, "QVTableToDisk: read for 'none.json' failed with saved module 'qvenginelibrary.QVTableToFile'\n");
  EXPECT_THROW(QVTableToDisk->write(Record(), "a.json", Directory::kResource), Error);
  EXPECT_THROW(QVTableToDB->write(Record(), "a.json", Directory::kResource), Error);
}

TEST_F(QVTableToDiskTest, ASaveThatFoundItsPlaceTakenIsNotLost) {
  start("simulator");
  std::filesystem::create_directory(pathOf("a.json"));
  EXPECT_FALSE(QVTableToFile->write(Record{{"coins", 1}}, "a.json"));
  EXPECT_THAT(hits, HasSubstr("QVTableToFile: Failed to rename 'a.json-new'. Code 21, Reason: Is a directory"));
  EXPECT_EQ(encodeJson(*QVTableToFile->read("a.json")), "{\"coins\":1}");
  // Without a place even for the new file, the old one stays.
  put("b.json", "{\"coins\":2}");
  std::filesystem::create_directory(pathOf("b.json-new"));
  EXPECT_FALSE(QVTableToFile->write(Record{{"coins", 3}}, "b.json"));
  EXPECT_EQ(encodeJson(*QVTableToFile->read("b.json")), "{\"coins\":2}");
}

TEST_F(QVTableToDiskTest, TheGameChoosesItsBackends) {
  start("device");
  configure("QVTableToDiskConfig", QVTableToDiskConfig{.fallback = {}});
  QVTableToDisk->write(Record{{"coins", 1}}, "a.json");
  EXPECT_EQ(contentOf("a.json"), "{\"coins\":1}");
  start("device");
  configure("QVTableToDiskConfig", QVTableToDiskConfig{.primary = "nowhere"});
  EXPECT_THROW(read("a.json"), Error);
}

}  // namespace
