#include "QVLibrary.h"

#include "QVBitmapText.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVRegister.h"

namespace {

bool always() { return true; }

struct Service {
  const char* module;
  bool (*isWanted)() = always;
  void (*use)() = [] {};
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
    {"QVBackKeyListeners"},
    {"QVMoreGames"},
    {"QVAds"},
    {"QVCredits"},
    {"QVAudio"},
    {"QVRegister", always, [] { QVRegister->register_(); }},
    {"QVProducts"},
    {"QVNatives.QVAppTracker"},
    {"QVShop"},
    {"QVDebug"},
    {"QVNotification"},
    {"QVLocalNotifications"},
    {"QVActivityIndicator"},
    {"QVBitmapText", isWindowsPhone, [] { QVBitmapText->overwriteDisplayNewText(); }},
    {"QVVersionChecker"},
};

}  // namespace

Library::Library() {
  for (const Service& service : kServices) {
    if (!service.isWanted()) continue;
    const Value loaded = app().modules.require(configQV->libPath + service.module);
    if (!loaded.isAbsent()) app().guard(service.use);
  }
}
