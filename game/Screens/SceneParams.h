#pragma once

#include "BoardVocabulary.h"

// What screens are entered with.

struct GameSceneParams {
  Boosts boosts{};
};

struct MapSceneParams {
  bool shouldAnimate = false;  ///< a level was just won: the player's mark moves on to the next one
};
