#pragma once

#include "BoardVocabulary.h"
#include "Group.h"
#include "QVTransition.h"

/// The token that shows what a block carries: flames of a blaster, or the two blades of a wiper, which turn against
/// each other. There is none for the third boost.
class PowerUp : public Group, public TransitionControls {
 public:
  explicit PowerUp(BoostType type);

  const BoostType name;

 private:
  void turnForEver(const char* blade, double degrees, double time);
};
