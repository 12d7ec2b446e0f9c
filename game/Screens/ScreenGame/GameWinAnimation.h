#pragma once

#include "Image.h"
#include "LivingGroup.h"

/// The banner that tells the player of the win: it drops in, waits a moment and leaves to the right.
class GameWinAnimation : public LivingGroup {
 public:
  GameWinAnimation();

  void play(Callback<> onComplete);

 private:
  const Ref<Image> image;
};
