#pragma once

#include "GameLevels.h"
#include "GameNotifications.h"
#include "LivingGroup.h"

/// What the panel of the HUD shows of the level's goal: one class for each kind.
class HudGoal : public LivingGroup {
 public:
  /// As the play has told it.
  virtual void update(const GoalProgress& progress) = 0;
  /// As at the start of a play.
  virtual void reset() {}
};

Ref<HudGoal> newHudGoal(const LevelRecord& level, double panelWidth);
