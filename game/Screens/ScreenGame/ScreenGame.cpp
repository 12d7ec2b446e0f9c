#include "ScreenGame.h"

#include "Background.h"
#include "Constants.h"
#include "GiftsManager.h"
#include "MapPath.h"
#include "PaidBoosts.h"
#include "Places.h"
#include "PlayRecords.h"
#include "PopupGameOverFail.h"
#include "PopupGameOverWin.h"
#include "PopupOutOfMoves.h"
#include "PopupPause.h"
#include "QVAnalytics.h"
#include "QVCredits.h"
#include "QVSettings.h"
#include "SceneParams.h"
#include "Sheets.h"
#include "Tiers.h"

namespace {

constexpr double kFade = 800;

}  // namespace

void ScreenGame::build(const Value& params) {
  const Boosts boosts = params.get(GameSceneParams()).boosts;
  insert(newBackground(currentColorTheme(), {.insertTopCorners = true, .insertBottomCorners = true, .inGame = true}));
  game = insert(make<Game>(boosts));
  game->addEventListeners();
  logStart(boosts);
}

/// Only now: the player keeps the coins when the level can't be built, or the program is killed before.
void ScreenGame::willEnter(const Value&) { PaidBoosts::spend(); }

void ScreenGame::onEnter() {
  expect({kLevelSheets, kPopupSheets, kMapSheets});
  readPathsAround(QVSettings->read(kLastLevelReached, 1));
  if (QVSettings->read("firstPlay").get(false)) QVSettings->write("firstPlay", false);
  QVSettings->write("playCount", QVSettings->read("playCount").get(0) + 1);
  listen(kPauseNotification, &ScreenGame::pauseEventListener);
  listen(kGameOverNotification, &ScreenGame::gameOverListener);
  listen(kOutOfMovesNotification, &ScreenGame::outOfMovesListener);
  listen(kNextLevelNotification, &ScreenGame::nextLevelListener);
  listen(kExitGameNotification, &ScreenGame::exitGameListener);
}

void ScreenGame::onExit() {
  game->removeEventListeners();
  game->teardown();
}

void ScreenGame::destroy() {
  popups->popAllContents();
  game = {};
}

// --- popups ----------------------------------------------------------------------------------------------------------

void ScreenGame::pauseEventListener() {
  if (game->isOver()) return;
  popups->push<PopupPause>({.levelNumber = game->playedLevel().index,
                            .levelHighscore = highScoreOf(game->playedLevel()),
                            .hasLostLife = game->hasLostLife()});
}

void ScreenGame::gameOverListener(const GameOver& result) {
  const int level = game->playedLevel().index;
  if (result.completed) {
    popups->push<PopupGameOverWin>({.level = level, .result = result});
  } else {
    popups->push<PopupGameOverFail>({.level = level, .result = result});
  }
}

void ScreenGame::outOfMovesListener(int continueCount) {
  if (!game->isOver()) popups->push<PopupOutOfMoves>({.continueCount = continueCount});
}

// --- where it leads --------------------------------------------------------------------------------------------------

void ScreenGame::nextLevelListener(bool mapShouldAnimate) {
  app().scenes.gotoScene(mapScreenScriptFile,
                         {.time = kFade, .params = Value(MapSceneParams{.shouldAnimate = mapShouldAnimate})});
}

void ScreenGame::exitGameListener(const std::string& scene) { app().scenes.gotoScene(scene, {.time = kFade}); }

void ScreenGame::logStart(const Boosts& boosts) const {
  const LevelRecord& level = game->playedLevel();
  Record parameters = boostsForAnalytics(boosts);
  parameters.set("hearts", GiftsManager->numberOfGifts());
  parameters.set("coinsTier", getTierForCoins(QVCredits->getCredits(kCreditCoins)));
  QVAnalytics->logEvent("gameInit_" + std::to_string(level.index), parameters);
  if (level.progress().isCompleted()) {
    QVAnalytics->logEvent("playedAgainCompletedLevel",
                          {{"level", level.index}, {"levelStarsAtLevelStart", level.progress().stars()}});
  }
}
