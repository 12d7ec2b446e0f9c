#include "QVBanner.h"

#include "AdsTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using Stock = FakeAdNetwork::Stock;

struct QVBannerTest : AdsTest {
  /// The second network is asked only when the first one fails.
  void receiveBanners(const std::string& cyclingPeriod = "30") {
    receive(R"({"configs": {"banner": {"cyclingPeriod": )" + cyclingPeriod + R"(}}, "networks": [
      {"name": "mopub", "type": ["banner"], "enabled": true, "bannerWeight": 1},
      {"name": "vmax", "type": ["banner"], "enabled": true, "bannerBackfillPriority": 2}], "types": {}})");
  }
};

TEST_F(QVBannerTest, AnotherOneComesAfterAWhile) {
  receiveBanners();
  QVAds->showBanner();
  QVAds->showBanner();
  advance(29'900);
  EXPECT_THAT(mopub->takeLog(), ElementsAre("banner"));
  advance(200);
  EXPECT_THAT(mopub->takeLog(), ElementsAre("banner"));
  QVAds->setBannerPosition(160, 480);
  EXPECT_THAT(mopub->takeLog(), ElementsAre("banner"));
  app().suspend();
  app().resume();
  EXPECT_FALSE(mopub->isBannerShown);
  advance(60'000);
  EXPECT_THAT(mopub->takeLog(), IsEmpty());

  startAgain();
  receiveBanners("0");
  QVAds->showBanner();
  advance(100'000);
  EXPECT_THAT(mopub->takeLog(), ElementsAre("banner"));
}

TEST_F(QVBannerTest, EachNetworkIsAskedInTurnWhenOneFails) {
  mopub->has = vmax->has = Stock::kNothing;
  receiveBanners();
  QVAds->showBanner();
  advance(1000);
  EXPECT_THAT(mopub->takeLog(), ElementsAre("banner", "banner"));
  EXPECT_THAT(vmax->takeLog(), ElementsAre("banner"));
}

TEST_F(QVBannerTest, ANetworkWithoutAnAnswerGivesWayAndItsLateBannerIsNotSeen) {
  mopub->has = Stock::kSilence;
  receiveBanners("0");
  QVAds->showBanner();
  advance(15'100);
  EXPECT_TRUE(vmax->isBannerShown);
  mopub->isBannerShown = true;
  mopub->answerBanner(true);
  EXPECT_FALSE(mopub->isBannerShown);
  EXPECT_THAT(takePrinted(), HasSubstr("Somehow reached an unreachable state (late response)"));
  mopub->answerBanner(false);
  advance(100);
  EXPECT_TRUE(vmax->isBannerShown);
}

TEST_F(QVBannerTest, ARequestDuringALoadWaitsForItsEnd) {
  for (const bool isLoaded : {true, false}) {
    mopub->has = Stock::kSilence;
    receiveBanners();
    QVAds->showBanner();
    QVAds->hideBanner();
    QVAds->showBanner();
    EXPECT_THAT(mopub->takeLog(), ElementsAre("banner"));
    mopub->has = Stock::kAds;
    mopub->answerBanner(isLoaded);
    advance(100);
    EXPECT_THAT(mopub->takeLog(), ElementsAre("banner"));
    EXPECT_TRUE(mopub->isBannerShown);
    startAgain();
  }
}

TEST_F(QVBannerTest, HiddenDuringALoadItStaysHidden) {
  mopub->has = Stock::kSilence;
  receiveBanners();
  QVAds->showBanner();
  QVAds->hideBanner();
  mopub->isBannerShown = true;
  mopub->answerBanner(true);
  EXPECT_FALSE(mopub->isBannerShown);

  QVAds->showBanner();
  mopub->answerBanner(false);
  QVAds->hideBanner();
  advance(100);
  EXPECT_THAT(vmax->takeLog(), IsEmpty()) << "nobody wants another one";
}

}  // namespace
