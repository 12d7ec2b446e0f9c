#include "AdsTest.h"
#include "Json.h"
#include "Keys.h"
#include "QVAds.h"
#include "QVBackKeyListeners.h"
#include "QVNetworkLoader.h"
#include "QVNotification.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// Networks as they are, over fake plug-ins.
struct PlugInNetworksTest : TestApplication {
  PlugInNetworksTest() { start("android"); }

  void start(const char* machine) {
    ApplicationSettings settings = testSettings();
    settings.facts = SystemFacts::ofMachine(machine);
    restart(settings);
    addLibraryModules();
    app().modules.add("QVConfig.QVAdsConfig", [] { return Value(QVAdsConfig{.smaatoPublisher = "7"}); });
  }

  static Record params(const std::string& json) { return decodeJson(json)->get(Record()); }
  Ref<AdNetwork> load(const std::string& name, const std::string& json, AdKind kind = AdKind::kInterstitial) {
    const auto network = QVNetworkLoader->getInstance(name);
    network->init(params(json), {.kind = kind,
                                 .onClose = [this] { ++closed; },
                                 .onFail = [this] { ++failed; },
                                 .onInvalidate = [this, kind] { invalidated += nameOf(kind)[1]; }});
    return network;
  }
  /// Writes down the answers: + for an advert, - for none.
  AdNetwork::Answer note(const std::string& asker = {}) {
    return [this, asker](const Ref<PreparedAd>& ad) {
      answers += asker + (ad ? "+" : "-");
      if (ad) prepared = ad;
    };
  }
  std::string takeAnswers() { return std::exchange(answers, {}); }

  int closed = 0, failed = 0;
  std::string invalidated, answers;
  Ref<PreparedAd> prepared;
};

// --- what the nine of the table tell their plug-ins ------------------------------------------------------------------

TEST_F(PlugInNetworksTest, EachPlugInIsToldWhatItNeeds) {
  constexpr char kAll[] = R"({"appId": "app", "devId": "dev", "bannerId": "b", "interstitialId": "i", "phoneBannerId":
    "pb", "phoneInterstitialId": "pi", "tabletBannerId": "tb", "tabletInterstitialId": "ti", "autorefresh": true})";
  const struct {
    const char *machine, *name, *plugIn, *init, *banner;  // bottom centre at (160, 480); the screen begins at -44
  } kCases[] = {
      {"iphone", "amazon", "QVNAmazonAds", "init app", "showBanner 0 430 true smallBanner"},
      {"iphone", "inmobi", "QVNInMobi", "init app", "showBanner 0 474 phone"},
      {"iphone", "mmedia", "QVNMMedia", "init b i", "showBanner 0 474 true smallBanner"},
      {"iphone", "mopub", "QVNMoPub", "init pi 99", "showBanner 0 474 pb true"},
      {"iphone", "smaato", "QVNSmaato", "init 7 pb pi", "showBanner 0 474 true"},
      {"iphone", "startapp", "QVNStartApp", "init dev app", "showBanner 0 474 smallPortrait"},
      {"iphone", "vmax", "QVNVmax", "init b i", "showBanner 0 474"},
      {"ipad", "inmobi", "QVNInMobi", "init app", " smallBanner"},
      {"ipad", "mopub", "QVNMoPub", "init ti 99", " tb false"},
      {"ipad", "startapp", "QVNStartApp", "init dev app", " largePortrait"},
  };
  for (const auto& [machine, name, plugInName, init, banner] : kCases) {
    SCOPED_TRACE(std::string(name) + " on " + machine);
    start(machine);
    configQV->appstoreID = "99";
    FakePlugIn plugIn(plugInName, {"init", "setAutorefresh", "registerBannerLoadedCallback", "showBanner"});
    const auto network = load(name, kAll, AdKind::kBanner);
    EXPECT_THAT(plugIn.takeLog(), ElementsAre(init, "setAutorefresh true"));
    std::string loaded;
    network->showBanner({.x = 160, .y = 480, .anchorPoint = Adverts::bottomCenter},
                        [&](bool isLoaded) { loaded += isLoaded ? "+" : "-"; });
    EXPECT_THAT(plugIn.takeLog(), ElementsAre(HasSubstr(banner)));
    plugIn.report("BannerLoaded", true);
    EXPECT_EQ(loaded, "+");
  }
}

