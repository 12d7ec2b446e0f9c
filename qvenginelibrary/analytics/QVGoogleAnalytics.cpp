#include "QVGoogleAnalytics.h"

GoogleAnalytics::GoogleAnalytics() : bridge("QVNGoogleAnalytics") {}

void GoogleAnalytics::newTracker(const std::string& propertyId) { bridge.call("newTracker", propertyId); }

void GoogleAnalytics::setScreenName(const std::string& screenName) { bridge.call("setScreenName", screenName); }

void GoogleAnalytics::sendViewHit() { bridge.call("sendViewHit"); }

void GoogleAnalytics::sendSocialHit(const SocialHit& hit) {
  bridge.call("sendSocialHit", hit.network, hit.action, hit.target);
}

void GoogleAnalytics::sendTimingHit(const TimingHit& hit) {
  bridge.call("sendTimingHit", hit.category, hit.value, hit.name, hit.label);
}

void GoogleAnalytics::sendEventHit(const EventHit& hit) {
  bridge.call("sendEventHit", hit.category, hit.action, hit.label, hit.value);
}

void GoogleAnalytics::sendPurchaseHit(const PurchaseHit& hit) {
  bridge.call("sendPurchaseHit", hit.productId, hit.price, hit.currencyCode);
}

void GoogleAnalytics::sendErrorHit(const std::string& description) { bridge.call("sendErrorHit", description); }

void GoogleAnalytics::dispatchLocalHits() { bridge.call("dispatchLocalHits"); }

void GoogleAnalytics::setLocalDispatchPeriod(double seconds) { bridge.call("setLocalDispatchPeriod", seconds); }

bool GoogleAnalytics::isDryRunEnabled() const { return bridge.call("isDryRunEnabled").holds(); }

void GoogleAnalytics::setDryRun(bool enabled) { bridge.call("setDryRun", enabled); }

void GoogleAnalytics::setAppOptOut(bool optOut) { bridge.call("setAppOptOut", optOut); }

void GoogleAnalytics::setSampleRate(double percentage) { bridge.call("setSampleRate", percentage); }

void GoogleAnalytics::setSessionTimeout(double seconds) { bridge.call("setSessionTimeout", seconds); }
