#include "ScreenMap.h"

#include "Constants.h"
#include "GameLevels.h"
#include "Map.h"
#include "MapConstants.h"
#include "MapHud.h"
#include "Places.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVSettings.h"
#include "Sheets.h"
#include "Textures.h"

namespace {

constexpr double kFade = 400;

}  // namespace

void ScreenMap::build(const Value& params) {
  QVAudio->stopSound(kBGMGame);
  QVAudio->playSound(kBGMMenu);  // before an advert whose video would silence it for good
  insert(make<Map>(popups, params.get(MapSceneParams())));
  insert(make<MapHud>(popups));
}

void ScreenMap::onEnter() {
  expect({kMapSheets, kPopupSheets, kLevelSheets});
  const LevelRecord* const next = GameLevelsManager->getLevelForIndex(QVSettings->read(kLastLevelReached, 1));
  if (next && next->tutorial) app().textures.readAhead(kLevelTutorialSheet);
  listen(kHomeButtonNotification, &ScreenMap::goHome);
}

void ScreenMap::onExit() { QVNotification->notify(kStopMap); }

void ScreenMap::goHome() {
  QVAudio->playSound(kSFXButtonOut);
  app().scenes.gotoScene(homeScreenScriptFile, {.time = kFade});
}
