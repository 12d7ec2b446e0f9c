#pragma once

#include "Game.h"
#include "GameScreen.h"

/// A level: the play over its background, and the popups over both.
class ScreenGame : public GameScreen {
 protected:
  void build(const Value& params) override;
  void willEnter(const Value& params) override;
  void onEnter() override;
  void onExit() override;
  void destroy() override;
  /// Nobody leaves a level, or a choice in it, by accident.
  void onBackKey() override {}

 private:
  void pauseEventListener();
  void gameOverListener(const GameOver& result);
  void outOfMovesListener(int continueCount);
  void nextLevelListener(bool mapShouldAnimate);
  void exitGameListener(const std::string& scene);
  void logStart(const Boosts& boosts) const;

  Ref<Game> game;
};
