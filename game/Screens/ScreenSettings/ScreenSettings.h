#pragma once

#include "Background.h"
#include "Scenes.h"

/// Switches for music, sounds and alerts, which act at once and are remembered by what they switch.
class ScreenSettings : public Scene {
 public:
  void create(const Value& params) override;
  void enter(const Value& params) override;
  void exit() override;
  void overlayBegan(const std::string& overlay) override;
  void overlayEnded(const std::string& overlay) override;

 private:
  void goBack();

  Weak<Background> background;
};
