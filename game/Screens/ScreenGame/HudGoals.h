#pragma once

#include "GameLevels.h"
#include "GameNotifications.h"
#include "LivingGroup.h"
#include "StyleSheet.h"

/// How the HUD writes its numbers, in the colour of the level's theme.
TextStyle hudTextStyle(double size);
/// What it writes on is drawn in grey, for the colour of the theme.
void tintPanel(Image& panel);

/// What the panel of the HUD shows of the level's goal: one class for each kind. It stands still during a pause.
class HudGoal : public LivingGroup {
 public:
  HudGoal() : LivingGroup({.pause = kPauseNotification, .resume = kResumeNotification}) {}

  /// As the play has told it.
  virtual void update(const GoalProgress& progress) = 0;
  /// As at the start of a play.
  virtual void reset() {}
};

Ref<HudGoal> newHudGoal(const LevelRecord& level, double panelWidth);
