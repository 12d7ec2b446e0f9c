#include "ScreenGame.h"

#include "Constants.h"
#include "GiftsManager.h"
#include "OptionalServices.h"
#include "Places.h"
#include "PlayRecords.h"
#include "PopupGameOverFail.h"
#include "PopupGameOverWin.h"
#include "PopupOutOfMoves.h"
#include "PopupPause.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVCredits.h"
#include "QVSettings.h"
#include "SceneParams.h"
#include "Tiers.h"

namespace {

constexpr double kFade = 800;
constexpr double kLoadTick = 20;

}  // namespace

/// Reads the sounds of the board one by one, while the player still looks at something else.
ScreenGame::ScreenGame() {
  std::vector<const SoundInfo*> sounds;
  const auto add = [&](const auto& list) {
    for (const SoundInfo& sound : list) sounds.push_back(&sound);
  };
  add(kSFXAddBlockToPath);
  add(kSFXReachCombineDoubleBlock);
  add(kSFXReachCombineShape);
  add(kSFXLumpDamage);
  add(kSFXLumpClear);
  add(kSFXPowerUp);
  add(kSFXPowerUpBlaster);
  add(kSFXPowerUpWiper);
  for (const SoundInfo* sound : {&kSFXRemoveOoze, &kSFXReachPowerUpTrigger, &kSFXExtraMovesTally})
    sounds.push_back(sound);
  delayedCall(
      kLoadTick, [sounds, next = std::size_t{0}]() mutable { QVAudio->loadSound(*sounds[next++]); },
      static_cast<int>(sounds.size()));
}

void ScreenGame::build(const Value& params) {
  const Boosts boosts = params.get(GameSceneParams()).boosts;
  insert(newBackground(currentColorTheme(), {.insertTopCorners = true, .insertBottomCorners = true, .inGame = true}));
  game = insert(make<Game>(boosts));
  game->addEventListeners();
  contentStack = insert(make<ContentStack>());
  logStart(boosts);
}

void ScreenGame::onEnter() {
  if (QVSettings->read("firstPlay").get(false)) QVSettings->write("firstPlay", false);
  QVSettings->write("playCount", QVSettings->read("playCount").get(0) + 1);
  QVNotification->register_(kPauseNotification, *this, &ScreenGame::pauseEventListener);
  QVNotification->register_(kGameOverNotification, *this, &ScreenGame::gameOverListener);
  QVNotification->register_(kOutOfMovesNotification, *this, &ScreenGame::outOfMovesListener);
  QVNotification->register_(kNextLevelNotification, *this, &ScreenGame::nextLevelListener);
  QVNotification->register_(kExitGameNotification, *this, &ScreenGame::exitGameListener);
  app().events.addListener("system", *this, &ScreenGame::onSystemEvent);
}

void ScreenGame::onExit() {
  QVNotification->deregister(kPauseNotification, *this, &ScreenGame::pauseEventListener);
  QVNotification->deregister(kGameOverNotification, *this, &ScreenGame::gameOverListener);
  QVNotification->deregister(kOutOfMovesNotification, *this, &ScreenGame::outOfMovesListener);
  QVNotification->deregister(kNextLevelNotification, *this, &ScreenGame::nextLevelListener);
  QVNotification->deregister(kExitGameNotification, *this, &ScreenGame::exitGameListener);
  app().events.removeListener("system", *this, &ScreenGame::onSystemEvent);
  game->teardown();
  game->removeEventListeners();
}

void ScreenGame::destroy() {
  contentStack->popAllContents();
  contentStack = {};
  game = {};
}

/// Nobody knows whether the program comes back.
bool ScreenGame::onSystemEvent(const SystemEvent& event) {
  if (event.type == "suspend" || event.type == "exit") game->settleWin();
  return false;
}

// --- popups ----------------------------------------------------------------------------------------------------------

void ScreenGame::pauseEventListener() {
  if (game->isOver()) return;
  contentStack->push<PopupPause>({.levelNumber = game->playedLevel().index,
                                  .levelHighscore = highScoreOf(game->playedLevel()),
                                  .hasLostLife = game->hasLostLife()});
}

void ScreenGame::gameOverListener(const GameOver& result) {
  const int level = game->playedLevel().index;
  if (result.completed) {
    contentStack->push<PopupGameOverWin>({.level = level, .result = result});
  } else {
    contentStack->push<PopupGameOverFail>({.level = level, .result = result});
  }
}

void ScreenGame::outOfMovesListener(int continueCount) {
  if (!game->isOver()) contentStack->push<PopupOutOfMoves>({.continueCount = continueCount});
}

// --- where it leads --------------------------------------------------------------------------------------------------

void ScreenGame::nextLevelListener(bool mapShouldAnimate) {
  app().scenes.gotoScene(mapScreenScriptFile,
                         {.time = kFade, .params = Value(MapSceneParams{.shouldAnimate = mapShouldAnimate})});
}

void ScreenGame::exitGameListener(const std::string& scene) { app().scenes.gotoScene(scene, {.time = kFade}); }

void ScreenGame::logStart(const Boosts& boosts) const {
  const auto analytics = QVAnalytics.find();
  if (!analytics) return;
  const LevelRecord& level = game->playedLevel();
  Record parameters = boostsForAnalytics(boosts);
  parameters.set("hearts", GiftsManager->numberOfGifts());
  parameters.set("coinsTier", getTierForCoins(static_cast<int>(QVCredits->getCredits(kCreditCoins))));
  analytics->logEvent("gameInit_" + std::to_string(level.index), parameters);
  if (level.savedInfos["completed"].holds()) {
    analytics->logEvent("playedAgainCompletedLevel",
                        {{"level", level.index}, {"levelStarsAtLevelStart", level.savedInfos["stars"]}});
  }
}
