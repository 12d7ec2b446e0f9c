#pragma once

#include <vector>

#include "Block.h"

/// Blocks that the finger has linked, and the links between them. It lies beneath the blocks.
class Chain : public Group {
 public:
  explicit Chain(BlockType ofBlocks) : type(ofBlocks) {}

  const BlockType type;
  int shapeIndex = 0;  ///< of the shape that it has now, from 1; 0 is none

  const std::vector<Ref<Block>>& blocks() const { return linked; }
  int blocksCount() const { return static_cast<int>(linked.size()); }
  /// The head.
  Block& lastBlock() const { return *linked.back(); }
  /// The one before it; nothing in a chain of one.
  Block* previousBlock() const { return linked.size() < 2 ? nullptr : linked[linked.size() - 2].get(); }
  bool contains(const Block& block) const;
  /// Where the last link points, in degrees clockwise from the right.
  double direction() const;

  /// The tokens of the old head move on to the new one.
  void add(const Ref<Block>& block);
  /// The head leaves. It keeps its own tokens; those that it had taken over go back.
  void stepBack();
  void removeLinks();

 private:
  std::vector<Ref<Block>> linked;
  std::vector<std::size_t> ownTokens;  ///< how many each of them brought along
  std::vector<Ref<Sprite>> links;      ///< one fewer than there are blocks
};
