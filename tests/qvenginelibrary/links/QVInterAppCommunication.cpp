#include "QVInterAppCommunication.h"

#include <gmock/gmock.h>

#include "NativeInterface.h"
#include "QVBuildSettingsInfo.h"
#include "QVDataAuth.h"
#include "QVURLSchemeHandler.h"
#include "Stored.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct LinksTest : Stored {
  LinksTest() { startWithKey("KEY"); }

  void startWithKey(const std::string& key) {
    start("simulator");
    configure("QVDataAuthConfig", QVDataAuthConfig{key});
    configure("QVStoreRedirectorConfig", QVStoreRedirectorConfig{"store.test"});
    configure("QVInterAppCommunicationConfig",
              QVInterAppCommunicationConfig{{{"sister", {.scheme = "sister", .page = {.bundleID = "maker.sister"}}}}});
    QVBuildSettingsInfo->appName = "Game";
    app().native.fakeOpenUrl = [this](const std::string& url) {
      opened.push_back(url);
      return hasSister || url.starts_with("http");
    };
  }
  static void openWith(const std::string& url) {
    SystemEvent event("open", url);
    app().events.dispatch(event);
  }

  std::vector<std::string> opened;
  bool hasSister = true;
};

TEST_F(LinksTest, AnotherAppReadsWhatWasSentAndKnowsWhoSentIt) {
  const Record sent{{"coins", 7}, {"words", "a;b?c#d%é"}, {"none", Record()}};
  QVInterAppCommunication->redirectTo("sister", sent);
  ASSERT_EQ(opened.size(), 1u);
  EXPECT_THAT(opened[0], testing::MatchesRegex("sister://zivavirivud/data;[%0-9a-zA-Z_]+"));

  std::optional<Record> heard;
  QVNotification->register_(kApplicationOpenedFromURL, [&](std::optional<Record> carried) { heard = carried; });
  openWith(opened[0] + "?from=somewhere");
  ASSERT_TRUE(heard);
  const auto [isAuthentic, data] = QVDataAuth->authenticateData(*heard);
  EXPECT_TRUE(isAuthentic);
  EXPECT_EQ(data["appName"], Value("Game"));
  EXPECT_EQ(data["data"]["words"], sent["words"]);

  Record(data.get(Record())).set("appName", "Other");
  const auto changed = QVDataAuth->authenticateData(QVURLSchemeHandler->params);
  EXPECT_FALSE(changed.isAuthentic);
  EXPECT_EQ(changed.data["appName"], Value("Other"));
}

TEST_F(LinksTest, WhatCannotBeWrittenStaysBehind) {
  Record endless;
  endless.set("inner", endless);
  EXPECT_EQ(QVURLSchemeHandler->buildURL("sister", endless), "sister://zivavirivud/data");
  endless.clear();
}

TEST_F(LinksTest, WithoutAKeyNothingIsAuthentic) {
  startWithKey("");
  EXPECT_FALSE(QVDataAuth->authenticateData(QVDataAuth->secureData(5)).isAuthentic);
  EXPECT_FALSE(QVDataAuth->authenticateData("text").isAuthentic);
}

TEST_F(LinksTest, ForeignAddressesCarryNothing) {
  int heard = 0;
  QVNotification->register_(kApplicationOpenedFromURL,
                            [&](std::optional<Record> carried) { heard += carried ? 10 : 1; });
  QVURLSchemeHandler->params = {{"old", 1}};
  for (const char* url : {"other:thing", "a://b", "a://b/c;%7b%22", "a://b/c;5", "a://b/c?x;%7b%7d", "%%%"}) {
    openWith(url);
    EXPECT_TRUE(QVURLSchemeHandler->params.isEmpty()) << url;
  }
  EXPECT_EQ(heard, 6);
  openWith("");
  EXPECT_EQ(heard, 6);
}

TEST_F(LinksTest, WhoLacksTheAppSeesItsPageInTheStore) {
  hasSister = false;
  const struct {
    StoreFlags store;
    bool showsPopup;
    std::vector<std::string> pages, popups;
  } cases[] = {
      {{.google = true}, true, {}, {"maker.sister google"}},
      {{.google = true}, false, {}, {"maker.sister google"}},
      {{.amazon = true}, false, {"http://store.test/gp/mas/dl/android?p=maker.sister"}, {"maker.sister amazon"}},
      {{.microsoft = true}, true, {}, {}},
  };
  for (const auto& [store, showsPopup, pages, popups] : cases) {
    startWithKey("KEY");
    QVStore.bind(store);
    std::vector<std::string> shown;
    app().native.fakeAppStorePopup = [&, showsPopup = showsPopup](const AppStorePopup& popup) {
      shown.push_back(popup.packageName + " " + popup.supportedStores.at(0));
      return showsPopup;
    };
    opened.clear();
    QVInterAppCommunication->redirectTo("sister", 1);
    opened.erase(opened.begin());  // the app itself
    EXPECT_EQ(opened, pages);
    EXPECT_EQ(shown, popups);
  }
  opened.clear();
  QVInterAppCommunication->redirectTo("stranger", 1);
  EXPECT_THAT(opened, IsEmpty());
}

}  // namespace
