#pragma once

#include <array>
#include <vector>

#include "BoardVocabulary.h"
#include "Handle.h"
#include "Sprite.h"

inline constexpr char kBlockIdleSequence[] = "kBlockIdleSequence";
inline constexpr char kBlockSelectedSequence[] = "kBlockSelectedSequence";
inline constexpr char kBlockDeselectedSequence[] = "kBlockDeselectedSequence";
inline constexpr char kBlockDamagedSequence[] = "kBlockDamagedSequence";  // of destructible walls only

/// The moving pictures of all types of blocks.
class BlockSprites : public Counted {
 public:
  BlockSprites();

  /// It stands on its idle picture, on its feet but for a destructible wall, which lies by its middle.
  Ref<Sprite> newSprite(BlockType type) const;

 private:
  const Ref<ImageSheet> sheet;
  std::array<std::vector<SpriteSequence>, std::size(kBlockTypeNames)> sequences;
};

inline constexpr Handle<BlockSprites> SpriteBlock{"Sprites.SpriteBlock"};
