#pragma once

#include <gmock/gmock.h>

#include "FakeAdNetworks.h"
#include "LibraryModules.h"
#include "QVCredits.h"
#include "QVInterstitial.h"
#include "TestApplication.h"

inline constexpr char kNoAds[] = "noAds";

/// The adverts of a game whose ads document the test writes.
struct AdsTest : TestApplication {
  AdsTest() { start(); }

  void start() {
    addLibraryModules();
    app().modules.bind("QVStore", StoreFlags{.google = true});
    app().modules.bind("QVConfig.QVAdsConfig", QVAdsConfig{.documents = {{Store::kGoogle, "http://ads/and.json"}},
                                                           .noAdsCredit = kNoAds,
                                                           .smaatoPublisher = "7",
                                                           .homePage = "http://home"});
    mopub = FakeAdNetwork::insteadOf("QVMoPub");
    vmax = FakeAdNetwork::insteadOf("QVVmax");
  }
  void startAgain() {
    mopub = vmax = nullptr;
    restart();
    start();
  }

  /// Answers the request for the document; without a text there is no answer.
  void receive(const std::optional<std::string>& document) {
    app().http.fake = [document](const HttpRequest&) {
      return document ? std::optional(HttpReply{.status = 200, .response = *document}) : std::nullopt;
    };
    QVAds.load();
    advance(50);
  }
  /// A document with both networks for interstitials, and these screens.
  void receiveScreens(const std::string& screens, const std::string& settings = "{}") {
    receive(R"({"configs": {"interstitial": )" + settings + R"(}, "networks": [
      {"name": "mopub", "type": ["interstitial"], "enabled": true, "weight": 1},
      {"name": "vmax", "type": ["interstitial"], "enabled": true, "interstitialBackfillPriority": 2}
      ], "types": {"interstitials": )" +
            screens + "}}");
  }

  Ref<FakeAdNetwork> mopub, vmax;
};
