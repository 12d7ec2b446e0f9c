#include "ScreenHome.h"

#include <gmock/gmock.h>

#include "AdConstants.h"
#include "Constants.h"
#include "FakeBrowser.h"
#include "Places.h"
#include "PlugIns.h"
#include "QVAds.h"
#include "QVGooglePlus.h"
#include "QVMoreGames.h"
#include "QVNotification.h"
#include "QVSettings.h"
#include "StartedGame.h"
#include "Zibb.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using ScreenHomeTest = StartedGame;

constexpr char kOpenSettings[] = "tap btSettings\nwait 500\n", kGoBack[] = "tap btBack\nwait 500\n";

TEST_F(ScreenHomeTest, PlayOpensAGameTheFirstTimeAndTheMapAfterwards) {
  for (const char* next : {gameScreenScriptFile, mapScreenScriptFile}) {
    app().modules.bind(gameScreenScriptFile, make<Scene>());
    app().modules.bind(mapScreenScriptFile, make<Scene>());
    QVSettings->write("firstPlay", next == std::string(gameScreenScriptFile));
    play("tap btPlay\nwait 900\n");
    EXPECT_EQ(screen(), next);
    startAgain();
  }
}

std::vector<Ref<Zibb>> findZibbs() {
  std::vector<Ref<Zibb>> found;
  const Group& view = *findTopmost<Zibb>(app().stage)->parent();
  for (std::size_t i = 1; i <= view.numChildren(); ++i) {
    if (auto* zibb = dynamic_cast<Zibb*>(view.child(i))) found.emplace_back(zibb);
  }
  return found;
}

TEST_F(ScreenHomeTest, ZibbsWanderAndComeBackToTheScreen) {
  const std::vector<Ref<Zibb>> zibbs = findZibbs();
  ASSERT_EQ(zibbs.size(), 10u);
  for (const Ref<Zibb>& zibb : zibbs) zibb->x = 400;
  advance(300'000, 50);
  for (const Ref<Zibb>& zibb : zibbs) {
    EXPECT_TRUE((Bounds{-50, -50, 370, 530}.contains({zibb->x, zibb->y}))) << zibb->x << " " << zibb->y;
    EXPECT_NE(zibb->rotation, 0);
  }
}

struct FakeAdverts final : Adverts {
  bool showInterstitialIfNoCredits(const std::string& screen) override { return shown.push_back(screen), true; }
  void ignorePendingInterstitial() override { ++ignored; }
  std::vector<std::string> shown;
  int ignored = 0;
};

TEST_F(ScreenHomeTest, ShowsAdvertsFromLevelSevenOn) {
  const auto adverts = make<FakeAdverts>();
  QVAds.bind(adverts);
  QVSettings->write(kLastLevelReached, 6);
  play(std::string(kOpenSettings) + kGoBack);
  EXPECT_THAT(adverts->shown, IsEmpty());
  QVSettings->write(kLastLevelReached, 7);
  play(std::string(kOpenSettings) + kGoBack);
  EXPECT_THAT(adverts->shown, ElementsAre("HomeScreen"));
  EXPECT_EQ(adverts->ignored, 2);
}

TEST_F(ScreenHomeTest, LinksToStoresLeaveTheGame) {
  FakeBrowser browser;
  std::vector<std::string> opened;
  app().native.fakeOpenUrl = [&](const std::string& url) { return opened.push_back(url), true; };
  for (const char* link : {"https://play.google.com/store/apps/details?id=a.b", "https://apps.apple.com/app/id7"}) {
    QVMoreGames->open("http://games.test/");
    EXPECT_FALSE(browser.view->asks(link)) << link;
    advance(100);
  }
  EXPECT_THAT(opened, ElementsAre("market://details?id=a.b", "itms-apps://apps.apple.com/app/id7"));
}

struct FakeMoreGames final : MoreGames {
  void open(const std::string&) override { ++opened; }
  int opened = 0;
};

TEST_F(ScreenHomeTest, PlusOneButtonGivesWayToMoreGames) {
  bool isShown = false;
  app().plugIns.add("QVNGooglePlus", {{"createPlusOneButton", [&] { isShown = true; }},
                                      {"removePlusOneButton", [&] { isShown = false; }}});
  const auto moreGames = make<FakeMoreGames>();
  QVGooglePlus.bind(make<PlusOneButton>());
  QVMoreGames.bind(moreGames);
  play(std::string(kOpenSettings) + kGoBack);
  EXPECT_TRUE(isShown);

  play("tap btMoreGames\n");
  EXPECT_EQ(moreGames->opened, 1);
  EXPECT_FALSE(isShown);
  QVNotification->notify(kMoreGamesClosedNotification);
  EXPECT_TRUE(isShown);

  play(kOpenSettings);
  QVNotification->notify(kMoreGamesClosedNotification);
  EXPECT_FALSE(isShown);
}

TEST_F(ScreenHomeTest, ButtonsThatLeadNowhereYetLeaveThePlayerThere) {
  play("tap btFacebook\nwait 100\n");
  EXPECT_EQ(app().native.alert(), nullptr);
  play("tap btMoreGames\nwait 100\n");
  ASSERT_NE(app().native.alert(), nullptr);
  play("answer 1\nwait 100\n");
  EXPECT_EQ(screen(), homeScreenScriptFile);
  EXPECT_EQ(takePrinted(), "");
}

}  // namespace
