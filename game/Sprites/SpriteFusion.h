#pragma once

#include "Handle.h"
#include "Sprite.h"

inline constexpr char kFusionSequence[] = "fusion";            // 600 ms
inline constexpr char kQuickFusionSequence[] = "quickFusion";  // 400 ms

/// The burst in which blocks merge, explode or break. It adds its light to what lies beneath, plays once and stands on
/// its last frame then.
class FusionSprites : public Counted {
 public:
  FusionSprites();

  Ref<Sprite> newSprite() const;

 private:
  std::vector<SpriteSequence> sequences;
};

inline constexpr Handle<FusionSprites> SpriteFusion{"Sprites.SpriteFusion"};
