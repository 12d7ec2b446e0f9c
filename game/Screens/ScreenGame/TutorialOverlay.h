#pragma once

#include "GameLevels.h"
#include "LivingGroup.h"

/// Pictures and a text over the board that explain the level. They fade in by themselves, and away with the first
/// touch, which reaches the board all the same.
class TutorialOverlay : public LivingGroup {
 public:
  explicit TutorialOverlay(const LevelTutorial& tutorial);

 private:
  void insertText(const std::string& text);
  void leave();

  bool isLeaving = false;
};
