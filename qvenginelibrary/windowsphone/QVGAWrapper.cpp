#include "QVGAWrapper.h"

#include "HitSample.h"
#include "QVBuildSettingsInfo.h"
#include "QVTableToFile.h"
#include "WindowsPhoneHost.h"

namespace {
constexpr char kClient[] = "GoogleAnalyticsClient";
constexpr char kSampleFile[] = "CurrentSampleRate.json";
}  // namespace

HostTracker::HostTracker() : client(NativeBridge::ifThere(kClient)) {}

void HostTracker::newTracker(const std::string& propertyId) {
  client.call("start", Record{{"testTrackingId", propertyId},
                              {"productionTrackingId", propertyId},
                              {"isLive", true},
                              {"isDebug", false},
                              {"appName", QVBuildSettingsInfo->appName},
                              {"appVersion", QVBuildSettingsInfo->version},
                              {"clientId", askHost("WP8-getAnonId")}});
}

void HostTracker::setScreenName(const std::string& screenName) { send("sendView", screenName); }

void HostTracker::sendEventHit(const EventHit& hit) {
  send("sendEvent", hit.category, hit.action, hit.label, hit.value);
}

void HostTracker::sendSocialHit(const SocialHit& hit) { send("sendSocial", hit.network, hit.target, hit.action); }

void HostTracker::sendTimingHit(const TimingHit& hit) {
  send("sendTiming", hit.value, hit.category, hit.name, hit.label);
}

void HostTracker::sendErrorHit(const std::string& description) { client.call("sendException", description, true); }

void HostTracker::setSampleRate(double percentage) {
  const Record kept = QVTableToFile->look(kSampleFile, Directory::kDocuments).content;
  const Record sample = sampleFor(percentage, kept);
  if (sample != kept) QVTableToFile->write(sample, kSampleFile);
  isCollecting = sample["collecting"].holds();
}
