#include "QVSettings.h"

#include <array>

#include "BareLoop.h"
#include "Database.h"
#include "Files.h"
#include "Json.h"
#include "LibraryModules.h"
#include "QVTableToDisk.h"

// A full profile: the progress of 75 levels and 76 lists of high scores.

namespace {

constexpr int kLevels = 75, kCategories = 76, kScores = 10;
constexpr char kFile[] = "QVSettingsFile.json";

Record scoreList(int category) {
  Record list;
  for (int i = 0; i < kScores; ++i) list.append(1000 * category + 10 * (kScores - i));
  return list;
}

struct FullProfile : BenchApplication {
  explicit FullProfile(const char* environment) {
    ApplicationSettings settings = testSettings();
    settings.facts->environment = environment;
    restart(std::move(settings));
    addLibraryModules();
    Record levels, categories;
    for (int i = 0; i < kLevels; ++i) levels.append(Record{{"locked", false}, {"completed", true}, {"stars", i % 4}});
    for (int i = 0; i < kCategories; ++i) {
      categories.set("kHighScoresCategoryPrefix" + std::to_string(i),
                     Record{{"scores", scoreList(i)}, {"highScores", scoreList(i)}});
    }
    QVSettings->write("QVGameLevelsManager", Record{{"currentLevel", kLevels}, {"levels", levels}}, true);
    QVSettings->write("kHighScoresSettingsKey", categories);
    contents = {encodeJson(QVSettings->get()), encodeJson(QVSettings->get()) + " "};
  }
  /// Another one every time, or the database would have nothing to do.
  const std::string& nextContent() const { return contents[++calls % 2]; }

 private:
  std::array<std::string, 2> contents;
  mutable std::size_t calls = 0;
};

struct BareFiles : FullProfile {
  BareFiles() : FullProfile("simulator") {}
  void write() const { app().files.replace("bare.json", Directory::kDocuments, nextContent()); }
  std::string read() const { return app().files.read("bare.json", Directory::kDocuments).value_or(""); }
};

struct BareDatabase : FullProfile {
  BareDatabase() : FullProfile("device") {
    database->execute("CREATE TABLE bare (id INTEGER PRIMARY KEY, content CHAR); INSERT INTO bare VALUES (1, '')");
  }
  void write() const {
    const Value values[] = {nextContent()};
    database->run("UPDATE bare SET content = ? WHERE id = 1", values);
  }
  std::string read() const { return database->run("SELECT content FROM bare WHERE id = 1")[0]["content"].get(""); }
  const Ref<Database> database = make<Database>(documents + "/bare.db");
};

template <class Bare>
void saveProfile(benchmark::State& state) {
  const Bare bare;
  int plays = 0;
  besideBareLoop(
      state, [&] { QVSettings->write("playCount", ++plays); }, [&] { bare.write(); });
  state.counters["bytes"] = static_cast<double>(bare.nextContent().size());
}
BENCHMARK(saveProfile<BareFiles>)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(saveProfile<BareDatabase>)->UseManualTime()->Unit(benchmark::kMicrosecond);

template <class Bare>
void readProfile(benchmark::State& state) {
  const Bare bare;
  bare.write();
  besideBareLoop(
      state, [] { benchmark::DoNotOptimize(QVTableToDisk->read(kFile)); },
      [&] { benchmark::DoNotOptimize(decodeJson(bare.read())); });
}
BENCHMARK(readProfile<BareFiles>)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(readProfile<BareDatabase>)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
