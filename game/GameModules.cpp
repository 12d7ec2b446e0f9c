#include "GameModules.h"

#include "Constants.h"
#include "GameConfiguration.h"
#include "GameLevels.h"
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

Value loadLevelsManager() { return make<QVGameLevelsManager<LevelRecord>>(*GameLevels); }

template <class Screen>
Value loadScreen() {
  return make<Screen>();
}

// Every module of the game that is found by name.
constexpr ModuleEntry kModules[] = {
    {"configQV", load<libraryConfiguration>},
    {"QVStore", load<storeFlags>},
    {"QVRequireConfig", load<moduleRedirections>},
    {"QVConfig.QVCreditsConfig", load<initialCredits>},
    {"QVConfig.QVFBConfig", load<socialNetwork>},
    {"QVConfig.QVHighScoresManagerConfig", load<highScores>},
    {"QVConfig.QVLocalNotificationsConfig", load<localNotifications>},
    {"QVConfig.QVMoreGamesConfig", load<moreGames>},
    {"QVConfig.QVProductsConfig", load<products>},
    {"QVConfig.QVRatingConfig", load<ratingPrompt>},
    {"QVConfig.QVSettingsConfig", load<initialSettings>},
    {"QVConfig.QVVersionConfig", load<dataVersion>},
    {"GameLevels", load<gameLevels>},
    {"GameLevelsManager", loadLevelsManager},
    {"QVStyleConfig", loadStyleSheet},
    {homeScreenScriptFile, loadScreen<ScreenHome>},
    {settingsScreenScriptFile, loadScreen<ScreenSettings>},
};

}  // namespace

void addGameModules() { app().modules.add(kModules); }
