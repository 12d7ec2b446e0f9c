#include "QVGAWrapper.h"

#include "HostTest.h"
#include "PlugIns.h"
#include "QVGoogleAnalytics.h"
#include "Random.h"

namespace {

using testing::ElementsAre;

struct QVGAWrapperTest : HostTest {
  QVGAWrapperTest() {
    app().modules.bind("QVStore", StoreFlags{.microsoft = true});
    Record client;
    for (const char* hit : {"start", "sendView", "sendEvent", "sendException"}) {
      client.set(hit, [this, hit](Value first) {
        hits.push_back(std::string(hit) + " " + (first.isRecord() ? first["clientId"].get("") : first.get("")));
      });
    }
    app().plugIns.add("GoogleAnalyticsClient", client);
  }
  /// Whether a device that draws this number sends hits.
  bool isCollecting(double rate) {
    hits.clear();
    QVGoogleAnalytics->setSampleRate(rate);
    QVGoogleAnalytics->sendEventHit({.category = "Play"});
    return !hits.empty();
  }
  std::vector<std::string> hits;
};

TEST_F(QVGAWrapperTest, HitsGoToTheClientOfTheStore) {
  serve("WP8-getAnonId", "anonymous");
  QVGoogleAnalytics->newTracker("id");
  QVGoogleAnalytics->setScreenName("Home");
  QVGoogleAnalytics->setSampleRate(-1);
  QVGoogleAnalytics->setScreenName("Map");
  QVGoogleAnalytics->sendErrorHit("failed");
  EXPECT_THAT(hits, ElementsAre("start anonymous", "sendView Home", "sendException failed"));
}

TEST_F(QVGAWrapperTest, WhatWasDrawnForARateStays) {
  EXPECT_TRUE(isCollecting(100));
  put("CurrentSampleRate.json", R"({"rate": 50, "collecting": false})");
  for (int i = 0; i < 20; ++i) EXPECT_FALSE(isCollecting(50));
  EXPECT_TRUE(isCollecting(100));
  put("CurrentSampleRate.json", "{damaged");
  const bool isDrawn = isCollecting(50);
  for (int i = 0; i < 20; ++i) EXPECT_EQ(isCollecting(50), isDrawn);
}

}  // namespace
