#include "QVAnalytics.h"

#include <gmock/gmock.h>

#include "EventAnalytics.h"
#include "Http.h"
#include "LibraryModules.h"
#include "PlugIns.h"
#include "QVConfiguration.h"
#include "QVSettings.h"
#include "QVUtil.h"
#include "TestApplication.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr char kAddress[] = "https://example.com/rates.json";
constexpr double kDay = 24 * 3600;

const QVAnalyticsConfig kAllAccounts = {
    .flurry = {{Store::kGoogle, "LOGKEY"}}, .propertyId = {{Store::kGoogle, "PROPERTY"}}, .url = kAddress};

/// A phone whose native tracker and event log write down what they get.
struct QVAnalyticsTest : TestApplication {
  QVAnalyticsTest() { begin(); }

  struct Build {
    bool hasTracker = true, debug = false;
    const char* machine = "android";
    StoreFlags store = {.google = true};
  };
  void begin() { begin({}); }
  void begin(const Build& build) {
    ApplicationSettings settings = testSettings();
    settings.facts = SystemFacts::ofMachine(build.machine);
    restart(std::move(settings));
    addLibraryModules();
    app().modules.add("configQV", [=] { return Value(LibraryConfiguration{.debug = build.debug}); });
    app().modules.add("QVStore", [=] { return Value(build.store); });
    if (build.hasTracker) app().plugIns.add("QVNGoogleAnalytics", nativeTracker());
    app().analytics.init.replace([this](const std::string& key) { hits.push_back("init " + key); });
    app().analytics.log.replace([this](const std::string& name, const Record&) { hits.push_back("log " + name); });
    app().http.fake = [this](const HttpRequest& request) {
      requests.push_back(request.url);
      return std::optional(HttpReply{.isError = document.empty(), .status = 200, .response = document});
    };
  }
  void load(const QVAnalyticsConfig& configuration) {
    app().modules.add("QVConfig.QVAnalyticsConfig", [=] { return Value(configuration); });
    QVAnalytics.load();
    advance(50);
  }

  Record nativeTracker() {
    Record plugIn;
    for (const char* operation : {"newTracker", "setScreenName", "sendViewHit", "sendSocialHit", "sendTimingHit",
                                  "sendEventHit", "sendPurchaseHit", "sendErrorHit", "setSampleRate"}) {
      plugIn.set(operation, Callable([this, operation](Arguments given) {
                   std::string line = operation;
                   for (const Value& value : given) line += "|" + value.toText();
                   hits.push_back(line);
                 }));
    }
    return plugIn;
  }
  /// What was sent since the last call.
  std::vector<std::string> takeHits() { return std::exchange(hits, {}); }

  std::vector<std::string> hits, requests;
  std::string document;  ///< that the server gives; empty is a failure
};

TEST_F(QVAnalyticsTest, EachKindOfHitReachesTheTracker) {
  load(kAllAccounts);
  takeHits();
  QVAnalytics->sendEventHit({.category = "QV-General", .action = "Rating", .label = "Later"});
  QVAnalytics->sendSocialHit({.network = "Facebook", .action = "share"});
  QVAnalytics->sendTimingHit({.category = "load", .value = 12.5, .name = "map"});
  QVServiceHooks->sendEventHit({.category = "QV-Product", .action = "coins", .value = 3});
  QVServiceHooks->sendPurchaseHit({.productId = "pack", .price = 0.99, .currencyCode = "EUR"});
  reportFailure("no %s", "file");
  QVAnalytics->logEvent("quitLevel", {{"level", 5}});
  EXPECT_THAT(takeHits(), ElementsAre("sendEventHit|QV-General|Rating|Later|nil", "sendSocialHit|Facebook|share|nil",
                                      "sendEventHit|QV-Social|Facebook|share|nil", "sendTimingHit|load|12.5|map|nil",
                                      "sendEventHit|QV-Product|coins|nil|3", "sendPurchaseHit|pack|0.99|EUR",
                                      "sendErrorHit|no file", "log quitLevel"));
}

