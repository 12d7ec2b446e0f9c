#pragma once

#include "GameScreen.h"

/// The map of all levels, with its counters and its popups above it.
class ScreenMap : public GameScreen {
 protected:
  void build(const Value& params) override;
  void onEnter() override;
  void onExit() override;
  void onBack() override { goHome(); }

 private:
  void goHome();
};
