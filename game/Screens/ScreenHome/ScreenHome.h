#pragma once

#include "GameScreen.h"

/// The first screen: creatures wander over a breathing background, and buttons lead to everything else.
class ScreenHome : public GameScreen {
 public:
  ScreenHome();

 protected:
  void build(const Value& params) override;
  void onEnter() override;
  void onExit() override;
  void onBack() override;

 private:
  void insertZibb();
  void showPlusOneButton();

  void play();
  void openSettings();
  void openMoreGames();
  void openMakersPage();
};