TEST_F(PlugInNetworksTest, WithoutPlugInOrSettingsThereIsNothing) {
  for (const char* name : {"adx", "amazon", "inmobi", "mmedia", "mopub", "smaato", "startapp", "vmax", "mobilecore",
                           "adcolony", "applovin", "vungle", "chartboost", "playhaven", "leadbolt"}) {
    SCOPED_TRACE(name);
    const auto network = load(name, R"({"bannerId": 1, "phoneBannerId": 1, "appId": 1, "appSignature": 1, "appToken": 1,
      "appSecret": 1})");
    EXPECT_THAT(takePrinted(), HasSubstr(" missing."));
    EXPECT_FALSE(network->isAvailable());
    network->prepareInterstitial("Home", note());
    advance(20);
    EXPECT_EQ(takeAnswers(), "-");
    network->displayInterstitial(make<PreparedAd>("Home"), "Home");
    EXPECT_TRUE(network->validateCache(make<PreparedAd>("Home")));
  }
  start("ipad");
  for (const char* name : {"adx", "mmedia", "mopub", "smaato", "vungle", "chartboost", "playhaven"}) {
    EXPECT_THROW(load(name, "{}"), Error) << name;
  }
  const FakePlugIn inmobi("QVNInMobi", {"init"});
  EXPECT_THROW(load("inmobi", "{}"), Error);
  EXPECT_THROW(load("inmobi", R"({"appId": 1, "tabletBannerSize": "enormous"})"), Error);
  const FakePlugIn startApp("QVNStartApp", {"init"});
  EXPECT_NO_THROW(load("startapp", R"({"devId": 1, "appId": 1, "tabletBannerSize": ""})")) << "a size like any other";
}

TEST_F(PlugInNetworksTest, EachUseOfAdXHasAPlugInOfItsOwn) {
  FakePlugIn first("one", {"init", "cacheInterstitial"}), second("two", {"init", "cacheInterstitial"});
  Record factory;
  factory.set("new", Callable([numMade = 0]() mutable { return numMade++ == 0 ? "one" : "two"; }));
  app().plugIns.add("QVNAdXFactory", factory);
  load("adx-1", R"({"interstitialId": "a"})")->prepareInterstitial("Home", note());
  load("adx-2", R"({"interstitialId": "b"})");
  EXPECT_THAT(first.takeLog(), ElementsAre("init nil a", "cacheInterstitial"));
  EXPECT_THAT(second.takeLog(), ElementsAre("init nil b"));
}

// --- interstitials ---------------------------------------------------------------------------------------------------

TEST_F(PlugInNetworksTest, OneAdvertIsKeptAndTheLastAskerHearsOfIt) {
  FakePlugIn plugIn("QVNVmax", {"registerInterstitialLoadedCallback", "cacheInterstitial", "showInterstitial",
                                "hasInterstitialReady"});
  const auto network = load("vmax", "{}");
  network->prepareInterstitial("Home", note("a"));
  network->prepareInterstitial("Home", note("b"));
  plugIn.report("InterstitialLoaded", true);
  EXPECT_EQ(takeAnswers(), "b+");
  const Ref<PreparedAd> old = prepared;
  network->prepareInterstitial("Map", note("c"));
  EXPECT_EQ(takeAnswers(), "c+");
  plugIn.report("InterstitialLoaded", true);
  plugIn.takeLog();
  network->displayInterstitial(old, "Home");
  EXPECT_THAT(plugIn.takeLog(), IsEmpty()) << "a newer one has taken its place";
  network->displayInterstitial(prepared, "Home");
  EXPECT_THAT(plugIn.takeLog(), ElementsAre("showInterstitial"));
  EXPECT_FALSE(network->getPreparedInterstitial("Home"));
  plugIn.report("InterstitialLoaded", true);
  EXPECT_FALSE(network->validateCache(prepared));
  EXPECT_FALSE(network->getPreparedInterstitial("Home"));
}

