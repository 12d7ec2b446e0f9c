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

  // Between these two it hears the play. That tells of itself while it is set up, before anything has started.
  void addEventListeners();
  void removeEventListeners();

 private:
  void insertPauseButton();
  void insertMoves();
  void insertLevelNumber(int index);
  void insertScore();
  void insertGoal(const LevelRecord& level);

  void scoreChangedListener(int score);
  void starsChangedListener(int stars, int totalStars);
  void movesChangedListener(const MovesChange& change);
  void goalEventListener(const GoalProgress& progress) { goalGroup->update(progress); }
  void restartGameListener();
  void showBonus(int points);

  Ref<WidgetButton> pauseButton;
  Ref<Holder> movesHolder;
  Ref<UpdatableText> movesText, scoreText;
  std::vector<Ref<StateImage>> stars;
  Ref<HudGoal> goalGroup;
};
