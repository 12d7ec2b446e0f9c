#include "QVRate.h"

#include "NativeInterface.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVStoreRedirector.h"

namespace {
constexpr char kWindowsPhoneHost[] = "QVWPWrappers.RateWrapper";
}

bool Rate::canRate() const { return configQV->debug || app().native.canShowRatingPopup(); }

bool Rate::rate() const {
  if (!canRate()) return false;
  if (platform->winphone) {
    const std::string host = configQV->libPath + kWindowsPhoneHost;
    const auto ask = app().modules.isKnown(host) ? app().modules.require(host)["rate"].as<Callable>() : std::nullopt;
    return ask && (*ask)().holds();
  }
  QVStoreRedirector->redirect();
  return true;
}
