#include "QVAds.h"

#include "AdConstants.h"
#include "AdsTest.h"
#include "NativeInterface.h"
#include "QVServiceHooks.h"
#include "QVShop.h"

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

using QVAdsTest = AdsTest;

constexpr char kBanners[] = R"({"networks": [{"name": "mopub", "type": ["banner", "interstitial"], "enabled": true,
  "weight": 1}], "types": {"interstitials": {"Home": {"initialLoadPriority": -1}}}})";

TEST_F(QVAdsTest, ADocumentThatIsLateBrokenOrMissingMeansNoAdverts) {
  const struct {
    std::optional<std::string> document;
    const char* printed;
  } kCases[] = {{{}, ""},
                {"", "QVAds :: Error ::  Download of ads information failed"},
                {"<html>", "QVAds :: Error :: Ad info response contained invalid json"},
                {"[1, 2", "QVAds :: Error :: Ad info response contained invalid json"},
                {"{}", "'networks' of the document"},
                {R"({"networks": [], "types": 4})", "'types' of the document"}};
  for (const auto& [document, printed] : kCases) {
    receive(document);
    EXPECT_THAT(takePrinted(), HasSubstr(printed));
    EXPECT_FALSE(QVAds->showInterstitialIfNoCredits("Home"));
    EXPECT_THAT(takePrinted(), HasSubstr("Unknown screen, QVInterstitial not configurated"));
    QVAds->showBanner();
    QVAds->showMoreGames();
    EXPECT_FALSE(QVAds->hasMoreGamesNetwork());
    EXPECT_FALSE(QVAds->hasIncentivizedOfferAvailable());
    startAgain();
  }
}

TEST_F(QVAdsTest, ABadEntryIsSkippedAndTheOthersServe) {
  app().plugIns.add("QVNAdXFactory", Record{{"new", [] { throw Error("no more plug-ins"); }}});
  receive(R"({"configs": {"banner": 5, "interstitial": {"cutOffTimer": "long"}}, "networks": [
      {"type": ["interstitial"]},
      {"name": "vmax", "type": ["interstitial"], "enabled": true, "weight": "much"},
      {"name": "vmax", "type": ["interstitial"], "enabled": true, "networkParams": {"isBroken": true}},
      {"name": "adx-1", "type": ["interstitial"], "enabled": true, "networkParams": {"interstitialId": "a"}},
      {"name": "nobody", "type": ["interstitial"], "enabled": true},
      {"name": "mopub", "type": ["interstitial", "something", "alert"], "enabled": true, "weight": 1}],
      "types": {"interstitials": {"Bad": [], "Worse": {"prob": "often"}, "Home": {"networks": ["mopub", {"name":
      "vmax", "interstitialWeight": 5}]}}}})");
  EXPECT_THAT(takePrinted(),
              AllOf(HasSubstr("'banner' of configs"), HasSubstr("'name' of network 1"),
                    HasSubstr("'weight' of network 2"), HasSubstr("'prob' of screen Worse"), HasSubstr("alert network"),
                    HasSubstr("Network 'vmax': Couldn't load module or failed to initialize."),
                    HasSubstr("Network 'adx-1': Couldn't load module or failed to initialize.")));
  EXPECT_THAT(vmax->log, IsEmpty());
  EXPECT_TRUE(QVAds->showInterstitial("Home"));
}

TEST_F(QVAdsTest, WhatFollowsANetworkWithoutKindsDoesNotCount) {
  receive(
      R"({"networks": [{"name": "mopub", "type": ["banner"], "enabled": true, "weight": 1}, {"name": "vmax", "type": "banner"},
      {"name": "vmax", "type": ["interstitial"], "enabled": true, "weight": 1}],
      "types": {"interstitials": {"Home": {}}}})");
  EXPECT_THAT(takePrinted(), HasSubstr("'type' of network 2"));
  QVAds->showBanner();
  EXPECT_TRUE(mopub->isBannerShown);
  EXPECT_FALSE(QVAds->showInterstitial("Home"));
  EXPECT_THAT(vmax->log, IsEmpty());
}

TEST_F(QVAdsTest, EachStoreHasItsDocument) {
  std::string asked;
  app().http.fake = [&](const HttpRequest& request) {
    asked = request.url;
    return std::nullopt;
  };
  QVAds.load();
  EXPECT_EQ(asked, "http://ads/and.json");

  startAgain();
  app().modules.bind("QVStore", StoreFlags{});
  std::string failure;
  QVServiceHooks->sendErrorHit.replace([&](const std::string& text) { failure = text; });
  QVAds.load();
  EXPECT_EQ(failure, "Missing ads url for store 'nil'.");
}

TEST_F(QVAdsTest, WhoeverHasPaidSeesNone) {
  QVCredits->setCredits(kNoAds, 100);
  receive(kBanners);
  EXPECT_FALSE(QVAds->showInterstitialIfNoCredits("Home"));
  QVAds->showBannerIfNoCredits();
  EXPECT_THAT(mopub->log, IsEmpty());
  EXPECT_THAT(mopub->listeners, IsEmpty());
}

