#include "QVTagsManager.h"

#include <gmock/gmock.h>

#include "FakeTags.h"
#include "Stored.h"

using testing::HasSubstr;

namespace {

struct QVTagsManagerTest : Stored {
  QVTagsManagerTest() {
    ApplicationSettings settings = testSettings();
    settings.resourceFolder = documents;
    put("first.json", R"({"title": "Hello", "prices": {"small": 1, "large": 5}, "isOpen": true, "count": 3})");
    put("second.json", R"({"prices": {"large": 6}, "count": 4})");
    restart(std::move(settings));
    addLibraryModules();
    QVServiceHooks->sendErrorHit.replace([this](const std::string& description) { hits += description + "\n"; });
    configure("QVTagsManagerConfig", QVTagsManagerConfig{.fileList = {"first.json", "missing.json", "second.json"}});
  }
  void connect() {
    app().modules.add(QVGTM.moduleName(), [this] { return Value(container); });
  }
  Ref<FakeTags> container = make<FakeTags>(Record());
};

TEST_F(QVTagsManagerTest, TheDefaults) {
  EXPECT_EQ(QVTagsManager->getString("title"), "Hello");
  EXPECT_EQ(QVTagsManager->getNumber("count"), 4);
  EXPECT_EQ(QVTagsManager->getBoolean("isOpen"), true);
  const auto prices = QVTagsManager->getTable("prices");
  EXPECT_EQ((*prices)["small"], Value(1));
  EXPECT_EQ((*prices)["large"], Value(6));
  EXPECT_EQ(QVTagsManager->getTableWithoutDefault("prices"), std::nullopt);
  try {
    QVTagsManager->getNumber("title");
    ADD_FAILURE();
  } catch (const Error& error) {
    EXPECT_STREQ(error.what(), "Default value for 'title' with wrong type. Expected 'number', got 'string'");
  }
}

TEST_F(QVTagsManagerTest, TheRemoteValuesWin) {
  connect();
  container->values = {{"title", ""}, {"count", 0}, {"prices", Record{{"small", "cheap"}, {"huge", 9}}}};
  EXPECT_EQ(QVTagsManager->getString("title"), "Hello");
  EXPECT_EQ(QVTagsManager->getNumber("count"), 0);
  EXPECT_EQ(QVTagsManager->getBoolean("isOpen"), std::nullopt);

  const auto prices = QVTagsManager->getTable("prices");
  EXPECT_EQ((*prices)["huge"], Value(9));
  EXPECT_EQ(hits, "");
  EXPECT_EQ((*prices)["small"], Value(1));
  EXPECT_THAT(hits, HasSubstr("Wrong table in GTM table for 'small'. Expected 'number' got 'string'"));
  EXPECT_EQ(prices->keys().size(), 2u);
}

}  // namespace
