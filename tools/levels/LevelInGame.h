#pragma once

#include "Game.h"
#include "SeenBoard.h"

/// One play of a level in the running game: chains are drawn by a finger, and all that they set off takes its time.
/// Needs an application that knows the modules of the game.
///
///     const auto play = make<LevelInGame>(12, random);
///     while (!play->hasEnded()) play->link(chooseChain(bot, play->board(), random));
class LevelInGame : public Counted {
 public:
  LevelInGame(int number, Random& random);

  /// What a bot sees: the board at rest, and what has been reached.
  const PlainBoard& board() const { return seen->board(); }
  /// Links the cells and waits until the board is at rest, or all is counted after a win.
  void link(const Links& chain);

  bool hasEnded() const { return ended; }
  bool isWon() const { return won; }
  /// Milliseconds that the board has taken for the chains so far.
  double time() const { return boardTime; }

 protected:
  ~LevelInGame() override;

 private:
  void countShuffle();
  void endWon(const GameOver& end) { ended = won = end.completed; }
  void endLost() { ended |= !game->isOver(); }  // the last move may have won

  template <class Test>
  double waitUntil(Test hasHappened);

  const Ref<SeenBoard> seen;
  Ref<Game> game;
  Grid* grid;
  bool ended = false, won = false;
  double boardTime = 0;
};
