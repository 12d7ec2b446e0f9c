#include "QVAnalytics.h"

#include <algorithm>
#include <cmath>

#include "Clock.h"
#include "EventAnalytics.h"
#include "HitSample.h"
#include "Http.h"
#include "Json.h"
#include "PrintingTracker.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVGoogleAnalytics.h"
#include "QVSettings.h"
#include "QVTimer.h"
#include "QVURLSchemeHandler.h"

namespace {

constexpr char kSample[] = "QVCurrentScriptSampleRate";
constexpr char kLastClosedAppTime[] = "kLastClosedAppTime";  // seconds; the first closing since the last opening
constexpr double kAllDevices = 100;
constexpr double kOpeningTime = 100;  // until then, whoever counts the opening can tell how long the player was away
constexpr double kDay = 24 * 3600;
constexpr int kFirstErrorStatus = 400;

/// What is meant for the store of this build. If there is nothing, the console hears of it.
std::string ofThisStore(const std::map<Store, std::string>& values, const char* warning) {
  const auto store = QVConfigSelectorByStore->getCurrentStore();
  const auto found = store ? values.find(*store) : values.end();
  if (found != values.end() && !found->second.empty()) return found->second;
  app().console.print(formatText(warning, store ? nameOf(*store) : "nil"));
  return {};
}

void setUpEventLog(const QVAnalyticsConfig& configuration) {
  if (!platform->ios && !platform->android) return;
  if (configuration.flurry.empty()) {
    app().console.print("QVAnalytics :: Warning :: No flurry configuration found, loading empty module");
    app().analytics.log.replace([](const std::string&, const Record&) {});
    return;
  }
  const std::string key =
      ofThisStore(configuration.flurry, "QVAnalytics:: WARNING :: Missing flurry id for store '%s'");
  if (!key.empty()) app().analytics.init(key);
}

/// A rate is one number, or one for each store.
std::optional<double> rateIn(const Value& rate) {
  const auto byStore = rate.as<Record>();
  if (!byStore) return rate.as<double>();
  return QVConfigSelectorByStore->indexTable(*byStore, QVConfigSelectorByStore->defaultMappings.analytics).as<double>();
}

/// Whether this device belongs to the share that sends hits.
bool isInSample(double rate) {
  const Value kept = QVSettings->read(kSample);
  const Value sample = sampleFor(rate, kept);
  if (sample != kept) QVSettings->write(kSample, sample);
  return sample["collecting"].holds();
}

std::optional<double> lastClosedTime() { return QVSettings->read(kLastClosedAppTime).as<double>(); }

}  // namespace

// --- loading -------------------------------------------------------------------------------------------------------

Analytics::Analytics() {
  if (configQV->debug) {
    tracker = make<PrintingTracker>();
  } else {
    tracker = Ref<HitTracker>(&*QVGoogleAnalytics);
  }
  const auto configuration = gameConfiguration<QVAnalyticsConfig>("QVAnalyticsConfig").value_or(QVAnalyticsConfig());
  setUpTracker(configuration);
  app().events.addListener("unhandledError", *this, &Analytics::countError);
  setUpEventLog(configuration);
  serveLibrary();
}

void Analytics::setUpTracker(const QVAnalyticsConfig& configuration) {
  if (configuration.propertyId.empty()) {
    return app().console.print("QVAnalytics:: WARNING :: Analytics configuration not found");
  }
  const std::string id = ofThisStore(configuration.propertyId, "QVAnalytics:: WARNING :: Missing GA id for store '%s'");
  if (!id.empty()) tracker->newTracker(id);
  app().events.addListener("notification", *this, &Analytics::countOpening);
  app().events.addListener("system", *this, &Analytics::followSystem);
  if (configuration.url.empty()) return;
  app().http.request({.url = configuration.url}, [self = Weak<Analytics>(this)](const HttpReply& reply) {
    if (!self) return;
    if (reply.isError || reply.status >= kFirstErrorStatus || reply.response.empty()) {
      return app().console.print("QVAnalytics :: Error ::  Download of analytics information failed");
    }
    self->chooseSample(reply.response);
  });
}

/// Takes over what the rest of the library reports, some of which may still run when this module has ended.
void Analytics::serveLibrary() {
  QVServiceHooks->sendEventHit.replace([](const EventHit& hit) {
    if (QVAnalytics.isLoaded()) QVAnalytics->sendEventHit(hit);
  });
  QVServiceHooks->sendPurchaseHit.replace([](const PurchaseHit& hit) {
    if (QVAnalytics.isLoaded()) QVAnalytics->sendPurchaseHit(hit);
  });
  if (!tracker->isAvailable()) return;  // the console goes on showing failures
  QVServiceHooks->sendErrorHit.replace([](const std::string& description) {
    if (QVAnalytics.isLoaded()) QVAnalytics->sendErrorHit(description);
  });
}

