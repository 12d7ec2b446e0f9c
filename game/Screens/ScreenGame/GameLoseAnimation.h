#pragma once

#include "Image.h"
#include "LivingGroup.h"

/// A black hole that turns and shrinks behind a message: the end of a lost play.
class GameLoseAnimation : public LivingGroup {
 public:
  GameLoseAnimation();

  void play(Callback<> onComplete = {});

 private:
  const Ref<Image> backgroundImage, image;  ///< none where the sheet lacks it
};
