#include "StartUp.h"

#include "GameConfiguration.h"
#include "GameLevels.h"
#include "GameModules.h"
#include "LibraryModules.h"
#include "Modules.h"
#include "NativeInterface.h"
#include "PaidBoosts.h"
#include "Places.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVLibrary.h"
#include "QVLoadingScreen.h"
#include "QVLocalNotifications.h"
#include "QVParticles.h"
#include "Sheets.h"
#include "Textures.h"

namespace {

// In this order, each with all that its load brings along. One that cannot be loaded is reported on the console, and
// the game goes on without it.
constexpr const char* kServices[] = {
    "qvenginelibrary.QVFB",  // the social network
    "qvenginelibrary.QVParticles",
    "QVStyleConfig",
    "qvenginelibrary.QVHighScoresManager",
    "GameLevelsManager",
    "GiftsManager",  // the lives
};

// What the home screen shows, read while everything else starts.
constexpr const char* kFirstSheets[] = {kBackgroundSheet, kBlocksSheet, kHomeSheet, kGeneralSheet};

constexpr double kReminderDelay = 7 * 24 * 3600;

/// Whoever leaves the game is asked back after a week.
void remind(const SystemEvent& event) {
  if (!QVLocalNotifications.isLoaded()) return;
  if (event.type == "start" || event.type == "resume") {
    QVLocalNotifications->clearBadge();
  } else if (event.type == "suspend" || event.type == "exit") {
    QVLocalNotifications->unregisterAll();
    QVLocalNotifications->registerIfEnabled(QVLocalNotifications->configured(kBasicLocalNotification), kReminderDelay);
  }
}

}  // namespace

ApplicationSettings gameSettings() { return {.name = kGameName, .maker = "zizivud", .identifier = "wendrel"}; }

void startUp() {
  for (const char* sheet : kFirstSheets) app().textures.readAhead(sheet);
  addLibraryModules();
  addGameModules();
  app().modules.load(QVLibrary.moduleName());
  for (const char* service : kServices) app().modules.require(service);
  if (QVParticles.isLoaded()) QVParticles->StartAutoUpdate();
  app().guard(PaidBoosts::giveAllBack);

  app().native.setStatusBarVisible(false);
  app().setIdleTimer(false);
  if (QVAudio.isLoaded()) {
    QVAudio->loadSoundGroup(kGeneralSoundGroup);
    QVAudio->loadSoundGroup(kGameSoundGroup);
  }
  QVLoadingScreen->gotoSceneWithLoading(homeScreenScriptFile);
  app().events.addListener("system", remind);
}
