#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "BoardVocabulary.h"
#include "GridConfigurations.h"
#include "Handle.h"
#include "LevelProgress.h"
#include "QVGameLevelsManager.h"
#include "ShapesConfigurations.h"

/// What the refill draws from.
struct Wave {
  struct Chance {
    std::vector<BlockType> number{};  ///< one of these, each as likely
    double freq = 0;                  ///< percent
  };
  struct Limit {
    int minCount = 0;
    std::optional<int> maxCount{};
  };

  std::vector<int> blocks{};  ///< colours from 1 to 6
  std::vector<Chance> blockChances{};
  std::map<BlockType, Limit> blockLimits{};
};

/// What has to be reached; only the fields of the level's kind of goal count.
struct GoalParams {
  struct Match {
    BlockType blockType{};
    int amount = 0;
  };

  int score = 0;                                  ///< kGoalScore
  std::vector<Match> matches{};                   ///< kGoalMatch
  int amount = 0;                                 ///< kGoalCollect
  std::vector<ShapeGoal> shapes{};                ///< kGoalShape
  const GridLayout* oozeConfiguration = nullptr;  ///< kGoalOoze
};

inline constexpr char kShade[] = "tutorial_degrade";  ///< darkens the screen towards an edge

/// Pictures and a text that explain the level when it starts.
struct LevelTutorial {
  struct Picture {
    std::string name{};   ///< in the sheet Tutorial2
    double x = 0, y = 0;  ///< from a point 35 units below the middle of the screen; y grows with the screen's height
    double boardY = 0;    ///< in place of y for what lies on the board, which doesn't grow
    double xScale = 1, yScale = 1, rotation = 0;
  };

  std::string text{};
  std::vector<Picture> images{};
};

/// Explains a boost before the first level that sells it.
struct BoostTutorial {
  int levelIndex = 0;  ///< the level that remembers that it was shown
  std::string message{};
  BoostType boostType{};
};

struct LevelRecord {
  int moves = 0;
  int threeStarsScore = 10000;
  const GridLayout* gridConfiguration = nullptr;  ///< absent lets the refill fill the board
  GoalKind type = GoalKind::kGoalScore;
  GoalParams goalParams{};
  std::vector<Wave> waves{};
  int initialWave = 1;
  bool locked = false;
  std::optional<LevelTutorial> tutorial{};
  std::set<BoostType> unlockedBoosts{};
  std::optional<BoostTutorial> boostTutorial{};
  Record savedInfos{};
  std::string highScoreCategory{};

  // Written by the level manager.
  int index = 0;
  std::optional<int> previousIndex{}, nextIndex{};

  LevelProgress progress() const { return LevelProgress(savedInfos); }
};

/// The levels in their order, and what the player has reached in them.
inline constexpr Handle<std::vector<LevelRecord>> GameLevels{"GameLevels"};
inline constexpr Handle<QVGameLevelsManager<LevelRecord>> GameLevelsManager{"GameLevelsManager"};
/// By its number from 1. Raises an error when there is none.
LevelRecord& levelFor(int index);

std::vector<LevelRecord> gameLevels();