TEST_F(QVAnalyticsTest, ErrorsAreCountedAndShownWhereNobodyCountsThem) {
  const auto fail = [] { throw Error("broken"); };
  load({});
  takeHits();
  takePrinted();
  app().guard(fail);
  safeCall(fail);
  EXPECT_THAT(takeHits(), ElementsAre("sendErrorHit|broken", "sendErrorHit|(safecall) broken"));
  EXPECT_EQ(takePrinted(), "");

  begin({.hasTracker = false});
  load({});
  EXPECT_THAT(takePrinted(), HasSubstr("Engine Enterprise: QVNGoogleAnalytics missing.\n"));
  app().guard(fail);
  EXPECT_THAT(takePrinted(), HasSubstr("broken"));
  reportFailure("not saved");
  EXPECT_EQ(takePrinted(), "not saved\n");
  EXPECT_FALSE(QVAnalytics->isDryRunEnabled());
}

// --- accounts ------------------------------------------------------------------------------------------------------

TEST_F(QVAnalyticsTest, OnlyConfiguredAccountsAreUsed) {
  constexpr char kNoTracker[] = "QVAnalytics:: WARNING :: Analytics configuration not found\n";
  struct Case {
    QVAnalyticsConfig configuration;
    std::vector<std::string> used;
    std::string printed;
    const char* machine = "android";
  };
  const Case cases[] = {
      {kAllAccounts, {"newTracker|PROPERTY", "init LOGKEY", "log event"}, ""},
      {{},
       {},
       std::string(kNoTracker) + "QVAnalytics :: Warning :: No flurry configuration found, loading empty module\n"},
      {{.flurry = {{Store::kGoogle, ""}, {Store::kApple, "OTHER"}}, .propertyId = {{Store::kApple, "OTHER"}}},
       {"log event"},
       "QVAnalytics:: WARNING :: Missing GA id for store 'google'\n"
       "QVAnalytics:: WARNING :: Missing flurry id for store 'google'\n"},
      {{.flurry = {{Store::kGoogle, "LOGKEY"}}}, {"log event"}, kNoTracker, "windowsphone"},
  };
  for (const Case& given : cases) {
    begin({.machine = given.machine});
    takeHits();
    QVSettings.load();
    takePrinted();
    app().modules.add("QVConfig.QVAnalyticsConfig", [=] { return Value(given.configuration); });
    QVAnalytics->logEvent("event", {});
    EXPECT_EQ(takeHits(), given.used);
    EXPECT_EQ(takePrinted(), given.printed);
  }
  EXPECT_THAT(requests, ElementsAre(kAddress));  // the first case's
}

TEST_F(QVAnalyticsTest, DebugBuildsShowHits) {
  document = R"({"scriptSampleRate": 0})";
  begin({.debug = true});
  load(kAllAccounts);
  const std::string start = takePrinted();
  EXPECT_THAT(start, HasSubstr("QVAnalytics :: debug :: Creating new tracker with id: PROPERTY\n"));
  EXPECT_THAT(start, HasSubstr("QVAnalytics :: debug :: Setting sample rate to 100\n"));
  QVAnalytics->sendEventHit({.category = "a", .action = "b", .value = 5});
  EXPECT_EQ(takePrinted(), "QVAnalytics :: debug :: Sending event hit - a b  5\n");
}

// --- the share of devices that send hits ---------------------------------------------------------------------------

