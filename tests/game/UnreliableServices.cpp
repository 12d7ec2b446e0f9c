#include <gmock/gmock.h>

#include "Constants.h"
#include "DesktopPlugIns.h"
#include "FakeAdNetworks.h"
#include "FakeSocialNetwork.h"
#include "GameConfiguration.h"
#include "Keys.h"
#include "NativeInterface.h"
#include "QVFBConfig.h"
#include "QVInterstitial.h"
#include "QVPush.h"
#include "QVShare.h"
#include "QVShop.h"
#include "QVTagsManager.h"
#include "Random.h"
#include "StartedGame.h"

namespace {

constexpr char kAdsDocument[] = R"({"networks": [{"name": "chartboost", "type": ["interstitial",
  "incentivizedInterstitial"], "enabled": true, "weight": 1, "networkParams": {"appId": 1, "appSignature": 1}}],
  "types": {"interstitials": {"HomeScreen": {}, "MapScreen": {}}}})";

/// A phone with all that the game can be connected to: adverts, the social network, messages from afar, the store, and
/// the maker's tags. Each of them answers rightly, wrongly, late or never.
class UnreliableServices : public StartedGame {
 protected:
  UnreliableServices() {
    ApplicationSettings settings = testSettings();
    settings.facts = SystemFacts::ofMachine("android");
    restart(settings);
    connect();
    start();
    adverts.answers.set("hasInterstitialReady", true);
    QVNotification->register_(kNotificationDidBuy, [this](const Ref<Product>&) { ++purchases; });
    QVPush.load();
    QVNotification->register_(kQVAdsWillStartVideo, [this] { isSilent = true, ++videos; });
    QVNotification->register_(kQVAdsDidStopVideo, [this] { isSilent = false; });
    app().events.addListener("unhandledError",
                             [this](const UnhandledErrorEvent& error) { errors.push_back(error.errorMessage); });
  }

  bool happens(double chance) { return dice.real() < chance; }
  template <class T>
  T anyOf(std::initializer_list<T> choices) {
    return choices.begin()[dice.whole(0, std::ssize(choices) - 1)];
  }

  /// What players do that needs somebody else.
  void actSomehow() {
    switch (dice.whole(1, 10)) {
      case 1:
      case 2:
        shown += QVAds->showInterstitial(anyOf({"HomeScreen", "MapScreen"}));
        break;
      case 3:
        return QVAds->showIncentivizedOffer([] {}, kQVAdsIncentivizedInterstitialType);
      case 4:
      case 5:
        ++posts;
        return QVFB->postToWall({.requestParams = socialNetwork().shareInfo, .callback = [this] { ++answeredPosts; }});
      case 6:
        return QVFB->getUserFriends({});
      case 7:
        return QVShop->buy(QVProducts->getProduct(kProductCoinsPack1), {.isIAP = true});
      case 8:
        return QVShop->restore();
      case 9:
        return QVShare->share({.message = "Play"});
      default:
        QVTagsManager->getTableWithoutDefault("table");
    }
  }

  void serveSomehow() {
    for (const char* screen : {"HomeScreen", "MapScreen"}) {
      if (happens(0.5)) adverts.report("InterstitialLoaded", happens(0.5), screen);
    }
    if (happens(0.5)) adverts.report("IncentivizedInterstitialLoaded", happens(0.5));
    if (happens(0.5)) adverts.report("Video");
    if (happens(0.5)) adverts.report("InterstitialClosed");
    if (happens(0.5)) adverts.report("IncentivizedInterstitialClosed", happens(0.5));
    for (int i = 0; i < 4 && !social->questions.empty() && happens(0.7); ++i) {
      const bool isSession = social->questions.back().type == "session";
      social->answer({{"phase", isSession ? Value(anyOf({"login", "login", "loginFailed", "logout"})) : Value()},
                      {"isError", happens(0.3)},
                      {"response", anyOf({"", "{broken", R"({"data": []})", "x://success?post_id=1"})}});
    }
    if (happens(0.3)) sendPush();
    if (happens(0.5) && transactions) {
      (*transactions)(Record{{"transaction", Record{{"state", anyOf({"purchased", "failed", "cancelled", "consumed"})},
                                                    {"productIdentifier", anyOf({".coinpack1", "unknown"})},
                                                    {"isError", happens(0.5)}}}});
    }
  }

