#include "QVAnalytics-v1.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "QVAnalytics.h"
#include "QVConfiguration.h"
#include "TestApplication.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

/// A phone whose event log writes down what it gets, and fails for events named "bad...".
struct AnalyticsV1Test : TestApplication {
  void begin(const char* machine, const StoreFlags& store, bool debug = false) {
    ApplicationSettings settings = testSettings();
    settings.facts = SystemFacts::ofMachine(machine);
    restart(std::move(settings));
    addLibraryModules();
    app().modules.add("configQV", [=] { return Value(LibraryConfiguration{.debug = debug}); });
    app().modules.add("QVStore", [=] { return Value(store); });
    app().modules.add("QVConfig.QVAnalyticsConfig", [] {
      return Value(QVAnalyticsConfig{.flurry = {{Store::kGoogle, "GOOGLEKEY"}, {Store::kAmazon, "AMAZONKEY"}}});
    });
    app().analytics.init.replace([this](const std::string& key) { events.push_back("init " + key); });
    app().analytics.log.replace([this](const std::string& name, const Record& parameters) {
      if (name.starts_with("bad")) throw Error("no room");
      events.push_back(name);
      for (const auto& [key, value] : parameters.entries()) events.back() += "|" + key.toText() + "=" + value.toText();
    });
    takePrinted();
    QVAnalytics_v1.load();
  }
  std::vector<std::string> takeEvents() { return std::exchange(events, {}); }

  std::vector<std::string> events;
};

TEST_F(AnalyticsV1Test, HitsAreNamedEvents) {
  begin("android", {.google = true});
  EXPECT_EQ(takePrinted(), "Using old analytics !!!\n");
  QVAnalytics_v1->sendEventHit({.category = "Twitter", .action = "QV-Send Tweet"});
  QVAnalytics_v1->sendEventHit({.category = "level", .action = "won", .value = 12});
  QVAnalytics_v1->sendSocialHit({.network = "Twitter", .action = "follow", .target = "us"});
  EXPECT_THAT(takeEvents(),
              ElementsAre("init GOOGLEKEY", "Twitter-QV-Send Tweet", "level-won-12", "Twitter-follow-us"));
}

TEST_F(AnalyticsV1Test, FailuresAreEventsToo) {
  begin("android", {.amazon = true});
  EXPECT_THAT(takeEvents(), ElementsAre("init AMAZONKEY"));
  app().guard([] { throw Error("broken"); });
  EXPECT_THAT(takeEvents(), ElementsAre(StartsWith("engineError|error=broken|stackTrace=")));
  EXPECT_THAT(takePrinted(), HasSubstr("Runtime error\nbroken"));  // it is not claimed
  app().analytics.log("bad luck", {{"level", 5}});                 // whoever logs it
  EXPECT_THAT(takeEvents(), ElementsAre("analyticsError|event=bad luck"));
}

TEST_F(AnalyticsV1Test, WhereNothingIsSent) {
  begin("android", {.google = true}, true);
  takePrinted();
  takeEvents();
  app().analytics.log("quitLevel", {{"level", 5}});
  EXPECT_THAT(takePrinted(), testing::AllOf(StartsWith("quitLevel\n"), HasSubstr("5")));
  EXPECT_THAT(takeEvents(), IsEmpty());

  begin("windowsphone", {.google = true});
  QVAnalytics_v1->sendEventHit({.category = "bad", .action = "luck"});
  EXPECT_THAT(takeEvents(), IsEmpty());
  EXPECT_THROW(app().analytics.log("bad luck", {}), Error);  // the system's own log is left as it is

  begin("android", {.microsoft = true});
  EXPECT_THAT(takeEvents(), IsEmpty());
}

}  // namespace