TEST_F(QVAnalyticsTest, RatesComeFromTheDocument) {
  struct Case {
    const char* document;
    double trackerRate;
    bool isCollecting;
  };
  const Case cases[] = {
      {R"({"nativeSampleRate": 20, "sampleRate": 30, "scriptSampleRate": 100})", 20, true},
      {R"({"nativeSampleRate": {"android": 40, "iOS": 50}, "scriptSampleRate": {"android": -1, "iOS": 100}})", 40,
       false},
      {R"({"nativeSampleRate": {"iOS": 50}, "sampleRate": 30})", 30, true},
      {R"({"nativeSampleRate": "20", "sampleRate": true, "scriptSampleRate": "-1"})", 100, true},
  };
  for (const Case& given : cases) {
    document = given.document;
    begin();
    load(kAllAccounts);
    EXPECT_THAT(takeHits(), testing::Contains("setSampleRate|" + numberText(given.trackerRate))) << given.document;
    QVAnalytics->sendEventHit({});
    EXPECT_EQ(!takeHits().empty(), given.isCollecting) << given.document;
  }
}

TEST_F(QVAnalyticsTest, DeviceStaysInItsShareUntilTheRateChanges) {
  const auto isCollecting = [&](const char* rates, const Value& sample) {
    document = rates;
    begin();
    QVSettings->write("QVCurrentScriptSampleRate", sample);
    load(kAllAccounts);
    takeHits();
    QVAnalytics->sendEventHit({});
    return !takeHits().empty();
  };
  constexpr char kNobody[] = R"({"scriptSampleRate": -1})", kEverybody[] = R"({"scriptSampleRate": 100})";
  EXPECT_TRUE(isCollecting(kNobody, Record{{"rate", -1}, {"collecting", true}}));
  EXPECT_FALSE(isCollecting(kEverybody, Record{{"rate", 100}, {"collecting", false}}));
  EXPECT_TRUE(isCollecting(kEverybody, Record{{"rate", 50}, {"collecting", false}}));
  EXPECT_EQ(QVSettings->read("QVCurrentScriptSampleRate")["rate"], Value(100));
  EXPECT_FALSE(isCollecting(kNobody, Record{{"rate", -1}, {"collecting", "yes"}}));
  EXPECT_FALSE(isCollecting(kNobody, "damaged"));
}

TEST_F(QVAnalyticsTest, WithoutTheDocumentAllDevicesSend) {
  for (const char* given : {"", "<html>"}) {
    document = given;
    begin();
    load(kAllAccounts);
    constexpr char kFailed[] = "QVAnalytics :: Error ::  Download of analytics information failed\n";
    EXPECT_EQ(takePrinted().find(kFailed) != std::string::npos, document.empty());
    takeHits();
    QVAnalytics->sendViewHit();
    EXPECT_THAT(takeHits(), ElementsAre("sendViewHit"));
  }
}

TEST_F(QVAnalyticsTest, DeviceOutsideTheShareStillReportsWhatMatters) {
  document = R"({"scriptSampleRate": -1})";
  begin();
  load(kAllAccounts);
  takeHits();
  QVAnalytics->sendSocialHit({});
  QVAnalytics->sendTimingHit({});
  QVAnalytics->sendMultipleHits({{}, {}});
  QVAnalytics->sendSegmentedValueHit("a", "b", {10}, 5);
  EXPECT_THAT(takeHits(), IsEmpty());
  QVAnalytics->setScreenName("Map");
  QVAnalytics->sendErrorHit("bad");
  QVAnalytics->sendPurchaseHit({.productId = "pack"});
  QVAnalytics->logEvent("event", {});
  EXPECT_THAT(takeHits(), ElementsAre("setScreenName|Map", "sendErrorHit|bad", "sendPurchaseHit|pack|0|", "log event"));
}

// --- how the game was opened ---------------------------------------------------------------------------------------

struct Openings : QVAnalyticsTest {
  Openings() {
    load(kAllAccounts);
    takeHits();
  }
  void notify(const char* type, const Record& custom = {}) {
    NotificationEvent event(type);
    event.custom = custom;
    app().events.dispatch(event);
  }
  void open(const std::string& url) {
    SystemEvent event("open", url);
    app().events.dispatch(event);
  }
};

