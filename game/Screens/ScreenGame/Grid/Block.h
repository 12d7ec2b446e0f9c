#pragma once

#include <vector>

#include "BoardVocabulary.h"
#include "Image.h"
#include "LivingGroup.h"
#include "PowerUp.h"
#include "Sprite.h"

enum class BlockState {
  kBlockStateInitial,
  kBlockStateStand,
  kBlockStateSelected,
  kBlockStateSelectedIncomplete,
  kBlockStateMarked,
  kBlockStateCollected,
  kBlockStateDamaging,
};

enum class BlockInput {
  kBlockInputStand,
  kBlockInputSelect,
  kBlockInputSelectIncomplete,
  kBlockInputDeselect,
  kBlockInputMark,
  kBlockInputCollect,
  kBlockInputDamage,
  kBlockInputDamaged,
};

struct BlockInputParams {
  Callback<> callback{};  ///< after the animation that the input starts
  // Of a mark only.
  double delay = 0;         ///< before the animation
  Callback<> onCutShort{};  ///< the block was stopped before the end
};

struct BlockParams {
  BlockType type = BlockType::kSingleBlockType1;
  double width = 37, height = 37;  ///< of its cell
  std::optional<int> hitPoints{};  ///< of a destructible wall
  std::optional<int> number{};     ///< written on it: how many blocks its chain wants to have
};

/// What fills a cell of the board: a creature, a wall, a lump or a pill. Its place is the top left corner of its cell.
/// It shows what happens to it, and is otherwise moved about by the board. Goals show blocks too.
///
///     block->transitionWithInput(BlockInput::kBlockInputSelect);   // an input that doesn't fit its state is ignored
class Block : public LivingGroup, public StateMachine<Block, BlockState, BlockInput, BlockInputParams> {
 public:
  explicit Block(const BlockParams& params);

  const BlockType type;
  const Ref<Sprite> sprite;
  const int points, pointsExtra;  ///< of a chain, and of each block beyond its third or taken by a blast
  const std::optional<int> number;
  std::optional<int> hitPoints;

  // --- kept by the board ---
  int col = 0, row = 0;
  bool isLeaving = false;              ///< it is being taken off the board
  bool isTarget = false;               ///< an orb is on its way to it
  std::optional<BoostType> powerUp{};  ///< its own, whose token may be elsewhere

  /// The tokens that lie on it, the top one last.
  const std::vector<Ref<PowerUp>>& powerUpStack() const { return tokens; }
  void pushPowerUp(const Ref<PowerUp>& token);
  Ref<PowerUp> popPowerUp();

  /// The middle of its cell, in its group.
  Point centre() const { return {x + cellWidth / 2, y + cellHeight / 2}; }

  // Rings around the block; it has one of each kind at most.

  /// Turns and pulses until it is removed: the chain is long enough for a power-up.
  void makePrePowerUpIndicator();
  void removePrePowerUpIndicator() { removeIndicator(prePowerUpIndicator); }
  /// Grows and shrinks within a second.
  void makeHintIndicator();
  void removeHintIndicator() { removeIndicator(hintIndicator); }

  /// What a blast would do here, while a chain is drawn.
  void showPowerUpEffect(const Ref<DisplayObject>& indicator, bool isInFront);
  void removePowerUpEffect();
  bool hasPowerUpEffect() const { return powerUpEffectIndicator != nullptr; }

  /// Light that flies from here to another block; the board inserts it.
  Ref<Sprite> makeOrb() const;

  /// Plays a sequence of the sprite from its start. The callback of one that it cuts short is called at once.
  void startAnimation(const char* sequence, Callback<> callback = {});
  void stopAnimation();

 protected:
  void onPause() override { sprite->pause(); }
  void onResume() override { sprite->play(); }
  void onStop() override { sprite->pause(); }

 private:
  using Params = BlockInputParams;
  struct Machines;
  static const Definition& machineOf(BlockType type);

  void breathe(Point scale, double time, Easing curve, double delay = 0);
  void awaken();
  void showSelected(const Params& params);
  void showDeselected();
  void showMarked(const Params& params);
  void showCollected(const Params& params);
  void showDamaged(bool hasBurst);
  void beginAsWall();
  void beginAsLump();
  void takeDamage();
  void burst() const;
  static void removeIndicator(Ref<DisplayObject>& indicator);

  const double cellWidth, cellHeight;
  std::vector<Ref<PowerUp>> tokens;
  Ref<DisplayObject> prePowerUpIndicator, hintIndicator, powerUpEffectIndicator;
  Callback<> animationCallback;
  ListenerId animationListener = ListenerId::kNone;
};
