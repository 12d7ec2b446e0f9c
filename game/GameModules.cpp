#include "GameModules.h"

#include "Constants.h"
#include "GameConfiguration.h"
#include "QVStyleConfig.h"
#include "ScreenHome.h"
#include "ScreenSettings.h"

namespace {

/// Loads a configuration: the value is what the function gives.
template <auto kConfiguration>
Value load() {
  return Value(make<Boxed<decltype(kConfiguration())>>(kConfiguration()));
}

Value loadStyleSheet() {
  configQVStyle.bind(load<gameStyleSheet>());
  return {};
}

template <class Screen>
Value loadScreen() {
  return make<Screen>();
}

// Every module of the game that is found by name.
constexpr ModuleEntry kModules[] = {
    {"configQV", load<libraryConfiguration>},
    {"QVStore", load<storeFlags>},
    {"QVRequireConfig", load<moduleRedirections>},
    {"QVConfig.QVLocalNotificationsConfig", load<localNotifications>},
    {"QVStyleConfig", loadStyleSheet},
    {homeScreenScriptFile, loadScreen<ScreenHome>},
    {settingsScreenScriptFile, loadScreen<ScreenSettings>},
};

}  // namespace

void addGameModules() { app().modules.add(kModules); }
