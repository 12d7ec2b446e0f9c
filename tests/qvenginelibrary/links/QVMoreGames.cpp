#include "QVMoreGames.h"

#include "ContentTest.h"
#include "FakeBrowser.h"
#include "QVContentWebview.h"
#include "QVServiceHooks.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct MoreGamesTest : ContentTest {
  MoreGamesTest() {
    configure("QVMoreGamesConfig",
              QVMoreGamesConfig{
                  .url = "http://games.test/?from=here", .appStoreHost = "apps.test", .playStoreHost = "play.test"});
    QVNotification->register_(kMoreGamesOpenedNotification, [this] { told.emplace_back("opened"); });
    QVNotification->register_(kMoreGamesClosedNotification, [this] { told.emplace_back("closed"); });
    app().native.fakeOpenUrl = [this](const std::string& url) { return told.push_back(url), true; };
  }
  /// An open page tells of its end, too.
  ~MoreGamesTest() override { application->end(); }

  std::vector<std::string> settle() {
    advance(50);
    return std::exchange(told, {});
  }
  FakeBrowser browser;
  std::vector<std::string> told;
};

TEST_F(MoreGamesTest, LinksOfStoresOpenThere) {
  const std::pair<const char*, const char*> kStoreLinks[] = {
      {"https://apps.test/app/7", "itms-apps://apps.test/app/7"},
      {"itms-apps://apps.test/app/7", "itms-apps://apps.test/app/7"},
      {"http://play.test/store/apps?id=a.game&x=1?y", "market://details?id=a.game&x=1"},
      {"market://search?id=a.game", "market://details?id=a.game"},
  };
  for (const auto& [link, opened] : kStoreLinks) {
    QVMoreGames->open();
    EXPECT_FALSE(browser.view->asks(link)) << link;
    EXPECT_THAT(settle(), ElementsAre("opened", opened, "closed"));
  }
  QVMoreGames->open();
  EXPECT_FALSE(browser.view->asks("engine:close-now"));
  EXPECT_THAT(settle(), ElementsAre("opened", "closed"));
}

TEST_F(MoreGamesTest, NothingElseLeavesThePage) {
  QVMoreGames->open();
  told.clear();
  for (const char* link : {"http://games.test/?id=5", "http://elsewhere.test/http://apps.test/", "http://apps.test",
                           "http://play.test/store", "tel:123", "itms-apps://elsewhere.test/", ""}) {
    EXPECT_TRUE(browser.view->asks(link)) << link;
  }
  EXPECT_FALSE(browser.view->asks("http://apps.test/app/7", -999));
  EXPECT_THAT(settle(), IsEmpty());
}

TEST_F(MoreGamesTest, OnePageIsOpenAtATime) {
  QVStore.bind(StoreFlags{.amazon = true});
  QVMoreGames->open();
  EXPECT_THAT(browser.view->addresses, ElementsAre("http://games.test/?from=here&store=amz"));
  QVMoreGames->open("https://other.test/?a");
  EXPECT_THAT(browser.view->addresses, ElementsAre("https://other.test/?a&store=amz"));
  EXPECT_THAT(settle(), ElementsAre("opened", "opened", "closed"));
}

TEST_F(MoreGamesTest, OnlyPagesOfTheWebAreAskedFor) {
  for (const char* address : {"games.test", "file:///etc/passwd", "javascript:alert(1)", "//games.test", "http://"}) {
    QVMoreGames->open(address);
    EXPECT_THAT(browser.view->addresses, IsEmpty()) << address;
    EXPECT_NE(app().native.alert(), nullptr);
    app().native.answerAlert(1);
    EXPECT_THAT(settle(), ElementsAre("opened", "closed"));
  }
}

TEST_F(MoreGamesTest, ThePageThatHasNoAddressYetCannotBeShown) {
  configure("QVMoreGamesConfig", QVMoreGamesConfig{});
  QVMoreGames->open();
  EXPECT_THAT(browser.view->addresses, IsEmpty());
  EXPECT_EQ(app().native.alert()->title, "Page not available");
  EXPECT_THAT(settle(), ElementsAre("opened", "closed"));
}

}  // namespace