TEST_F(Openings, ByNotificationTellTheDaysSinceTheFirstClosing) {
  notify("local", {{"pretty", "Gifts"}});
  notify("local");
  notify("remote");
  notify("remoteRegistration");
  EXPECT_THAT(takeHits(), ElementsAre("sendEventHit|QV-Notifications|Opened app via : Gifts|nil|nil",
                                      "sendEventHit|QV-Notifications|Opened app via : Unknown|nil|nil",
                                      "sendEventHit|QV-Notifications|Opened app via : Push Notification|nil|nil"));
  app().suspend();
  app().clock.moveWall(3 * kDay);
  app().resume();
  app().suspend();
  app().clock.moveWall(kDay / 4);
  app().resume();
  open("");
  notify("remote");
  advance(150);
  notify("remote");
  EXPECT_THAT(takeHits(),
              ElementsAre("sendEventHit|QV-Notifications|Opened app via : Push Notification|Days Away: 03|nil",
                          "sendEventHit|QV-Notifications|Opened app via : Push Notification|nil|nil"));
}

TEST_F(Openings, ByAnotherGameTellItsName) {
  const std::pair<const char*, const char*> cases[] = {
      {"game://open/it;%7B%22contents%22%3A%7B%22data%22%3A%7B%22appName%22%3A%22Other%22%7D%7D%7D?x=1;2", "Other"},
      {"game://open/it;%7B%22contents%22%3A5%7D", "Unknown"},
      {"game://open/it;damaged", "Unknown"},
      {"game://open/it?x=1;2", nullptr},
  };
  for (const auto& [url, name] : cases) {
    open(url);
    const auto sent = takeHits();
    if (name) {
      EXPECT_THAT(sent,
                  ElementsAre(std::string("sendEventHit|QV-Cross Promotion|Opened app via : ") + name + "|nil|nil"));
    } else {
      EXPECT_THAT(sent, IsEmpty());
    }
  }
}

// --- screens and segments ------------------------------------------------------------------------------------------

TEST_F(QVAnalyticsTest, ScreensLieOverEachOther) {
  load({});
  for (const char* screen : {"A", "B", "C"}) QVAnalytics->pushScreenName(screen);
  takeHits();
  QVAnalytics->popScreenName("B");
  EXPECT_THAT(takeHits(), IsEmpty());
  QVAnalytics->popScreenName("C");
  EXPECT_THAT(takeHits(), ElementsAre("setScreenName|A", "sendViewHit"));
  takePrinted();
  QVAnalytics->popScreenName("X");
  EXPECT_EQ(takePrinted(), "WARNING : QVAnalytics : popScreenName - could not find stacked screenName X.\n");
  QVAnalytics->popScreenName("A");
  EXPECT_THAT(takeHits(), IsEmpty());

  QVAnalytics->setGameLevel(7);
  QVAnalytics->setGameLevel(2, 5);
  EXPECT_THAT(takeHits(), ElementsAre("setScreenName|GameLevel-Level7", "sendViewHit",
                                      "setScreenName|GameLevel-Pack2-Level5", "sendViewHit"));
}

TEST_F(QVAnalyticsTest, ValuesAreCountedBySegment) {
  load({});
  EXPECT_THAT(Analytics::buildSegments(2.5, 8), ElementsAre(2.5, 5, 7.5));
  EXPECT_THAT(Analytics::buildSegments(10, 9), IsEmpty());
  const std::pair<double, const char*> cases[] = {{5, "<10"},    {10, "10~20"}, {19, "10~20"},
                                                  {25, "20~30"}, {30, ">30"},   {99, ">30"}};
  for (const auto& [value, label] : cases) {
    takeHits();
    QVAnalytics->sendSegmentedValueHit("a", "b", Analytics::buildSegments(10, 30), value);
    EXPECT_THAT(takeHits(), ElementsAre(std::string("sendEventHit|a|b|") + label + "|" + numberText(value)));
  }
}

}  // namespace