void Analytics::chooseSample(const std::string& document) {
  const auto rates = decodeJson(document);
  if (!rates) return;
  const auto trackerRate = rateIn((*rates)["nativeSampleRate"]);
  tracker->setSampleRate(trackerRate ? *trackerRate : (*rates)["sampleRate"].get(kAllDevices));
  const bool isDrawn = isInSample(rateIn((*rates)["scriptSampleRate"]).value_or(kAllDevices));
  collectingHits = isDrawn || configQV->debug;
}

// --- what the system tells -----------------------------------------------------------------------------------------

void Analytics::countOpening(const NotificationEvent& event) {
  if (event.type != "local" && event.type != "remote") return;
  const std::string unnamed = event.type == "local" ? "Unknown" : "Push Notification";
  EventHit hit{.category = "QV-Notifications", .action = "Opened app via : " + event.custom["pretty"].get(unnamed)};
  const auto closed = lastClosedTime();
  const double days = closed ? std::floor((app().clock.wallSeconds() - *closed) / kDay) : -1;
  if (days >= 0) hit.label = formatText("Days Away: %02d", days);
  sendEventHit(hit);
}

void Analytics::followSystem(const SystemEvent& event) {
  if (event.type == "suspend" || event.type == "exit") {
    if (!lastClosedTime()) QVSettings->write(kLastClosedAppTime, app().clock.wallSeconds());
  } else if (event.type == "open") {
    delayedCall(kOpeningTime, [] { QVSettings->write(kLastClosedAppTime, nullptr); });
    const auto parameters = parametersOf(event.url);
    if (!parameters) return;
    const Value sender = decodeJson(*parameters).value_or(Value());
    sendEventHit({.category = "QV-Cross Promotion",
                  .action = "Opened app via : " + sender["contents"]["data"]["appName"].get("Unknown")});
  }
}

/// Answers whether that was enough. Where nobody counts errors, and in debug builds, the console shows them as well.
bool Analytics::countError(const UnhandledErrorEvent& event) {
  sendErrorHit((event.safeCall ? "(safecall) " : "") + event.errorMessage);
  return tracker->isAvailable() && !configQV->debug;
}

// --- events and hits -----------------------------------------------------------------------------------------------

void Analytics::logEvent(const std::string& name, const Record& parameters) { app().analytics.log(name, parameters); }

void Analytics::sendEventHit(const EventHit& hit) {
  if (collectingHits) tracker->sendEventHit(hit);
}

void Analytics::sendMultipleHits(const std::vector<EventHit>& hits) {
  for (const EventHit& hit : hits) sendEventHit(hit);
}

void Analytics::sendSocialHit(const SocialHit& hit) {
  if (!collectingHits) return;
  tracker->sendSocialHit(hit);
  sendEventHit({.category = "QV-Social", .action = hit.network, .label = hit.action});
}

void Analytics::sendTimingHit(const TimingHit& hit) {
  if (collectingHits) tracker->sendTimingHit(hit);
}

void Analytics::sendSegmentedValueHit(const std::string& category, const std::string& action,
                                      const std::vector<double>& segments, double value) {
  if (segments.empty()) return;
  const auto above = std::ranges::upper_bound(segments, value);
  std::string label;
  if (above == segments.begin()) {
    label = "<" + numberText(segments.front());
  } else if (above == segments.end()) {
    label = ">" + numberText(segments.back());
  } else {
    label = numberText(*std::prev(above)) + "~" + numberText(*above);
  }
  sendEventHit({.category = category, .action = action, .label = label, .value = value});
}

std::vector<double> Analytics::buildSegments(double step, double maxValue) {
  check(step > 0, "ERROR : QVAnalytics : buildSegments - the step must be positive");
  std::vector<double> segments;
  for (int i = 1; step * i <= maxValue; ++i) segments.push_back(step * i);
  return segments;
}

// --- screens -------------------------------------------------------------------------------------------------------

void Analytics::setScreenName(const std::string& screenName) {
  tracker->setScreenName(screenName);
  sendViewHit();
}

void Analytics::setGameLevel(int level) { setScreenName("GameLevel-Level" + std::to_string(level)); }

void Analytics::setGameLevel(int pack, int level) {
  setScreenName("GameLevel-Pack" + std::to_string(pack) + "-Level" + std::to_string(level));
}

void Analytics::pushScreenName(const std::string& screenName) {
  screenNames.push_back(screenName);
  setScreenName(screenName);
}

void Analytics::popScreenName(const std::string& screenName) {
  const auto found = std::find(screenNames.rbegin(), screenNames.rend(), screenName);
  if (found == screenNames.rend()) {
    return app().console.print("WARNING : QVAnalytics : popScreenName - could not find stacked screenName " +
                               screenName + ".");
  }
  const bool wasShown = found == screenNames.rbegin();
  screenNames.erase(std::prev(found.base()));
  if (wasShown && !screenNames.empty()) setScreenName(screenNames.back());
}

void Analytics::sendViewHit() {
  if (collectingHits) tracker->sendViewHit();
}
