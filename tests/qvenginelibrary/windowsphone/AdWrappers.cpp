#include "AdWrappers.h"

#include "Files.h"
#include "HostTest.h"
#include "Http.h"
#include "QVAds.h"
#include "QVNetworkLoader.h"
#include "WPHtmlInterstitial.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct HostAdsTest : HostTest {
  HostAdsTest() { configure("QVAdsConfig", QVAdsConfig{.smaatoPublisher = "7"}); }

  /// Notes what the network reports: + and - for banners, c for the end of an interstitial.
  void start(const Ref<AdNetwork>& network, const char* json) {
    for (const AdKind kind : {AdKind::kBanner, AdKind::kInterstitial}) {
      network->init(decodeJson(json)->get(Record()), {.kind = kind, .onClose = [this] { heard += 'c'; }});
    }
  }
  void showBanner(const Ref<AdNetwork>& network) {
    network->showBanner({}, [this](bool isLoaded) { heard += isLoaded ? '+' : '-'; });
  }
  AdNetwork::Answer keep() {
    return [this](const Ref<PreparedAd>& ad) { prepared = ad; };
  }

  std::string heard;
  Ref<PreparedAd> prepared;
};

TEST_F(HostAdsTest, EachNetworkSpeaksUnderItsName) {
  serve("WP8Smaato-callInit");
  serve("WP8Smaato-callCacheInterstitial");
  serve("WP8Smaato-callHasInterstitialReady", true);
  serve("WP8Smaato-callShowInterstitial");
  const auto smaato = QVNetworkLoader->getInstance("smaato");
  start(smaato, R"({"phoneBannerId": "123", "phoneInterstitialId": "456"})");
  smaato->prepareInterstitial("Home", keep());
  report("WP8Smaato-interstitialLoadedEvent", {{"success", true}});
  ASSERT_TRUE(prepared);
  EXPECT_TRUE(smaato->validateCache(prepared));
  smaato->displayInterstitial(prepared, "Home");
  report("WP8Smaato-didCloseEvent");
  showBanner(smaato);
  report("WP8Smaato-bannerLoadedEvent", {{"success", false}});
  EXPECT_EQ(heard, "c-");
  EXPECT_THAT(takeAsked(), ElementsAre(R"(WP8Smaato-callInit {"bannerId":123,"interstitialId":456,"publisherId":7})",
                                       "WP8Smaato-callCacheInterstitial", "WP8Smaato-callHasInterstitialReady",
                                       "WP8Smaato-callShowInterstitial"));
}

TEST_F(HostAdsTest, AdXIsThereSeveralTimes) {
  serve("WP8AdxFactory-new");
  serve("WPAdx-1-callShowBanner");
  serve("WPAdx-2-callShowBanner");
  const auto first = QVNetworkLoader->getInstance("adx-1"), second = QVNetworkLoader->getInstance("adx-2");
  EXPECT_THAT(takeAsked(), ElementsAre(R"(WP8AdxFactory-new {"instanceName":"WPAdx-1"})",
                                       R"(WP8AdxFactory-new {"instanceName":"WPAdx-2"})"));
  for (const auto& network : {first, second}) start(network, R"({"bannerId": "b", "interstitialId": "i"})");
  showBanner(second);
  EXPECT_THAT(takeAsked(), ElementsAre(testing::StartsWith(R"(WPAdx-2-callShowBanner {"onPhone":"phone","x":0,)")));
  report("WPAdx-1-bannerLoadedEvent", {{"success", true}});
  EXPECT_EQ(heard, "") << "nobody has asked the first";
  report("WPAdx-2-bannerLoadedEvent", {{"success", true}});
  EXPECT_EQ(heard, "+");
}

TEST_F(HostAdsTest, APageIsLoadedOnceAndShownOften) {
  int requests = 0;
  bool isThere = false;
  app().http.fake = [&](const HttpRequest&) {
    ++requests;
    return HttpReply{.status = 200, .response = isThere ? "<html>" : ""};
  };
  std::string file;
  app().events.addListener("WPShowWebView", [&](const HostEvent& event) { file = event.fields["file"].get(""); });
  const auto network = make<HtmlInterstitials>()->getInstance("../html-1");
  start(network, R"({"url": "https://ads.test"})");
  network->prepareInterstitial("Home", keep());
  advance(20);
  EXPECT_FALSE(prepared);
  isThere = true;
  network->prepareInterstitial("Home", keep());
  advance(20);
  ASSERT_TRUE(prepared);
  for (int i = 0; i < 2; ++i) {
    network->displayInterstitial(prepared, "Home");
    report("WP8-ClosedWebView-../html-1");
    report("WP8-ClosedWebView-../html-1");
    network->prepareInterstitial("Home", keep());
  }
  EXPECT_EQ(heard, "cc");
  EXPECT_EQ(requests, 2);
  EXPECT_EQ(file, app().files.path("..%2Fhtml-1.html", Directory::kTemporary));
}

}  // namespace
