#pragma once

#include "GameLevels.h"
#include "GameNotifications.h"
#include "LivingGroup.h"
#include "QVStyle.h"

/// A number of the HUD, centred on its place, in the colour of the level's theme.
Ref<UpdatableText> newHudNumber(double size, Point place, const std::string& format = "%d");
/// What it writes on is drawn in grey, for the colour of the theme.
void tintPanel(Image& panel);

/// What the panel of the HUD shows of the level's goal: one class for each kind.
class HudGoal : public LivingGroup {
 public:
  /// Nearly all stand still during a pause.
  explicit HudGoal(bool isPaused = true)
      : LivingGroup(isPaused ? GameObjectNotifications{.pause = kPauseNotification, .resume = kResumeNotification}
                             : GameObjectNotifications{}) {}

  /// As the play has told it.
  virtual void update(const GoalProgress& progress) = 0;
  /// As at the start of a play.
  virtual void reset() {}
};

Ref<HudGoal> newHudGoal(const LevelRecord& level, double panelWidth);
