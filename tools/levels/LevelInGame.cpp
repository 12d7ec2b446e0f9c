#include "LevelInGame.h"

#include "Application.h"
#include "Grid.h"
#include "TouchablePlace.h"

namespace {

constexpr double kStep = 1000.0 / 60;
constexpr double kThinking = 700;    // before the next chain; meanwhile all that flies to the goal arrives
constexpr double kLongest = 120000;  // what takes longer never ends

Ref<Game> startLevel(int number) {
  GameLevelsManager->setLevel(number);
  GameLevelsManager->getLevel()->tutorial.reset();  // it would lie over the board until somebody touches it
  const auto game = app().stage.insert(make<Game>(Boosts()));
  game->addEventListeners();
  return game;
}

}  // namespace

LevelInGame::LevelInGame(int number, Random& random)
    : seen(make<SeenBoard>(*GameLevelsManager->getLevelForIndex(number), random)),
      game(startLevel(number)),
      grid(findTopmost<Grid>(*game)) {
  QVNotification->register_(kGridUpdateNotification, *this, &LevelInGame::countShuffle);
  QVNotification->register_(kGameOverNotification, *this, &LevelInGame::endWon);
  QVNotification->register_(kOutOfMovesNotification, *this, &LevelInGame::endLost);
  waitUntil([this] { return grid->isAtRest(); });
  seen->look(*grid);
}

LevelInGame::~LevelInGame() {
  game->teardown();
  game->removeEventListeners();
  game->destroy();
}

void LevelInGame::link(const Links& chain) {
  drawChain(*grid, chain);
  boardTime += waitUntil([this] { return grid->isAtRest(); });
  app().advance(kThinking, kStep);
  seen->look(*grid);
  if (game->isOver() || grid->outOfMoves()) waitUntil([this] { return ended; });
}

template <class Test>
double LevelInGame::waitUntil(Test hasHappened) {
  for (double time = kStep; time < kLongest; time += kStep) {
    app().step(kStep);
    if (hasHappened()) return time;
  }
  throw Error("the board does not come to rest");
}

/// Told when all has fallen, before the board looks whether there is something to do.
void LevelInGame::countShuffle() {
  if (!grid->isWorking() && !grid->available.checkIfHasMovesAvailable()) seen->countShuffle();
}
