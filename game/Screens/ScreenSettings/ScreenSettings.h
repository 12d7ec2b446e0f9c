#pragma once

#include "GameScreen.h"

/// Switches for music, sounds and alerts, which act at once and are remembered by what they switch.
class ScreenSettings : public GameScreen {
 protected:
  void build(const Value& params) override;
  void onBack() override;
};
