#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "Block.h"
#include "BoardRules.h"
#include "GameLevels.h"
#include "GridBlasts.h"
#include "GridBoosts.h"
#include "GridChain.h"
#include "GridFalls.h"
#include "GridJoins.h"
#include "GridMoves.h"
#include "GridRefill.h"
#include "GridSpace.h"
#include "LivingGroup.h"
#include "QVStateMachine.h"

enum class GridState {
  kGridStateDefault,  ///< at rest: the only one in which a chain may begin
  kGridStateEditingPath,
  kGridStateJoiningPath,
  kGridStateUpdating,
  kGridStatePowerUp,
  kGridStateSendingOrbs,
};

enum class GridInput {
  kGridInputBeginPath,
  kGridInputEndPath,
  kGridInputBeginJoining,
  kGridInputStartPowerUp,
  kGridInputStartUpdate,
  kGridInputFinishUpdate,
  kGridInputStartSendingOrbs,
  kGridInputFinishSendingOrbs,
};

struct GridParams {
  int columns = 6, rows = 15;                        ///< that can be seen
  int columnsOffset = 0, rowsOffset = 0;             ///< hidden ones to the left and above
  double blockWidth = 25, blockHeight = 25;          ///< of a cell
  const GridLayout* initialConfiguration = nullptr;  ///< absent lets the refill fill the board
  const GridLayout* oozeConfiguration = nullptr;
  std::optional<int> maxPills{};  ///< absent is as many as may come
  int moves = 0;                  ///< that the player has
  Boosts boosts{};
  double moveAnimationTime = 400;  ///< of a fall over the whole visible board
  double moveAnimationDelay = 0;   ///< before each
  int minPathLength = kShortestChain;
  double hintDelay = 10000;  ///< since the last touch

  // Rules of the first edition of the board.
  bool hasFreeWiper = false;          ///< every play begins with a wiper
  bool mayOverdrawMoves = false;      ///< the moves have run out only while the board is at rest, never within a chain
  bool countsUntouchedMoves = false;  ///< after a win, the count begins with all moves that are left, as one step more
  bool refillsBeforeTelling = false;  ///< of a completed shape
  bool refillsOnce = false;           ///< a `fill` that comes while blocks fall is not repeated
  bool isTraced = false;              ///< prints what falls, and why
};

/// The same board by the rules of its first edition.
GridParams firstEdition(GridParams params);

/// The board of one level: cells with blocks, which the player links by drawing a finger over them. It is told what to
/// do by the play that it belongs to, and answers by notifications only.
///
///     grid->setBlocks(wave);   // what new blocks are drawn from
///     grid->init();            // a play begins; `clear` ends it
///
/// What happens on it is done by its parts, each of which has a file of its own: the chain, the falls, the blasts, the
/// moves that are left to make, the boosts. They share what stands here.
class Grid : public LivingGroup, public StateMachine<Grid, GridState, GridInput> {
 public:
  explicit Grid(const GridParams& params);

  // --- for the play ---

  void init();
  /// Empties the board and forgets whatever was still to come.
  void clear();
  void setBlocks(const Wave& wave) { refill.setBlocks(wave); }
  void setShapes(const std::vector<ShapeGoal>& shapes) { joins.setShapes(shapes); }

  /// How much ooze is left; infinite on a level without any. `clear` leaves it as it was.
  double getOozeCount() const;
  bool hasOoze(int col, int row) const { return ooze.contains({col, row}); }
  bool outOfMoves() const {
    return movesLeft <= 0 && (!params.mayOverdrawMoves || state() == GridState::kGridStateDefault);
  }
  void addMoves(int extraMoves);  ///< that the player has bought
  /// After a win: fires what lies on the board, then counts the moves that are left.
  void initPostWinLoop() { boosts.initPostWinLoop(); }

  // The board's ears for the finger. A chain that is being drawn when they are taken off is dropped.
  void addEventListeners() { chain.addEventListeners(); }
  void removeEventListeners() { chain.removeEventListeners(); }

  void pause() { gameObject_pause(); }
  void resume() { gameObject_resume(); }
  void stop();

  const GridParams params;
  int moves = 0;      ///< made in this play
  int movesLeft = 0;  ///< that the player has

  // --- for its parts ---

  GridSpace space;
  GridRefill refill;
  GridFalls falls;
  GridChain chain;
  GridJoins joins;
  GridBlasts blasts;
  GridMoves available;
  GridBoosts boosts;

  Ref<Block> addBlock(int col, int row, const std::optional<BlockParams>& described = {});
  /// Its ooze goes with it, and its power-up goes off.
  void removeBlock(Block& block);
  /// Pills that were collected: the play hears of them.
  void removeBlocks(const std::vector<Ref<Block>>& blocks);
  /// Gives new colours to all that can be linked.
  void recolour();
  /// Moves its picture to the cell that it is in now.
  void slideToCell(Block& block, Callback<> onArrival);
  /// A new block shows only from the frame's upper edge on. From now on nothing of it is cut off.
  void showWhole(Block& block);
  /// Lets everything fall and fills the board up.
  void fill(FillCause cause) { falls.fill(cause); }

  /// Something is under way that takes blocks, and ends with a `fill`. As long as it may take any, the board does not
  /// come to rest.
  void beginWork() { ++work; }
  void endWork();
  bool isWorking() const { return work > 0; }
  /// The player's turn, and nothing on its way.
  bool isAtRest() const { return state() == GridState::kGridStateDefault && !isWorking(); }

  /// A function for later, which does nothing once the play has been left.
  template <class F>
  auto inThisPlay(F function) {
    return [self = Weak<Grid>(this), number = play, function = std::move(function)] {
      if (self && self->play == number) function();
    };
  }

  /// A burst at a place of the board. The first function is called when its light is strongest.
  void makeFusionAnimation(Point place, Callback<> onKeyFrame = {}, Callback<> onComplete = {});
  void makeExplosionAnimation(Point place, Callback<> onKeyFrame = {}, Callback<> onComplete = {});

  /// Puts the chain under the blocks and the ooze.
  void insertBeneath(const Ref<Group>& lowest) { insert(kBeneath, lowest); }

  Ref<LivingGroup> blocksLayer;
  Ref<Group> effectsLayer;

 protected:
  void onPause() override;
  void onResume() override;
  void onStop() override;

 private:
  static constexpr std::size_t kBeneath = 3;
  static const Definition kMachine;

  void placeLayout();
  void layOoze();
  void removeOoze(const Block& block);
  void takeOff(Block& block);
  void playBurst(const Ref<Sprite>& burst, int keyFrame, Callback<> onKeyFrame, Callback<> onComplete);

  int play = 0;  ///< its number
  int work = 0;
  bool clearing = false;
  std::map<std::pair<int, int>, Ref<Image>> ooze;  ///< by column and row
  Ref<Group> oozeLayer;
  Ref<Group> entrance;  ///< where new blocks fall in, cut off above the frame
  std::vector<Ref<Sprite>> bursts;
};
