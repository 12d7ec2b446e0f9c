#pragma once

#include "GameNotifications.h"
#include "Grid.h"
#include "PlainBoard.h"

/// What somebody sees of a play in the running game: the board at rest, and what the HUD tells. It begins with the
/// play.
class SeenBoard : public Counted {
 public:
  SeenBoard(const LevelRecord& level, Random& random);

  /// Looks at the board, which must be at rest.
  void look(const Grid& grid) { plain.read(grid); }
  const PlainBoard& board() const { return plain; }
  void countShuffle() { ++plain.shuffles; }

 private:
  void showScore(int score) { plain.score = score; }
  void showProgress(const GoalProgress& progress);

  PlainBoard plain;
};

/// Draws the chain with a finger.
void drawChain(const Grid& grid, const Links& chain);