  void sendPush() {
    NotificationEvent event(anyOf({"remote", "remoteRegistration"}));
    event.alert = anyOf({"", "try it", "http://a.test"});
    event.token = anyOf({"", "token"});
    event.applicationState = anyOf({"active", "inactive"});
    app().events.dispatch(event);
  }

  /// Once the adverts have ended, whatever was asked is answered, and the player finds the game.
  void expectFreeGame() {
    while (app().native.alert()) app().native.answerAlert(static_cast<int>(dice.whole(0, 1))), advance(20);
    for (const char* end : {"VideoEnd", "InterstitialClosed", "IncentivizedInterstitialClosed"}) adverts.report(end);
    advance(1000, 100);
    while (app().native.alert()) app().native.answerAlert(0), advance(20);
    EXPECT_FALSE(isSilent);
    EXPECT_FALSE(QVInterstitial->isOnScreen());
    EXPECT_FALSE(app().native.isActivityIndicatorShown());
    EXPECT_THAT(app().stage.describe(), Not(testing::HasSubstr("touch locker")));
    app().keys.press("back");
    EXPECT_TRUE(app().native.alert()) << "the key asks whether to leave the game";
    app().native.answerAlert(0);
    advance(20);
    EXPECT_THAT(errors, testing::IsEmpty());
  }

  int shown = 0, videos = 0, posts = 0, answeredPosts = 0, purchases = 0;

 private:
  void connect() {
    app().http.fake = [this](const HttpRequest& request) -> std::optional<HttpReply> {
      if (request.url == "http://ads") return HttpReply{.status = 200, .response = kAdsDocument};
      return happens(0.5) ? std::optional(HttpReply{.isError = happens(0.5)}) : std::nullopt;
    };
    app().modules.bind("QVConfig.QVAdsConfig", QVAdsConfig{.documents = {{Store::kGoogle, "http://ads"}}});
    app().modules.bind("QVConfig.QVFBConfig", QVFBConfig{.appId = "game"});
    app().modules.bind("QVConfig.QVPushConfig",
                       QVPushConfig{.appKey = "key", .appSecret = "secret", .service = "https://push.test"});
    app().modules.bind("QVConfig.QVTagsManagerConfig", QVTagsManagerConfig{.googleId = "tags"});
    social = FakeSocialNetwork::install();
    app().plugIns.add("QVNChartboost", adverts.plugIn);
    app().plugIns.add(kBillingPlugIn, {{"init", [this](Callable listener) { transactions = listener; }},
                                       {"loadProducts", [this](Record identifiers, Callable answer) {
                                          if (happens(0.3)) return;
                                          Record products;
                                          for (const Value& identifier : identifiers.items()) {
                                            products.append(Record{{"productIdentifier", identifier}});
                                          }
                                          app().native.answerLater([=] { answer(Record{{"products", products}}); });
                                        }}});
    app().plugIns.add("QVNTagsManager",
                      {{"init", [] { return true; }}, {"getTable", [this] {
                                                         return anyOf<Value>({{}, 5, "{broken", "{}"});
                                                       }}});
  }

  Random dice;
  FakePlugIn adverts{
      "QVNChartboost",
      {"init", "registerVideoCallbacks", "registerInterstitialLoadedCallback", "registerInterstitialClosedCallback",
       "registerIncentivizedInterstitialLoadedCallback", "registerIncentivizedInterstitialClosedCallback",
       "cacheInterstitial", "hasInterstitialReady", "showInterstitial", "showIncentivizedInterstitial"}};
  Ref<FakeSocialNetwork> social;
  std::optional<Callable> transactions;
  bool isSilent = false;
  std::vector<std::string> errors;
};

TEST_F(UnreliableServices, LeaveNothingBehindAfterADay) {
  for (int minute = 0; minute < 24 * 60 && !HasFailure(); minute += 10) {
    SCOPED_TRACE(minute);
    for (int i = 0; i < 3; ++i) {
      actSomehow();
      advance(100);
      serveSomehow();
    }
    advance(600'000, 10000);
    expectFreeGame();
  }
  EXPECT_GT(shown, 20);
  EXPECT_GT(videos, 20);
  EXPECT_GT(posts, 20);
  EXPECT_GT(purchases, 5);
  EXPECT_EQ(answeredPosts, posts) << "each is answered once";
}

}  // namespace
