#include "QVGTM.h"

#include "PlugIns.h"
#include "QVConfiguration.h"
#include "QVServiceHooks.h"
#include "QVTagsManager.h"
#include "Stored.h"

namespace {

struct QVGTMTest : Stored {
  void start(const QVTagsManagerConfig& config) {
    addLibraryModules();
    app().modules.bind("QVStore", StoreFlags{.google = true});
    configure("QVTagsManagerConfig", config);
    QVServiceHooks->sendErrorHit.replace([this](const std::string& description) { hit = description; });
    app().plugIns.add("QVNTagsManager", {{"init", [this](std::string id) { return identifier = id, true; }},
                                         {"getTable", [this](std::string key) {
                                            ++asked;
                                            return key == "prices" ? Value(R"({"coins": 5})") : Value("no table");
                                          }}});
  }
  std::string identifier, hit;
  int asked = 0;
};

TEST_F(QVGTMTest, ATableIsAskedForUntilItIsThere) {
  start({.googleId = "container"});
  EXPECT_TRUE(QVGTM->hasLoaded());
  EXPECT_EQ(identifier, "container");
  const auto prices = QVGTM->getTable("prices");
  ASSERT_TRUE(prices);
  EXPECT_EQ((*prices)["coins"], Value(5));
  EXPECT_EQ(QVGTM->getTable("prices"), prices);
  EXPECT_EQ(asked, 1);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(QVGTM->getTable("else"), std::nullopt);
  EXPECT_EQ(asked, 3);
}

TEST_F(QVGTMTest, DefaultsWithoutAContainerAreAMistake) {
  start({.fileList = {"defaults.json"}, .appleId = "other"});
  EXPECT_FALSE(QVGTM->hasLoaded());
  EXPECT_EQ(hit, "Missing GTM id for store 'google'.");
}

}  // namespace