TEST_F(PlugInNetworksTest, LocationsAreLoadedEachForItself) {
  FakePlugIn plugIn("QVNPlayhaven", {"registerInterstitialLoadedCallback", "cacheInterstitial", "showInterstitial"});
  const auto network = load("playhaven", R"({"appToken": 1, "appSecret": 1})");
  network->prepareInterstitial("HomeScreen", note("h"));
  network->prepareInterstitial("MapScreen", note("m"));
  EXPECT_THAT(plugIn.takeLog(), ElementsAre("cacheInterstitial homescreen", "cacheInterstitial mapscreen"));
  plugIn.report("InterstitialLoaded", true, "homescreen");
  EXPECT_EQ(takeAnswers(), "m+");
  EXPECT_EQ(prepared->screen, "HomeScreen");
  plugIn.report("InterstitialLoaded", false);
  EXPECT_EQ(takeAnswers(), "m-");
  network->displayInterstitial(prepared, "HomeScreen");
  EXPECT_THAT(plugIn.takeLog(), ElementsAre("showInterstitial homescreen"));
}

// --- what covers the screen ------------------------------------------------------------------------------------------

constexpr std::initializer_list<const char*> kVideoOperations = {"init",
                                                                 "registerVideoCallbacks",
                                                                 "registerInterstitialLoadedCallback",
                                                                 "registerInterstitialClosedCallback",
                                                                 "registerIncentivizedInterstitialLoadedCallback",
                                                                 "registerIncentivizedInterstitialClosedCallback",
                                                                 "cacheInterstitial",
                                                                 "hasInterstitialReady",
                                                                 "showInterstitial",
                                                                 "showIncentivizedInterstitial",
                                                                 "showMoreGames",
                                                                 "registerMoreGamesClosedCallback",
                                                                 "registerMoreGamesFailCallback",
                                                                 "backKeyPressed"};

struct CoverTest : PlugInNetworksTest {
  CoverTest() {
    QVNotification->register_(kQVAdsWillStartVideo, [this] { isSilent = true; });
    QVNotification->register_(kQVAdsDidStopVideo, [this] { isSilent = false; });
    QVBackKeyListeners->insertBackKeyListener(*app().stage.scenes, [this] { ++backKeys; });
  }
  /// Whether the back key leads to the game.
  bool isBackKeyFree() {
    advance(20);
    const int before = backKeys;
    app().keys.press("back");
    return backKeys > before;
  }
  bool isSilent = false;
  int backKeys = 0;
};

TEST_F(CoverTest, TheGameIsSilentWhileAVideoPlays) {
  FakePlugIn plugIn("QVNChartboost", kVideoOperations);
  load("chartboost", R"({"appId": 1, "appSignature": 1})");
  plugIn.report("Video");
  EXPECT_TRUE(isSilent);
  plugIn.report("VideoEnd");
  EXPECT_FALSE(isSilent);
}

TEST_F(CoverTest, TheBackKeyBelongsToTheAdvertWhileItShows) {
  const struct {
    const char *name, *plugIn, *params;
  } kCases[] = {{"chartboost", "QVNChartboost", R"({"appId": 1, "appSignature": 1})"},
                {"mobilecore", "QVNMobileCore", "{}"}};
  for (const auto& [name, plugInName, settings] : kCases) {
    SCOPED_TRACE(name);
    FakePlugIn plugIn(plugInName, kVideoOperations);
    const auto network = load(name, settings);
    network->prepareInterstitial("Home", note());
    plugIn.report("InterstitialLoaded", true, "Home");
    network->displayInterstitial(prepared, "Home");
    EXPECT_FALSE(isBackKeyFree());
    plugIn.report("InterstitialClosed");
    EXPECT_TRUE(isBackKeyFree());
  }
}

