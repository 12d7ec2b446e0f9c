#pragma once

#include "LivingGroup.h"
#include "QVText.h"

/// What the moves that were left after a win have brought: a golden sum, larger with every move. In the end it flies
/// into the score.
class MovesTally : public LivingGroup {
 public:
  MovesTally();

  void show(int moves);
  /// After the player has read it.
  void flyTo(Point place);

  static constexpr double kSeen = 450, kFlight = 250;

 private:
  const Ref<TextObject> text;
};
