#include "QVTableToDisk.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>

#include "Database.h"
#include "Json.h"
#include "QVTableToDB.h"
#include "QVTableToFile.h"
#include "Stored.h"

namespace {
bool isDiskFull = false;
}

// In the place of the system's, for the database.
extern "C" ssize_t pwrite64(int file, const void* bytes, std::size_t size, off64_t place) {
  if (!isDiskFull) return syscall(SYS_pwrite64, file, bytes, size, place);
  errno = ENOSPC;
  return -1;
}

namespace {
int refusals = 0;  ///< how often the database can be opened for reading only
}

extern "C" int open64(const char* path, int flags, ...) {
  const bool isRefused = refusals > 0 && (flags & O_ACCMODE) == O_RDWR && std::string_view(path).ends_with("tables.db");
  if (!isRefused) return static_cast<int>(syscall(SYS_openat, AT_FDCWD, path, flags, 0644));
  --refusals;
  errno = EACCES;
  return -1;
}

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
    return isStored(file);
  }
  static std::string read(const std::string& file) {
    const auto record = QVTableToDisk->read(file);
    return record ? encodeJson(*record) : "nothing";
  }
};

TEST_F(QVTableToDiskTest, DevicesKeepFilesInTheDatabase) {
  start("device");
  EXPECT_EQ(read("a.json"), "nothing");
  EXPECT_TRUE(exists("QVTableToDiskMetadata.db"));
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
  EXPECT_EQ(contentOf("a.json"), "{\"coins\":1}");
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

TEST_F(QVTableToDiskTest, ABusyDatabaseIsWrittenLater) {
  start("device");
  QVTableToDisk->write(Record{{"coins", 1}}, "a.json");
  {
    const Ref<Database> busy = lock("tables.db");
    EXPECT_FALSE(write(Record{{"coins", 2}}, "a.json"));
  }
  QVTableToDisk->write(Record(), "b.json");
  start("device");
  EXPECT_EQ(read("a.json"), "{\"coins\":2}");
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
  for (const char* environment : {"device", "simulator"}) {
    SCOPED_TRACE(environment);
    start(environment);
    for (const char* file : {"a.json", "b.json"}) QVTableToDisk->write(Record{{"coins", 5}}, file);
    start(environment);
    {
      const NoFiles forNow;
      EXPECT_EQ(read("a.json"), "nothing");
    }
    // What belongs together stays together.
    for (const char* file : {"a.json", "b.json"}) EXPECT_FALSE(write(Record{{"coins", 1}}, file));
    EXPECT_EQ(read("a.json"), "{\"coins\":1}");
    start(environment);
    EXPECT_EQ(read("a.json") + read("b.json"), "{\"coins\":5}{\"coins\":5}");
  }
}

/// The program was killed in the middle of a save, and there is no room to take back the half of it.
TEST_F(QVTableToDiskTest, AFullDiskDoesNotMakeANewPlayer) {
  start("device");
  QVTableToDisk->write(Record{{"coins", 5}}, "a.json");
  const auto killed = make<Database>(pathOf("tables.db"));
  killed->execute("PRAGMA cache_size = 1; BEGIN; UPDATE tabletodb SET content = '" + std::string(100'000, 'x') + "'");
  const std::string half = contentOf("tables.db"), journal = contentOf("tables.db-journal");
  killed->close();
  put("tables.db", half);
  put("tables.db-journal", journal);
  start("device");
  isDiskFull = true;
  EXPECT_EQ(read("a.json"), "nothing");
  isDiskFull = false;
  EXPECT_FALSE(write(Record{{"coins", 1}}, "a.json"));
  start("device");
  EXPECT_EQ(read("a.json"), "{\"coins\":5}");
}

TEST_F(QVTableToDiskTest, WhatIsDamagedIsPutAside) {
  for (const char* environment : {"device", "simulator"}) {
    start(environment);
    for (const char* file : {"a.json", "b.json"}) QVTableToDisk->write(Record{{"coins", 1}}, file);
    if (environment == std::string("device")) {
      make<Database>(pathOf("tables.db"))->execute("UPDATE tabletodb SET content = '{' WHERE file = 'a.json'");
    } else {
      put("a.json", "{");
    }
    start(environment);
    EXPECT_EQ(read("a.json") + read("b.json"), "nothing{\"coins\":1}");
    EXPECT_EQ(contentOf("a.json-damaged"), "{");
    EXPECT_THAT(hits, HasSubstr("File 'a.json' is not a JSON file."));
    EXPECT_TRUE(write(Record{{"coins", 2}}, "a.json"));
    start(environment);
    EXPECT_EQ(read("a.json"), "{\"coins\":2}");
    EXPECT_EQ(hits, "");
  }
}

TEST_F(QVTableToDiskTest, ADamagedDatabaseGivesBackWhatTheLastStartHad) {
  constexpr int kLastPages = 2 * 4096;  // they hold only b.json
  for (const bool isAllDamaged : {false, true}) {
    for (const int coins : {1, 2}) {
      start("device");
      read("a.json");
      QVTableToDisk->write(Record{{"coins", coins}}, "a.json");
      QVTableToDisk->write(Record{{"coins", coins}, {"notes", std::string(10'000, 'x')}}, "b.json");
    }
    std::string database = contentOf("tables.db");
    std::fill(isAllDamaged ? database.begin() : database.end() - kLastPages, database.end(), '\xff');
    put("tables.db", database);
    start("device");
    EXPECT_EQ(read("a.json"), isAllDamaged ? "{\"coins\":1}" : "{\"coins\":2}");
    EXPECT_THAT(read("b.json"), HasSubstr("\"coins\":1"));
    EXPECT_EQ(contentOf("tables.db-damaged"), database);
  }
  std::filesystem::remove(pathOf("tables.db"));
  start("device");
  EXPECT_EQ(read("a.json"), "{\"coins\":1}");
  put("tables.db", "");
  start("device");
  EXPECT_EQ(read("a.json"), "{\"coins\":1}");
}

TEST_F(QVTableToDiskTest, ADamagedRowIsReadFromTheCopy) {
  for (const int coins : {1, 2}) {
    start("device");
    read("b.json");
    for (const char* file : {"a.json", "b.json"}) QVTableToDisk->write(Record{{"coins", coins}}, file);
  }
  make<Database>(pathOf("tables.db"))->execute("UPDATE tabletodb SET content = '{' WHERE file = 'a.json'");
  for (const char* reported : {"QVTableToDB: File 'a.json' is not a JSON file.\n", ""}) {
    start("device");
    EXPECT_EQ(read("b.json") + read("a.json"), "{\"coins\":2}{\"coins\":1}");
    EXPECT_EQ(hits, reported);
  }
}

TEST_F(QVTableToDiskTest, ARowThatTheIndexHidesIsNotReplaced) {
  start("device");
  for (const char* file : {"a.json", "b.json"}) QVTableToDisk->write(Record{{"coins", 1}}, file);
  start("device");
  read("b.json");
  std::string database = contentOf("tables.db");
  ++database.at(database.rfind("a.json"));  // the rows come first
  put("tables.db", database);
  start("device");
  EXPECT_EQ(read("b.json") + read("a.json"), "{\"coins\":1}{\"coins\":1}");
}

/// One wrong bit in the definition of the table: rows are still found by their file, but no longer by their key.
TEST_F(QVTableToDiskTest, ADatabaseThatCannotBeChangedIsPutAsideToo) {
  start("device");
  QVTableToDisk->write(Record{{"coins", 1}}, "a.json");
  std::string database = contentOf("tables.db");
  ++database.at(database.find("PRIMARY"));
  put("tables.db", database);
  start("device");
  EXPECT_TRUE(write(Record{{"coins", 2}}, "a.json"));
  EXPECT_THAT(hits, HasSubstr("changed no row"));
  EXPECT_EQ(contentOf("tables.db-damaged"), database);
  start("device");
  EXPECT_EQ(read("a.json"), "{\"coins\":2}");
  EXPECT_EQ(hits, "");
}

/// It can still be read, so it is worth more than the copy of the last start.
TEST_F(QVTableToDiskTest, ADatabaseThatOpensReadOnlyLosesNothing) {
  constexpr std::size_t kVersionToWrite = 18;  // in its header
  for (const int times : {1, 5, 0}) {
    for (const int coins : {1, 2}) {
      start("device");
      read("a.json");
      for (const char* file : {"a.json", "b.json"}) EXPECT_TRUE(write(Record{{"coins", coins}}, file));
    }
    std::string database = contentOf("tables.db");
    if (times == 0) database.at(kVersionToWrite) = 3;  // one that no program knows
    put("tables.db", database);
    put("tables.db-journal", "");  // of a save that was killed as it began
    refusals = times;
    write(Record{{"coins", 3}}, "b.json");
    refusals = 0;
    write(Record{{"coins", 4}}, "b.json");
    start("device");
    EXPECT_EQ(read("a.json") + read("b.json"), "{\"coins\":2}{\"coins\":4}") << times;
  }
}

TEST_F(QVTableToDiskTest, AFileBesideTheDatabaseDoesNotCount) {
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

TEST_F(QVTableToDiskTest, AFileThatCannotTakeItsPlaceLeavesTheOldOne) {
  start("simulator");
  std::filesystem::create_directory(pathOf("a.json"));
  EXPECT_FALSE(QVTableToFile->write(Record{{"coins", 1}}, "a.json"));
  EXPECT_THAT(hits, HasSubstr("QVTableToFile: Failed to rename 'a.json-new'. Code 21, Reason: Is a directory"));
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
