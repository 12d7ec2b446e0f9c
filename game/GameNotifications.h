#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "BoardVocabulary.h"
#include "QVNotification.h"
#include "ShapesConfigurations.h"

// What the board, the play, its counters and the popups tell each other.

class Block;

// --- from the player -----------------------------------------------------------------------------------------------

inline constexpr Notification<> kPauseNotification{"kPauseNotification"};
inline constexpr Notification<> kResumeNotification{"kResumeNotification"};
inline constexpr Notification<> kRestartNotification{"kRestartNotification"};
/// The scene to go to: `mapScreenScriptFile` or another of Places.h.
inline constexpr Notification<std::string> kExitGameNotification{"kExitGameNotification"};
/// Whether the map moves on to the next level.
inline constexpr Notification<bool> kNextLevelNotification{"kNextLevelNotification"};
/// How many more.
inline constexpr Notification<int> kMoreMovesNotification{"kMoreMovesNotification"};
inline constexpr Notification<> kGiveUpNotification{"kGiveUpNotification"};

// --- from the board ------------------------------------------------------------------------------------------------

struct MovesChange {
  int moves = 0;                                 ///< that are left
  std::optional<int> bonusPointsPerExtraMove{};  ///< while they are counted after a win
};
inline constexpr Notification<MovesChange> kMovesChangedNotification{"kMovesChangedNotification"};
inline constexpr Notification<> kGridFirstMoveNotification{"kGridFirstMoveNotification"};
inline constexpr Notification<> kGridUpdateNotification{"kGridUpdateNotification"};
/// Pills that were collected: they have left the board, and keep their place.
inline constexpr Notification<std::vector<Ref<Block>>> kGridRemovedBlocksNotification{"kGridRemovedBlocksNotification"};
/// The blocks of a chain in their order, and its head.
inline constexpr Notification<std::vector<Ref<Block>>, Ref<Block>> kGridJoinedBlocksNotification{
    "kGridJoinedBlocksNotification"};
struct CompletedShape {
  double x = 0, y = 0;  ///< where it was dissolved, on the board
  int shapeIndex = 0;   ///< its place among the shapes of the level, from 1
};
inline constexpr Notification<CompletedShape> kGridCompletedShapeNotification{"kGridCompletedShapeNotification"};
/// The block that a blast takes, and the middle of its cell on the board.
inline constexpr Notification<Ref<Block>, double, double> kGridRemovedBlockWithPowerUpNotification{
    "kGridRemovedBlockWithPowerUpNotification"};
inline constexpr Notification<> kGridRemovedOozeNotification{"kGridRemovedOozeNotification"};
/// The score of one move that was left after a win.
inline constexpr Notification<int> kGridExtraMovesBonus{"kGridExtraMovesBonus"};
inline constexpr Notification<> kPostWinGameMovesChangedNotification{"kPostWinGameMovesChangedNotification"};
inline constexpr Notification<> kPostWinGameFinishedNotification{"kPostWinGameFinishedNotification"};

// --- from the play -------------------------------------------------------------------------------------------------

inline constexpr Notification<int> kScoreChangedNotification{"kScoreChangedNotification"};
/// The stars, and how many there can be.
inline constexpr Notification<int, int> kStarsChangedNotification{"kStarsChangedNotification"};

/// How far the goal is; only the fields of the level's kind of goal count.
struct GoalProgress {
  GoalKind goalType{};
  int score = 0, goalScore = 0;
  std::map<BlockType, int> matches{};  ///< how many of each were taken
  int amount = 0, goalAmount = 0;
  std::vector<ShapeGoal> shapes{};  ///< what is left to do
  double ooze = 0;
};
inline constexpr Notification<GoalProgress> kGoalNotification{"kGoalNotification"};

/// How often the player went on without moves.
inline constexpr Notification<int> kOutOfMovesNotification{"kOutOfMovesNotification"};

struct GameOver {
  bool completed = false;
  int score = 0, highScore = 0;
  std::optional<int> stars{}, coins{};  ///< absent when this play has never been won
  bool mapShouldAnimate = false;        ///< on the way to the next level
  bool firstWin = false;
};
inline constexpr Notification<GameOver> kGameOverNotification{"kGameOverNotification"};
