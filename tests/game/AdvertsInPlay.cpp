#include <gmock/gmock.h>

#include "Constants.h"
#include "FakeAdNetworks.h"
#include "GameLevels.h"
#include "Places.h"
#include "PlayedLevel.h"
#include "QVCredits.h"
#include "QVInterstitial.h"
#include "QVSettings.h"
#include "SceneParams.h"

namespace {

using testing::Contains;
using testing::Not;

constexpr char kDocument[] = R"({"networks": [{"name": "mopub", "type": ["interstitial"], "enabled": true,
  "weight": 1}], "types": {"interstitials": {"HomeScreen": {}, "MapScreen": {}, "GameOverScreen": {}}}})";

/// A player who is far enough for adverts, and a network that has some.
struct AdvertsInPlay : PlayedLevel {
  AdvertsInPlay() { QVSettings->write(kLastLevelReached, 7); }

  void receiveDocument() {
    app().modules.bind("QVConfig.QVAdsConfig",
                       QVAdsConfig{.documents = {{Store::kGoogle, "http://ads"}}, .noAdsCredit = kCreditNoAds});
    app().http.fake = [](const HttpRequest&) { return HttpReply{.status = 200, .response = kDocument}; };
    QVAds->init();
    advance(100);
  }
  void goHome() { play("tap btSettings\nwait 600\ntap btBack\nwait 600\n"); }
  void advanceOnMap() {
    app().scenes.gotoScene(mapScreenScriptFile, {.time = 0, .params = Value(MapSceneParams{.shouldAnimate = true})});
    advance(100);
  }

  const Ref<FakeAdNetwork> mopub = FakeAdNetwork::insteadOf("QVMoPub");
};

TEST_F(AdvertsInPlay, ShowAtHomeAndAfterALevel) {
  receiveDocument();
  goHome();
  EXPECT_THAT(mopub->takeLog(), Contains("show HomeScreen"));
  mopub->closeInterstitial();
  advanceOnMap();
  EXPECT_THAT(mopub->takeLog(), Contains("show MapScreen"));
}

TEST_F(AdvertsInPlay, NeverShowToThoseWhoHavePaid) {
  receiveDocument();
  QVCredits->setCredits(kCreditNoAds, 100);
  goHome();
  advanceOnMap();
  EXPECT_THAT(mopub->takeLog(), Not(Contains(testing::StartsWith("show"))));
}

TEST_F(AdvertsInPlay, OneThatComesLateDoesNotCoverALevel) {
  mopub->has = FakeAdNetwork::Stock::kSilence;
  receiveDocument();
  goHome();
  app().scenes.gotoScene(gameScreenScriptFile, {.time = 800});
  advance(400);
  mopub->answer(make<PreparedAd>());
  advance(5000);
  EXPECT_EQ(screen(), gameScreenScriptFile);
  EXPECT_FALSE(QVInterstitial->isOnScreen());
}

}  // namespace
