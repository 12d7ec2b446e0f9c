#include "AdsTest.h"
#include "Keys.h"
#include "QVBackKeyListeners.h"
#include "Touches.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

constexpr char kDebugDocument[] = R"({"configs": {"debug": true}, "networks": [{"name": "mopub", "type": ["banner",
  "interstitial"], "enabled": true, "weight": 1}], "types": {"interstitials": {"Home": {}}}})";

struct DummyNetworksTest : AdsTest {
  DummyNetworksTest() {
    configQV->debug = true;
    receive(kDebugDocument);
    advance(2600);
  }
  static std::string tree() { return app().stage.describe(); }
  void tap(Point place) {
    app().touches.feed(TouchPhase::kBegan, place);
    app().touches.feed(TouchPhase::kEnded, place);
    advance(50);
  }
  static constexpr Point kCross{300, 20}, kMiddle{160, 300};
};

TEST_F(DummyNetworksTest, StandInForAllNetworksOfADebugBuild) {
  EXPECT_THAT(takePrinted(), HasSubstr("QVAds :: Warning ::  Using Dummy Ads !!!"));
  EXPECT_THAT(mopub->log, testing::IsEmpty());
  QVAds->setBannerPosition(160, 480);
  QVAds->setBannerAnchorPoint(Adverts::bottomCenter);
  QVAds->showBanner();
  EXPECT_THAT(tree(), HasSubstr("Dummy Banner Ad"));
  app().draw();
  EXPECT_TRUE(QVAds->showInterstitial("Home"));
  EXPECT_THAT(tree(), HasSubstr("Dummy Interstitial Ad"));
  EXPECT_THAT(tree(), Not(HasSubstr("Dummy Banner Ad")));
  app().draw();
  tap(kMiddle);
  EXPECT_TRUE(QVInterstitial->isOnScreen()) << "in the simulator a tap beside the cross does nothing";
  tap(kCross);
  EXPECT_FALSE(QVInterstitial->isOnScreen());
  EXPECT_THAT(tree(), Not(HasSubstr("Dummy")));

  advance(2600);
  EXPECT_TRUE(QVAds->showInterstitial("Home"));
  app().keys.press("back");
  EXPECT_FALSE(QVInterstitial->isOnScreen());
  EXPECT_THAT(tree(), Not(HasSubstr("Dummy")));
}

TEST_F(DummyNetworksTest, ARewardIsEarnedInFiveSeconds) {
  std::vector<bool> rewards;
  for (const double time : {4900, 5100}) {
    ASSERT_TRUE(QVAds->hasIncentivizedOfferAvailable());
    QVAds->showIncentivizedOffer([&](bool isEarned) { rewards.push_back(isEarned); },
                                 kQVAdsIncentivizedInterstitialType);
    advance(time);
    app().draw();
    tap(kCross);
    advance(2100);
  }
  EXPECT_THAT(rewards, ElementsAre(false, true));
}

}  // namespace
