#include "QVAnalytics-v1.h"

#include "Console.h"
#include "QVAnalytics.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVUtil.h"

namespace {

void show(const std::string& event, const Record& parameters) {
  app().console.print(event);
  if (parameters.size() > 0) printTable(parameters);
}

}  // namespace

AnalyticsV1::AnalyticsV1() : service(platform->ios || platform->android ? app().analytics : nowhere) {
  app().console.print("Using old analytics !!!");
  init();
  app().events.addListener("unhandledError", *this, [this](const UnhandledErrorEvent& event) {
    service.log("engineError", {{"error", event.errorMessage}, {"stackTrace", event.stackTrace}});
  });
  wrapLog();
}

void AnalyticsV1::init() {
  const auto store = QVConfigSelectorByStore->getCurrentStore();
  if (!store || store == Store::kMicrosoft) return;
  service.init(gameConfiguration<QVAnalyticsConfig>("QVAnalyticsConfig").value_or(QVAnalyticsConfig()).flurry[*store]);
}

/// What takes the place of the service's logging serves all who log there.
void AnalyticsV1::wrapLog() {
  const auto log = service.log.replace(show);
  if (configQV->debug) return;  // and send nothing
  service.log.replace([log](const std::string& event, const Record& parameters) {
    try {
      log(event, parameters);
    } catch (...) {
      try {
        log("analyticsError", {{"event", event}});
      } catch (...) {  // then nobody can be told
      }
    }
  });
}

void AnalyticsV1::sendEventHit(const EventHit& hit) {
  std::string event = hit.category + "-" + hit.action;
  if (hit.label) event += "-" + *hit.label;
  if (hit.value) event += "-" + numberText(*hit.value);
  service.log(event, {});
}

void AnalyticsV1::sendSocialHit(const SocialHit& hit) {
  sendEventHit({.category = hit.network, .action = hit.action, .label = hit.target});
}
