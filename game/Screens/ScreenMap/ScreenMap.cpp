#include "ScreenMap.h"

#include "Constants.h"
#include "GameLevels.h"
#include "Map.h"
#include "MapConstants.h"
#include "MapHud.h"
#include "Music.h"
#include "Places.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVSettings.h"
#include "Sheets.h"
#include "Textures.h"

namespace {

constexpr double kFade = 400;

}  // namespace

/// Reads its sounds before there is a map, whose animations would wait for them.
ScreenMap::ScreenMap() {
  for (const SoundInfo* sound : {&kSFXMapLevelSelect, &kSFXMapLevelClear, &kSFXMapLevelUnlock}) {
    QVAudio->loadSound(*sound);
  }
}

void ScreenMap::build(const Value& params) {
  const auto stack = make<ContentStack>();
  contentStack = stack;
  insert(make<Map>(stack, params.get(MapSceneParams())));
  insert(make<MapHud>(stack));
  insert(stack);
}

void ScreenMap::onEnter() {
  expect({kMapSheets, kPopupSheets, kLevelSheets});
  const LevelRecord* const next = GameLevelsManager->getLevelForIndex(QVSettings->read(kLastLevelReached, 1));
  if (next && next->tutorial) app().textures.readAhead(kLevelTutorialSheet);
  changeMusic(kBGMMenu);
  listen(kHomeButtonNotification, &ScreenMap::goHome);
}

void ScreenMap::onExit() { QVNotification->notify(kStopMap); }

/// An open popup is left by its own buttons: some give coins back.
void ScreenMap::onBack() {
  if (contentStack->isEmpty()) goHome();
}

void ScreenMap::goHome() {
  QVAudio->playSound(kSFXButtonOut);
  app().scenes.gotoScene(homeScreenScriptFile, {.time = kFade});
}
