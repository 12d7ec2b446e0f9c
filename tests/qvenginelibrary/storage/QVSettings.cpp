#include "QVSettings.h"

#include "Database.h"
#include "Json.h"
#include "QVBuildSettingsInfo.h"
#include "QVSettingsDB.h"
#include "Stored.h"

namespace {

struct QVSettingsTest : Stored, testing::WithParamInterface<const char*> {
  QVSettingsTest() { startAgain(); }
  void startAgain() {
    start(GetParam());
    configure("QVSettingsConfig", QVSettingsConfig{.defaults = {{"firstPlay", true}, {"playCount", 0}}});
  }
  /// Ends the program without a word, as when the battery is taken out.
  void startAfterPowerCut() {
    const std::string kept = documents + "-kept";
    std::filesystem::copy(documents, kept);
    application->end();
    for (const auto& file : std::filesystem::directory_iterator(documents)) std::filesystem::remove(file);
    std::filesystem::copy(kept, documents);
    std::filesystem::remove_all(kept);
    startAgain();
  }
};
INSTANTIATE_TEST_SUITE_P(, QVSettingsTest, testing::Values("simulator", "device"),
                         [](const auto& given) { return std::string(given.param); });

TEST_P(QVSettingsTest, FallBackOnTheSubstituteThenOnTheConfiguration) {
  EXPECT_TRUE(QVSettings->read("firstPlay").get(false));
  EXPECT_EQ(QVSettings->read("playCount").get(-1), 0);
  EXPECT_FALSE(QVSettings->read("firstPlay", false));
  EXPECT_EQ(QVSettings->read("theme", "blue"), "blue");
  EXPECT_TRUE(QVSettings->read("theme").isAbsent());
  EXPECT_TRUE(QVSettings->get().isEmpty());

  QVSettings->write("firstPlay", false);
  EXPECT_FALSE(QVSettings->read("firstPlay").get(true));
  QVSettings->write("firstPlay", nullptr);
  EXPECT_TRUE(QVSettings->read("firstPlay").get(false));
  QVSettings->write("playCount", "many");
  EXPECT_EQ(QVSettings->read("playCount", 7), 7);
}

TEST_P(QVSettingsTest, RecordsAreLive) {
  QVSettings->write("levels", Record{{"stars", 1}});
  QVSettings->read("levels", Record()).set("stars", 3);
  QVSettings->write("other", 1);
  startAfterPowerCut();
  EXPECT_EQ(QVSettings->read("levels")["stars"].get(0), 3);
}

TEST_P(QVSettingsTest, WhatWaitsForASaveIsSavedOnSuspension) {
  QVSettings->write("a", 1, true);
  startAfterPowerCut();
  EXPECT_TRUE(QVSettings->read("a").isAbsent());
  QVSettings->write("a", 1, true);
  application->suspend();
  startAfterPowerCut();
  EXPECT_EQ(QVSettings->read("a", 0), 1);
  QVSettings->write("a", 2, true);
  startAgain();
  EXPECT_EQ(QVSettings->read("a", 0), 2);
}

TEST_P(QVSettingsTest, ANumberWithoutAnEndSpoilsNothing) {
  QVSettings->write("coins", 5);
  QVSettings->write("ever", std::numeric_limits<double>::infinity());
  startAgain();
  EXPECT_EQ(QVSettings->read("coins", 0), 5);
  EXPECT_EQ(QVSettings->read("ever", 1.0), 1.0);
}

TEST_P(QVSettingsTest, WhatHoldsItselfCostsNothingElse) {
  Record level{{"stars", 1}};
  Record circle;
  circle.set("self", circle);
  EXPECT_THROW(QVSettings->write("circle", circle), Error);
  EXPECT_FALSE(QVSettings->get()["circle"].isRecord());
  QVSettings->write("level", level);
  level.set("stars", 3);
  level.set("itself", level);  // the settings hold it already
  QVSettings->save();
  startAgain();
  EXPECT_EQ(encodeJson(QVSettings->get()), R"({"level":{"stars":3}})");
  circle.clear();
  level.clear();
}

struct BuildSettingsTest : Stored {};

TEST_F(BuildSettingsTest, ComeWithTheProgram) {
  start("simulator");
  EXPECT_EQ(QVBuildSettingsInfo->appName, "zIzivud Wendrel");
  EXPECT_TRUE(QVBuildSettingsInfo->versionCode);

  for (const auto& [content, versionCode] : {std::pair("{\"versionCode\":\"12\",\"version\":3}", 12),
                                             std::pair("{\"versionCode\":\"1.2\"}", 0), std::pair("[", 0)}) {
    ApplicationSettings settings = testSettings();
    settings.resourceFolder = documents;
    put("QVBuildSettings.json", content);
    restart(settings);
    addLibraryModules();
    EXPECT_EQ(QVBuildSettingsInfo->versionCode.value_or(0), versionCode);
    EXPECT_FALSE(QVBuildSettingsInfo->version);
  }
}

TEST_F(BuildSettingsTest, OldSettingsKeepWhatTheyHave) {
  start("device");
  const std::vector<QVSettingsDB::Setting> kListed = {{"sound", "on"}, {"music", "on"}};
  const auto open = [this] { return make<Database>(pathOf("old.db")); };
  make<QVSettingsDB>(open(), kListed)->save("sound", "it's off");
  const auto settings = make<QVSettingsDB>(open(), kListed);
  EXPECT_EQ(settings->load("sound"), "it's off");
  EXPECT_EQ(settings->load("music"), "on");
  EXPECT_FALSE(settings->load("light"));
  EXPECT_EQ(takePrinted(), "ERROR: [QVSettings DB] Key: light not found. Verify config file.\n");
}

}  // namespace
