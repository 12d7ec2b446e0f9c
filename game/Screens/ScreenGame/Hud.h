#pragma once

#include <vector>

#include "HudGoals.h"
#include "QVStyle.h"

/// The band above the board: score and stars, the moves that are left, how far the goal is, and the pause button. All
/// that it shows it hears from the play.
class Hud : public LivingGroup {
 public:
  explicit Hud(const LevelRecord& level);

  void setPauseEnabled(bool isEnabled) { pauseButton->setEnabled(isEnabled); }

  // While a level is set up, it has to hear of it before anything has started.
  void addEventListeners();
  void removeEventListeners();

 private:
  template <class Action>
  void forEachListener(Action act);
  void scoreChangedListener(int score);
  void starsChangedListener(int stars, int totalStars);
  void movesChangedListener(const MovesChange& change);
  void goalEventListener(const GoalProgress& progress) { goalGroup->update(progress); }
  void restartGameListener() { goalGroup->reset(); }
  void showBonus(int points);

  Ref<WidgetButton> pauseButton;
  Ref<Holder> movesHolder, scoreHolder, goalsHolder;
  Ref<UpdatableText> movesText, scoreText;
  std::vector<Ref<StateImage>> stars;
  Ref<HudGoal> goalGroup;
};
