#include "QVInterstitialHTML.h"

#include "AdsTest.h"
#include "FakeBrowser.h"
#include "Touches.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct QVInterstitialHTMLTest : TestApplication {
  QVInterstitialHTMLTest() {
    addLibraryModules();
    app().http.fake = [this](const HttpRequest& request) {
      requests.push_back(request.method + " " + request.url + " " + request.body);
      return HttpReply{.status = 200, .response = page};
    };
  }
  void init(const Record& params) {
    QVInterstitialHTML->init(
        params, [this] { ends += "followed"; }, [this] { ends += "closed"; });
  }
  void show() {
    QVInterstitialHTML->showInterstitial("Home", [this](bool isShown) { loaded.push_back(isShown); });
    advance(50);
  }
  void close() {
    app().touches.feed(TouchPhase::kBegan, {300, 20});
    app().touches.feed(TouchPhase::kEnded, {300, 20});
  }

  std::string page = "<html>", ends;
  std::vector<std::string> requests;
  std::vector<bool> loaded;
};

TEST_F(QVInterstitialHTMLTest, SendsItsParametersAsFormsDo) {
  const Record params{{"q", "a b&c\n"}};
  init({{"requestUrl", "http://ads"}, {"requestParams", params}});
  QVInterstitialHTML->cacheScreen("Home");
  init({{"requestUrl", "http://ads"}, {"requestParams", params}, {"requestType", "POST"}});
  QVInterstitialHTML->cacheScreen("Home");
  init({{"requestUrl", "http://ads"}});
  QVInterstitialHTML->cacheScreen("Home");
  EXPECT_THAT(requests,
              ElementsAre("GET http://ads?q=a+b%26c%0D%0A& ", "POST http://ads q=a+b%26c%0D%0A&", "GET http://ads? "));
}

TEST_F(QVInterstitialHTMLTest, ACachedPageServesAgainAndAgain) {
  init({{"requestUrl", "http://ads"}});
  QVInterstitialHTML->cacheScreen("Home");
  advance(50);
  for (int i = 0; i < 2; ++i) {
    show();
    close();
  }
  EXPECT_EQ(requests.size(), 1u);
  EXPECT_THAT(loaded, ElementsAre(true, true));
  EXPECT_EQ(ends, "closedclosed");
}

TEST_F(QVInterstitialHTMLTest, WithoutAPageThereIsNothingToShow) {
  page = "";
  init({{"requestUrl", "http://ads"}});
  show();
  init({});
  show();
  EXPECT_THAT(loaded, ElementsAre(false, false));
  EXPECT_EQ(requests.size(), 1u);
}

TEST_F(QVInterstitialHTMLTest, LinksOpenInTheBrowserAndTheDiskStaysClosed) {
  const FakeBrowser browser;
  std::vector<std::string> opened;
  app().native.fakeOpenUrl = [&](const std::string& url) { return opened.push_back(url), true; };
  const auto isLoaded = [&](const std::string& url) { return browser.view->asks(url); };

  init({{"requestUrl", "http://ads"}});
  show();
  EXPECT_TRUE(isLoaded(browser.view->addresses.at(0)));
  EXPECT_TRUE(isLoaded(browser.view->addresses.at(0) + "#prices"));
  for (const char* other : {"file:///etc/passwd", "FILE:///etc/passwd", "smb://host/program", "tel:0900123456"}) {
    EXPECT_FALSE(isLoaded(other));
    advance(50);
    EXPECT_THAT(opened, IsEmpty()) << other;
  }
  for (const char* link : {"http://shop", "HTTPS://shop", "market://details?id=game"}) {
    show();
    EXPECT_FALSE(isLoaded(link));
    advance(50);
    EXPECT_THAT(std::exchange(opened, {}), ElementsAre(link));
    EXPECT_EQ(std::exchange(ends, {}), "followed");
  }
}

}  // namespace
