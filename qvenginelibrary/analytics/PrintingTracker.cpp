#include "PrintingTracker.h"

namespace {

/// What is absent shows as nothing.
std::string textOf(const Value& value) { return value.isAbsent() ? std::string() : value.toText(); }

template <class... Given>
void show(const char* format, const Given&... arguments) {
  app().console.print("QVAnalytics :: debug :: " + formatText(format, textOf(arguments)...));
}

}  // namespace

void PrintingTracker::newTracker(const std::string& propertyId) {
  show("Creating new tracker with id: %s", propertyId);
}

void PrintingTracker::setScreenName(const std::string& screenName) { show("Setting screen name: %s", screenName); }

void PrintingTracker::sendViewHit() { show("Sending view hit"); }

void PrintingTracker::sendSocialHit(const SocialHit& hit) {
  show("Sending social hit - %s %s %s", hit.network, hit.action, hit.target);
}

void PrintingTracker::sendTimingHit(const TimingHit& hit) {
  show("Sending timing hit - %s %s %s %s", hit.category, hit.value, hit.name, hit.label);
}

void PrintingTracker::sendEventHit(const EventHit& hit) {
  show("Sending event hit - %s %s %s %s", hit.category, hit.action, hit.label, hit.value);
}

void PrintingTracker::sendPurchaseHit(const PurchaseHit& hit) {
  show("Sending purchase hit: %s - %s %s", hit.productId, hit.price, hit.currencyCode);
}

void PrintingTracker::sendErrorHit(const std::string& description) { show("Sending error hit: %s", description); }

void PrintingTracker::dispatchLocalHits() { show("Dispatching local hits"); }

void PrintingTracker::setLocalDispatchPeriod(double seconds) { show("Setting dispatch period: %s", seconds); }

bool PrintingTracker::isDryRunEnabled() const {
  show("Is dry run enabled ? yes");
  return true;
}

void PrintingTracker::setDryRun(bool enabled) { show("Setting dry run to %s", enabled); }

void PrintingTracker::setAppOptOut(bool optOut) { show("Setting opt out to %s", optOut); }

void PrintingTracker::setSampleRate(double percentage) { show("Setting sample rate to %s", percentage); }
