#pragma once

#include "Scenes.h"

/// The first screen: creatures wander over a breathing background, and buttons lead to everything else.
class ScreenHome : public Scene {
 public:
  ScreenHome();

  void create(const Value& params) override;
  void enter(const Value& params) override;
  void exit() override;
  void overlayBegan(const std::string& overlay) override;
  void overlayEnded(const std::string& overlay) override;

 private:
  void insertZibb();
  void showPlusOneButton();
  void removePlusOneButton();

  void play();
  void openSettings();
  void openMoreGames();
  void openMakersPage();
};
