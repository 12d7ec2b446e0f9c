#pragma once

#include "BoardVocabulary.h"
#include "Group.h"

/// A band across the screen that says what a goal asks for: a picture, and a line or two.
class GameGoalInfo : public Group {
 public:
  explicit GameGoalInfo(GoalKind goalType = GoalKind::kGoalScore);
};
