#pragma once

#include "Chain.h"
#include "Touches.h"

class Grid;

/// The finger on the board: it begins a chain on a block, goes on to neighbours of the same kind, takes a step back,
/// and ends the chain when it lifts. Only the finger that began a chain goes on with it.
class GridChain {
 public:
  explicit GridChain(Grid& board) : grid(board) {}

  void addEventListeners();
  /// A chain that is being drawn is dropped.
  void removeEventListeners();

  /// The chain being drawn; nothing while there is none.
  const Ref<Chain>& path() const { return drawn; }
  void dropPath();

 private:
  bool onTouch(const TouchEvent& event);
  Ref<Block> getBlockForTouch(const TouchEvent& event) const;
  void beginPath(const Ref<Block>& block);
  bool isBlockAdjacentToPath(const Block& block) const;
  void updatePathWithBlock(const Ref<Block>& block);
  void pathChanged(bool hasGrown);
  void cleanUpPowerUpEffects();
  void showPowerUpEffect();
  void markCell(int col, int row);
  void endPath();

  Grid& grid;
  Ref<Chain> drawn;
  std::optional<TouchId> finger;  ///< that draws it; absent after the system took it away
  ListenerId listener = ListenerId::kNone;
};