TEST_F(QVAdsTest, APurchaseEndsTheBannerAndWhatWasAskedFor) {
  receive(kBanners);
  QVAds->showBanner();
  EXPECT_TRUE(mopub->isBannerShown);
  mopub->has = FakeAdNetwork::Stock::kSilence;
  EXPECT_TRUE(QVInterstitial->showInterstitial("Home"));
  advance(100);

  QVCredits->setCredits(kNoAds, 100);
  QVNotification->notify(kNotificationDidBuy, make<Product>(ProductDescription()));
  EXPECT_FALSE(mopub->isBannerShown);
  mopub->answer(make<PreparedAd>());
  advance(100);
  EXPECT_FALSE(QVInterstitial->isOnScreen());
}

TEST_F(QVAdsTest, MoreGamesAreShownByANetworkThatHasThem) {
  const auto chartboost = FakeAdNetwork::insteadOf("QVChartboost");
  int closed = 0;
  QVNotification->register_(kMoreGamesClosedNotification, [&] { ++closed; });
  receive(R"({"configs": {"moreGames": {"cache": true, "delayCacheFor": 500}}, "networks": [{"name": "chartboost",
    "type": ["moreGames"], "enabled": true, "weight": 0}], "types": {}})");
  EXPECT_TRUE(QVAds->hasMoreGamesNetwork());
  advance(500);
  QVAds->showMoreGames();
  EXPECT_THAT(chartboost->takeLog(), ElementsAre("cache more games", "show more games"));
  chartboost->listeners[AdKind::kMoreGames].onFail();
  EXPECT_EQ(closed, 1);
  ASSERT_TRUE(app().native.alert());
  EXPECT_EQ(app().native.alert()->title, "More games");
}

// --- videos for a reward ---------------------------------------------------------------------------------------------

struct RewardTest : AdsTest {
  RewardTest() {
    vungle = FakeAdNetwork::insteadOf("QVVungle");
    QVNotification->register_(kQVAdsIncentivizedInterstitialLoaded, [this] { news += "+"; });
    QVNotification->register_(kQVAdsIncentivizedInterstitialUnavailable, [this] { news += "-"; });
    QVServiceHooks->sendEventHit.replace([this](const EventHit& hit) { hits.push_back(*hit.label); });
    receive(R"({"networks": [{"name": "vungle", "type": ["incentivizedInterstitial", "interstitial"], "enabled": true,
      "weight": 1}], "types": {"interstitials": {"Home": {}}}})");
  }
  void watch() {
    QVAds->showIncentivizedOffer([this](bool isEarned) { rewards.push_back(isEarned); },
                                 kQVAdsIncentivizedInterstitialType, "coins");
  }

  Ref<FakeAdNetwork> vungle;
  std::string news;
  std::vector<std::string> hits;
  std::vector<bool> rewards;
};

TEST_F(RewardTest, IsGivenOnceForAVideoWatchedToItsEnd) {
  EXPECT_TRUE(QVAds->hasIncentivizedOfferAvailable());
  watch();
  EXPECT_FALSE(QVAds->showInterstitial("Home"));
  watch();
  advance(50);
  EXPECT_THAT(rewards, ElementsAre(false)) << "one at a time";
  vungle->closeVideo(true);
  vungle->closeVideo(true);
  EXPECT_THAT(rewards, ElementsAre(false, true));
  EXPECT_THAT(hits, ElementsAre("Reward : coins"));
  advance(50);
  EXPECT_EQ(news, "+-+");
}

TEST_F(RewardTest, IsGivenHoweverLateTheNetworkTellsOfIt) {
  watch();
  const auto closeFirst = vungle->closeVideo;
  advance(60'100);
  EXPECT_FALSE(QVAds->hasIncentivizedOfferAvailable());
  advance(50);
  watch();
  closeFirst(true);
  for (const bool isEarned : {false, false, true, true}) vungle->closeVideo(isEarned);
  EXPECT_THAT(rewards, ElementsAre(true, false, false, true));
}

TEST_F(RewardTest, AVideoThatNeverEndsBlocksNothingForLong) {
  watch();
  advance(59'000);
  EXPECT_FALSE(QVAds->showInterstitial("Home"));
  advance(1100);
  EXPECT_TRUE(QVAds->showInterstitial("Home"));
}

TEST_F(RewardTest, NeedsAnAskerAndAKnownOffer) {
  EXPECT_THROW(QVAds->showIncentivizedOffer({}, kQVAdsIncentivizedInterstitialType), Error);
  EXPECT_THROW(QVAds->showIncentivizedOffer([] {}, ""), Error);
  QVAds->showIncentivizedOffer([this](bool isEarned) { rewards.push_back(isEarned); }, "lottery");
  EXPECT_THAT(vungle->log, Not(testing::Contains("show video")));
}

}  // namespace
