#include "GameModules.h"

#include "GameConfiguration.h"
#include "GameLevels.h"
#include "GiftsManager.h"
#include "ParticlePreset.h"
#include "Places.h"
#include "PopupBoostTutorial.h"
#include "PopupBoosts.h"
#include "PopupCoinsOffer.h"
#include "PopupCoinsShop.h"
#include "PopupConfirmation.h"
#include "PopupGameOverFail.h"
#include "PopupGameOverWin.h"
#include "PopupGate.h"
#include "PopupHeartsOffer.h"
#include "PopupHeartsShop.h"
#include "PopupOutOfMoves.h"
#include "PopupPause.h"
#include "PopupTutorial.h"
#include "QVStyleConfig.h"
#include "ScreenGame.h"
#include "ScreenHome.h"
#include "ScreenMap.h"
#include "ScreenSettings.h"
#include "SpriteBlock.h"
#include "SpriteFusion.h"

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

template <class T>
Value loadObject() {
  return make<T>();
}

// Every module of the game that is found by name.
constexpr ModuleEntry kModules[] = {
    {"configQV", load<libraryConfiguration>},
    {"QVStore", load<storeFlags>},
    {"QVRequireConfig", load<moduleRedirections>},
    {"QVConfig.QVAdsConfig", load<adverts>},
    {"QVConfig.QVAnalyticsConfig", load<eventLog>},
    {"QVConfig.QVAppTrackerConfig", load<attribution>},
    {"QVConfig.QVCreditsConfig", load<initialCredits>},
    {"QVConfig.QVDataAuthConfig", load<signing>},
    {"QVConfig.QVFBConfig", load<socialNetwork>},
    {"QVConfig.QVHighScoresManagerConfig", load<highScores>},
    {"QVConfig.QVLegalLinksConfig", load<legalLinks>},
    {"QVConfig.QVLocalNotificationsConfig", load<localNotifications>},
    {"QVConfig.QVMoreGamesConfig", load<moreGames>},
    {"QVConfig.QVProductsConfig", load<products>},
    {"QVConfig.QVRatingConfig", load<ratingPrompt>},
    {"QVConfig.QVSettingsConfig", load<initialSettings>},
    {"QVConfig.QVShareConfig", load<sharing>},
    {"QVConfig.QVStoreRedirectorConfig", load<storePages>},
    {"QVConfig.QVVersionConfig", load<dataVersion>},
    {"GameLevels", load<gameLevels>},
    {"GameLevelsManager", loadLevelsManager},
    {"GiftsManager", loadObject<LivesManager>},
    {"QVStyleConfig", loadStyleSheet},
    {"Particles.ParticleShine", loadParticleShine},
    {"Particles.ParticleTrail", loadParticleTrail},
    {"Sprites.SpriteBlock", loadObject<BlockSprites>},
    {"Sprites.SpriteFusion", loadObject<FusionSprites>},
    {gameScreenScriptFile, loadObject<ScreenGame>},
    {homeScreenScriptFile, loadObject<ScreenHome>},
    {mapScreenScriptFile, loadObject<ScreenMap>},
    {settingsScreenScriptFile, loadObject<ScreenSettings>},
    {"Screens.Popups.PopupBoostTutorial", loadPopup<PopupBoostTutorial>},
    {"Screens.Popups.PopupBoosts", loadPopup<PopupBoosts>},
    {"Screens.Popups.PopupCoinsOffer", loadPopup<PopupCoinsOffer>},
    {"Screens.Popups.PopupCoinsShop", loadPopup<PopupCoinsShop>},
    {"Screens.Popups.PopupConfirmation", loadPopup<PopupConfirmation>},
    {"Screens.Popups.PopupGameOverFail", loadPopup<PopupGameOverFail>},
    {"Screens.Popups.PopupGameOverWin", loadPopup<PopupGameOverWin>},
    {"Screens.Popups.PopupGate", loadPopup<PopupGate>},
    {"Screens.Popups.PopupHeartsOffer", loadPopup<PopupHeartsOffer>},
    {"Screens.Popups.PopupHeartsShop", loadPopup<PopupHeartsShop>},
    {"Screens.Popups.PopupOutOfMoves", loadPopup<PopupOutOfMoves>},
    {"Screens.Popups.PopupPause", loadPopup<PopupPause>},
    {"Screens.Popups.PopupTutorial", loadPopup<PopupTutorial>},
};

}  // namespace

void addGameModules() { app().modules.add(kModules); }
