#pragma once

#include <vector>

#include "Block.h"
#include "GridFalls.h"

class Grid;

/// What flies, burns and explodes on the board.
///
/// Orbs turn creatures into blasters. Blasters take the cells around them, wipers all creatures of a colour, and a
/// chain of white ones a whole line. A block that is taken with a power-up of its own sets that off too.
class GridBlasts {
 public:
  explicit GridBlasts(Grid& board) : grid(board) {}

  /// Waits at the block until the board is at rest.
  void createOrb(Block& block);
  void sendPowerUpOrbs();
  void forgetAll();

  /// A blaster, or several at once, which reach farther.
  void useBoostType1Boost(const Block& block, int blasters = 1);
  /// A wiper for the colour of the block.
  void useBoostType2Boost(const Block& block);
  /// From the head of a white chain on, as its last link points.
  void useInGameBoostType1(const Block& head, const Block& previous);
  /// Whatever the block carries.
  void useOwnPowerUp(const Block& block);

 private:
  void sendPowerUpOrbToRandomBlock(const Ref<Sprite>& orb);
  void orbLanded(const Ref<Sprite>& orb, Block& target);
  void removeOrb(const Ref<Sprite>& orb);
  void begin();
  void end(FillCause cause);
  void explode(int col, int row, int blasters);
  void burst(const Ref<Block>& block, Callback<> onKeyFrame = {});
  void report(const Ref<Block>& taken, Point centre);

  Grid& grid;
  std::vector<Ref<Sprite>> waitingOrbs, flyingOrbs;
  int lights = 0;  ///< of explosions and wipers, each of which will fill the board
};
