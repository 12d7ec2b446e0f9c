#pragma once

#include "Image.h"
#include "LivingGroup.h"

/// The banner that tells the player of the win: it drops in, waits a moment and leaves to the right.
class GameWinAnimation : public LivingGroup {
 public:
  GameWinAnimation();

  void play(Callback<> onComplete);

  const Ref<Group> particlesGroup;  ///< behind the news, for a shine of `ParticleShine`

 protected:
  void onStop() override;

 private:
  const Ref<Image> image;
};
