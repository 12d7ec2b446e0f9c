#include "QVLibrary.h"

#include "QVConfiguration.h"
#include "QVDevices.h"

namespace {

struct Service {
  const char* module;
  bool (*isWanted)() = [] { return true; };
};

bool isWindowsPhone() { return platform->winphone; }

// `QVRequire` comes first: from then on a module that is missing or fails is no error. What a load does besides
// (reading the settings, listening to the system, starting a download) happens in this order too.
constexpr Service kServices[] = {
    {"QVRequire"},
    {"QVUtil"},
    {"QVScreenDimensions"},
    {"QVDevices"},
    {"QVLoadingScreen"},
    {"QVWPWrappers.WPDisplayWrapper", isWindowsPhone},
    {"QVStyle"},
    {"QVTimer"},
    {"QVTransitionImproved"},
    {"QVUI"},
    {"QVAnalytics"},
    {"QVSettingsFile"},
    {"QVVersion"},
    {"QVLogger"},
    {"QVRating"},
    {"QVMoreGames"},
    {"QVAds"},
    {"QVAudio"},
    {"QVRegister"},
    {"QVNatives.QVAppTracker"},
    {"QVShop"},
    {"QVProducts"},
    {"QVCredits"},
    {"QVDebug"},
    {"QVBackKeyListeners"},
    {"QVNotification"},
    {"QVLocalNotifications"},
    {"QVActivityIndicator"},
    {"QVBitmapText", isWindowsPhone},
    {"QVVersionChecker"},
};

}  // namespace

Library::Library() {
  for (const Service& service : kServices) {
    if (service.isWanted()) app().modules.require(configQV->libPath + service.module);
  }
}
