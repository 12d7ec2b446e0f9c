#include "QVInterstitial.h"

#include "AdConstants.h"
#include "AdsTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using Stock = FakeAdNetwork::Stock;
using QVInterstitialTest = AdsTest;

constexpr char kHome[] = R"({"Home": {"initialLoadPriority": 1}})";
constexpr char kHomeOnRequest[] = R"({"Home": {"initialLoadPriority": -1}})";

TEST_F(QVInterstitialTest, ShowsWhatIsReadyAndGetsTheNextOneAfterwards) {
  receiveScreens(kHome);
  EXPECT_THAT(mopub->takeLog(), ElementsAre("prepare Home"));
  EXPECT_TRUE(QVAds->hasInterstitialReadyForScreen("Home"));
  EXPECT_TRUE(QVAds->showInterstitial("Home"));
  EXPECT_TRUE(QVInterstitial->isOnScreen());
  EXPECT_FALSE(QVAds->showInterstitial("Home"));
  advance(1000);
  EXPECT_THAT(mopub->takeLog(), ElementsAre("show Home")) << "nothing is loaded under an advert";
  mopub->closeInterstitial();
  advance(50);
  EXPECT_THAT(mopub->takeLog(), ElementsAre("prepare Home"));
}

TEST_F(QVInterstitialTest, ARequestWaitsForTheAdvertUnlessItIsIgnoredMeanwhile) {
  for (const bool isIgnored : {false, true}) {
    receiveScreens(kHomeOnRequest);
    mopub->has = Stock::kSilence;
    EXPECT_TRUE(QVAds->showInterstitial("Home"));
    advance(1000);
    if (isIgnored) QVAds->ignorePendingInterstitial();
    mopub->answer(make<PreparedAd>());
    advance(50);
    EXPECT_EQ(QVInterstitial->isOnScreen(), !isIgnored);
    startAgain();
  }
}

TEST_F(QVInterstitialTest, ASlowNetworkDoesNotHoldUpTheNext) {
  mopub->has = Stock::kSilence;
  receiveScreens(kHome);
  advance(4900);
  EXPECT_THAT(vmax->takeLog(), IsEmpty());
  advance(200);
  EXPECT_THAT(vmax->takeLog(), ElementsAre("prepare Home"));
  const Ref<PreparedAd> late = make<PreparedAd>();
  mopub->answer(late);
  EXPECT_EQ(QVAds->hasInterstitialReadyForScreen("Home"), late) << "it is the first in the order";
}

TEST_F(QVInterstitialTest, NetworksThatNeverAnswerAreGivenUp) {
  mopub->has = vmax->has = Stock::kSilence;
  receiveScreens(kHomeOnRequest);
  EXPECT_TRUE(QVAds->showInterstitial("Home"));
  advance(21'000);
  vmax->answer(make<PreparedAd>());
  EXPECT_FALSE(QVAds->hasInterstitialReadyForScreen("Home")) << "too late";
  mopub->has = Stock::kAds;
  EXPECT_TRUE(QVAds->showInterstitial("Home"));
  advance(50);
  EXPECT_TRUE(QVInterstitial->isOnScreen());
}

TEST_F(QVInterstitialTest, AnAdvertForAnotherScreenIsNoAnswer) {
  mopub->onlyScreen = "Map";
  receiveScreens(kHome);
  advance(1000);
  EXPECT_FALSE(QVAds->hasInterstitialReadyForScreen("Home"));
  advance(4200);
  EXPECT_TRUE(QVAds->hasInterstitialReadyForScreen("Home")) << "from the other network";
}

TEST_F(QVInterstitialTest, ChanceAndTimeLimitHowOftenTheyShow) {
  receiveScreens(R"({"Home": {}, "Free": {"ignoreCutOff": true}, "Never": {"prob": 0}})", R"({"cutOffTimer": 120})");
  const auto shows = [&](const char* screen) {
    const bool isShown = QVAds->showInterstitial(screen);
    if (isShown) mopub->closeInterstitial();
    advance(100);
    return isShown;
  };
  EXPECT_FALSE(shows("Never"));
  EXPECT_THAT(mopub->takeLog(), testing::Not(testing::Contains("prepare Never")));
  EXPECT_FALSE(shows("Home")) << "the request before counts, though nothing was shown";
  advance(121'000);
  EXPECT_TRUE(shows("Home"));
  EXPECT_FALSE(shows("Home"));
  EXPECT_TRUE(shows("Free"));

  int shown = 0;
  for (int i = 0; i < 300; ++i) {
    advance(121'000, 1000);
    shown += shows("NobodyKnowsIt");
  }
  EXPECT_NEAR(shown, 90, 30);
}

TEST_F(QVInterstitialTest, TheFirstRequestsAfterInstallationAreSkipped) {
  constexpr char kSkipTwo[] = R"({"showAfterCalls": 2})";
  receiveScreens(kHome, kSkipTwo);
  EXPECT_FALSE(QVAds->showInterstitial("Home"));
  startAgain();
  receiveScreens(kHome, kSkipTwo);
  EXPECT_FALSE(QVAds->showInterstitial("Home"));
  EXPECT_THAT(takePrinted(), HasSubstr("QVAds :: WARNING :: Still skipping calls"));
  EXPECT_TRUE(QVAds->showInterstitial("Home"));
}

TEST_F(QVInterstitialTest, ATimeAwayEndsWhatWasShownAndChecksWhatIsReady) {
  receiveScreens(R"({"Home": {}, "Map": {}})");
  int closed = 0;
  QVNotification->register_(kQVInterstitialClosedEvent, [&] { ++closed; });
  const auto leaveFor = [&](double seconds) {
    app().suspend();
    app().clock.moveWall(seconds);
    app().resume();
    advance(100);
  };
  EXPECT_TRUE(QVAds->showInterstitial("Home"));
  leaveFor(29);
  EXPECT_TRUE(QVInterstitial->isOnScreen());
  leaveFor(31);
  EXPECT_FALSE(QVInterstitial->isOnScreen());
  EXPECT_EQ(closed, 1);

  const Ref<PreparedAd> old = QVAds->hasInterstitialReadyForScreen("Map");
  mopub->isOutOfDate = true;
  leaveFor(8 * 3600);
  EXPECT_EQ(QVAds->hasInterstitialReadyForScreen("Map"), old);
  leaveFor(8 * 3600 + 1);
  EXPECT_TRUE(QVAds->hasInterstitialReadyForScreen("Map"));
  EXPECT_NE(QVAds->hasInterstitialReadyForScreen("Map"), old);
}

TEST_F(QVInterstitialTest, OneWhoseEndNobodyReportsBlocksTheOthersForFifteenSeconds) {
  receiveScreens(kHomeOnRequest);
  EXPECT_TRUE(QVAds->showInterstitial("Home"));
  advance(100);
  EXPECT_FALSE(QVAds->showInterstitial("Home"));
  advance(15'000);
  EXPECT_TRUE(QVAds->showInterstitial("Home"));
}

}  // namespace
