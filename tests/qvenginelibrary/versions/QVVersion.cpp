#include "QVVersion.h"

#include <gmock/gmock.h>

#include "FakeTags.h"
#include "QVBuildSettingsInfo.h"
#include "QVSettings.h"
#include "QVVersionChecker.h"
#include "Stored.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct QVVersionTest : Stored {
  QVVersionTest() { startBuild("1.0", {}); }

  void startBuild(const std::string& version, const QVVersionConfig& config) {
    start("simulator");
    configure("QVVersionConfig", config);
    QVBuildSettingsInfo->version = version;
    QVServiceHooks->sendEventHit.replace(
        [this](const EventHit& hit) { told.push_back(hit.action + " " + *hit.label); });
  }
  int storedVersion() { return QVSettings->read(kQVVersionNumber, 0); }
  std::vector<std::string> take() { return std::exchange(told, {}); }
  std::vector<std::string> told;
};

TEST_F(QVVersionTest, CountsInstallsAndUpdates) {
  for (const auto& [version, expected] : std::vector<std::pair<std::string, std::vector<std::string>>>{
           {"1.0", {"Install 1.0"}}, {"1.0", {}}, {"1.1", {"Update 1.1"}}}) {
    startBuild(version, {});
    (void)*QVVersion;
    EXPECT_EQ(take(), expected);
    EXPECT_EQ(storedVersion(), 1);
  }
}

TEST_F(QVVersionTest, DataFromBeforeTheCountingAreAnUpdate) {
  QVSettings->write(kQVVersionNumber, 1);
  (void)*QVVersion;
  EXPECT_THAT(take(), ElementsAre("Update 1.0"));
}

TEST_F(QVVersionTest, FixturesRunOnceAndInOrder) {
  std::vector<int> run;
  bool works = false;
  const QVVersionConfig config{
      .version = 4,
      .fixtures = {[&] { return run.push_back(1), true; }, [&] { return run.push_back(2), true; },
                   [&] { return run.push_back(3), works; }},
      .initialSetup = {[&] { run.push_back(0); }}};
  (void)*QVVersion;  // version 1
  startBuild("1.0", config);
  (void)*QVVersion;
  EXPECT_THAT(run, ElementsAre(2, 3));
  EXPECT_EQ(storedVersion(), 2);
  EXPECT_THAT(takePrinted(), HasSubstr("failed when running fixture #2! (current version: 2)"));

  works = true;
  startBuild("1.0", config);
  (void)*QVVersion;
  EXPECT_THAT(run, ElementsAre(2, 3, 3));
  EXPECT_EQ(storedVersion(), 4);  // the last step has nothing to do

  startBuild("1.0", {.version = 3});
  (void)*QVVersion;
  EXPECT_EQ(storedVersion(), 4);
}

TEST_F(QVVersionTest, ADamagedVersionDoesNotHoldUpTheStart) {
  QVSettings->write(kQVVersionNumber, -2'000'000'000);
  (void)*QVVersion;
  EXPECT_EQ(storedVersion(), 1);
}

struct QVVersionCheckerTest : QVVersionTest {
  /// What the gate shows when the maker asks for a version.
  std::string shownFor(const Record& tags) {
    start("simulator");
    fakeTags(tags);
    QVBuildSettingsInfo->versionCode = versionCode;
    QVVersionChecker.load();
    const std::string shown = app().stage.describe();
    if (shown.find("btConfirm") == std::string::npos) return "nothing";
    return shown.find("btLater") == std::string::npos ? "stays" : "closes";
  }
  std::optional<int> versionCode = 119;
};

TEST_F(QVVersionCheckerTest, BlocksOldVersions) {
  EXPECT_EQ(shownFor({{"MinimumVersionCode", 120}}), "closes");
  EXPECT_EQ(shownFor({{"MinimumVersionCode", 120}, {"VersionBlockerPopupDoesntClose", true}}), "stays");
  EXPECT_EQ(shownFor({{"MinimumVersionCode", 119}}), "nothing");
  EXPECT_EQ(shownFor({{"MinimumVersionCode", "120"}}), "nothing");
  EXPECT_EQ(shownFor({}), "nothing");
  versionCode.reset();
  EXPECT_EQ(shownFor({{"MinimumVersionCode", 120}}), "nothing");
}

}  // namespace
