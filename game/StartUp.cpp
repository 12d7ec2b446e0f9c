#include "StartUp.h"

#include "Constants.h"
#include "GameModules.h"
#include "LibraryModules.h"
#include "Modules.h"
#include "NativeInterface.h"
#include "QVLibrary.h"
#include "QVLoadingScreen.h"

namespace {

// In this order, each with all that its load brings along. One that cannot be loaded is reported on the console, and
// the game goes on without it.
constexpr const char* kServices[] = {
    "qvenginelibrary.QVFB",   // the social network
    "qvenginelibrary.QVParticles",
    "QVStyleConfig",
    "QVConfig.QVAudioConfig",
    "QVHighScoresManager",
    "GameLevelsManager",
    "GiftsManager",           // the lives
};

}  // namespace

ApplicationSettings gameSettings() {
  return {.name = "zIzivud Wendrel", .maker = "zizivud", .identifier = "wendrel"};
}

void startUp() {
  addLibraryModules();
  addGameModules();
  app().modules.load(QVLibrary.moduleName());
  for (const char* service : kServices) app().modules.require(service);

  app().native.setStatusBarVisible(false);
  app().setIdleTimer(false);
  QVLoadingScreen->gotoSceneWithLoading(homeScreenScriptFile);
}
