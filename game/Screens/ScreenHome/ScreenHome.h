#pragma once

#include "GameScreen.h"

struct ButtonParams;

/// The first screen: buttons on the `HomePicture` lead to everything else. It takes a picture that is there already.
class ScreenHome : public GameScreen {
 public:
  ScreenHome();

 protected:
  void build(const Value& params) override;
  void onEnter() override;
  void onExit() override;
  void onBack() override;

 private:
  void insertButton(const char* style, const ButtonParams& params);
  void showPlusOneButton();

  void play();
  void openSettings();
  void openMoreGames();
  void openMakersPage();
};
