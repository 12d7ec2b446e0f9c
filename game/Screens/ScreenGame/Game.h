#pragma once

#include <map>
#include <vector>

#include "GameLevels.h"
#include "GameLoseAnimation.h"
#include "GameNotifications.h"
#include "GameWinAnimation.h"
#include "Grid.h"
#include "Hud.h"
#include "QVParticles.h"

/// One play of one level: the board, the counters above it, and the rules that say when it is won or lost. It counts
/// what the board reports, and tells the rest of the screen by notifications.
class Game : public LivingGroup {
 public:
  explicit Game(const Boosts& boosts);

  // Between these two the play hears the board and the popups.
  void addEventListeners();
  void removeEventListeners();
  /// For good. A win is counted to its end first.
  void teardown();

  /// Once for a play. The game shows its popup instead.
  void makeLoseAnimation(Callback<> onComplete = {});

  bool isOver() const { return won || lost; }
  /// The first counted chain of a play costs a life.
  bool hasLostLife() const { return grid->moves >= 1; }
  const LevelRecord& playedLevel() const { return level; }

 private:
  // --- counting ---
  void resetVariables();
  void setWave(int index);
  void initShapes();
  void increaseScore(int value);
  void gridJoinedBlocksListener(const std::vector<Ref<Block>>& blocks, const Ref<Block>& last);
  void gridRemovedBlockWithPowerUpListener(const Ref<Block>& block);
  void gridRemovedBlocksListener(const std::vector<Ref<Block>>& pills);
  void gridExtraMovesBonus(int score);
  void flyPill(const Ref<Block>& pill);
  Ref<Emitter> newTrail(Point start);
  void fly(const Ref<DisplayObject>& object, Point turn, Point target, Callback<> onArrival);
  void gridCompletedShapeListener(const CompletedShape& shape);
  void makePointsAnimation(int points, const Block& block);
  void gridFirstMoveListener();

  // --- the goal ---
  void checkLevelGoals();
  bool isGoalReached() const;
  GoalProgress goalProgress() const;
  int count(BlockType type) const;
  int getStars() const;

  // --- the ends ---
  void win();
  void completeLevel();
  void updateStars();
  void giveStars(int stars);
  void settleWin();
  void postWin();
  void finish();
  void lose();
  void movesChangedListener();
  void moreMovesListener(int extraMoves);
  void offerMoreMoves();
  void logEnd(const char* event) const;

  void pauseGame();
  void resumeGame();
  void restart();
  /// A function for later, which does nothing once another play has begun.
  template <class F>
  auto inThisPlay(F function) {
    return [self = Weak<Game>(this), number = play, function = std::move(function)] {
      if (self && self->play == number) function();
    };
  }

  LevelRecord& level;
  const Boosts boosts;
  Ref<Hud> hud;
  Ref<Grid> grid;
  Ref<GameWinAnimation> winAnimation;
  Ref<GameLoseAnimation> loseAnimation;

  int play = 0;  ///< its number
  int currentScore = 0;
  std::map<BlockType, int> typeBlocksCount;  ///< taken in this play
  std::vector<ShapeGoal> shapes;
  int continueCount = 0;  ///< offers of more moves
  bool won = false, lost = false, finished = false;
  bool isFirstWin = false;
  int bestStars = 0;    ///< of the plays before this one, once it is won
  int bonusMoves = 0;   ///< of those that were left after a win, how many have been counted
  int flyingPills = 0;  ///< on their way to the goal

  // What earlier plays of this visit leave behind.
  bool giveLifeBack = false;  ///< it began with more lives than come back by themselves
  bool mapShouldAnimate = false;
  std::optional<int> givenStars, givenCoins;
};