TEST_F(CoverTest, LeadboltTellsEverythingInEvents) {
  FakePlugIn plugIn("Leadbolt", {"startSession", "init", "loadModuleToCache", "loadModule"});
  const auto network = load("leadbolt", R"({"apiKey": "key"})");
  const Callable listener = *plugIn.last[0]["listener"].as<Callable>();
  const auto send = [&](const char* phase) { listener(Record{{"phase", phase}}); };
  const auto display = [&] {
    network->prepareInterstitial("Home", note());
    send("moduleCached");
    network->displayInterstitial(prepared, "Home");
  };
  network->prepareInterstitial("Home", note());
  send("moduleFailed");
  EXPECT_EQ(takeAnswers(), "-");
  EXPECT_EQ(closed, 0);

  display();
  send("moduleFailed");
  EXPECT_EQ(closed, 1) << "it could not be shown";
  EXPECT_TRUE(isBackKeyFree());

  display();
  send("moduleLoaded");
  EXPECT_FALSE(isBackKeyFree());
  send("moduleClosed");
  EXPECT_TRUE(isBackKeyFree());
  EXPECT_EQ(closed, 2);
}

TEST_F(CoverTest, OnlyFailuresOfAPageThatWasAskedForAreTold) {
  FakePlugIn plugIn("QVNChartboost", kVideoOperations);
  const auto network = load("chartboost", R"({"appId": 1, "appSignature": 1})", AdKind::kMoreGames);
  plugIn.report("MoreGamesFail");
  EXPECT_EQ(failed, 0);
  network->showMoreGames();
  EXPECT_FALSE(isBackKeyFree());
  plugIn.report("MoreGamesFail");
  EXPECT_EQ(failed, 1);
  EXPECT_TRUE(isBackKeyFree());
}

// --- videos ----------------------------------------------------------------------------------------------------------

TEST_F(CoverTest, TheRewardComesFromThePlugIn) {
  for (const char* name : {"applovin", "adcolony"}) {
    FakePlugIn plugIn(name == std::string("applovin") ? "QVNAppLovin" : "QVNAdcolony", kVideoOperations);
    const auto network = load(name, "{}", AdKind::kIncentivizedInterstitial);
    network->prepareIncentivizedInterstitial(note());
    plugIn.report("IncentivizedInterstitialLoaded", true);
    EXPECT_EQ(takeAnswers(), "+");
    std::string rewards;
    network->showIncentivizedInterstitial(prepared, [&](bool isEarned) { rewards += isEarned ? "+" : "-"; });
    plugIn.report("IncentivizedInterstitialClosed", true);
    EXPECT_EQ(rewards, "+");
  }
}

TEST_F(CoverTest, VungleLendsOneVideoToBothKinds) {
  FakePlugIn plugIn("QVNVungle", kVideoOperations);
  load("vungle", R"({"appId": 1})", AdKind::kIncentivizedInterstitial);
  const auto network = load("vungle", R"({"appId": 1})");
  plugIn.answers.set("hasInterstitialReady", true);
  network->prepareInterstitial("Home", note());
  advance(20);
  const Ref<PreparedAd> first = prepared;
  network->prepareIncentivizedInterstitial(note());
  advance(20);
  EXPECT_EQ(prepared, first);

  network->displayInterstitial(first, "Home");
  EXPECT_EQ(invalidated, "n") << "the other kind has lost it";
  std::string rewards;
  network->showIncentivizedInterstitial(first, [&](bool isEarned) { rewards += isEarned ? "+" : "-"; });
  advance(20);
  EXPECT_EQ(rewards, "-");
  network->displayInterstitial(first, "Home");
  EXPECT_EQ(closed, 1) << "nobody is to wait for its end";
}

}  // namespace
