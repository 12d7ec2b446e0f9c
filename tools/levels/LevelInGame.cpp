#include "LevelInGame.h"

#include "Application.h"
#include "Grid.h"
#include "Touches.h"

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

Grid* boardOf(Group& game) {
  for (std::size_t i = 1; i <= game.numChildren(); ++i) {
    if (auto* const grid = dynamic_cast<Grid*>(game.child(i))) return grid;
  }
  throw Error("the play has no board");
}

}  // namespace

LevelInGame::LevelInGame(int number, Random& random)
    : seen(*GameLevelsManager->getLevelForIndex(number), random), game(startLevel(number)), grid(boardOf(*game)) {
  QVNotification->register_(kScoreChangedNotification, *this, &LevelInGame::showScore);
  QVNotification->register_(kGoalNotification, *this, &LevelInGame::showProgress);
  QVNotification->register_(kGridUpdateNotification, *this, &LevelInGame::countShuffle);
  QVNotification->register_(kGameOverNotification, *this, &LevelInGame::endWon);
  QVNotification->register_(kOutOfMovesNotification, *this, &LevelInGame::endLost);
  seen.shuffles = 0;
  waitUntil([this] { return grid->isAtRest(); });
  seen.read(*grid);
}

LevelInGame::~LevelInGame() {
  game->teardown();
  game->removeEventListeners();
  game->destroy();
}

void LevelInGame::link(const Links& chain) {
  const GridSpace& space = grid->space;
  const auto touch = [&](TouchPhase phase, Place place) {
    const auto [col, row] = PlainBoard::cellOf(place);
    const Point corner = space.positionForCoordinates(space.firstColumn + col - 1, space.firstRow + row - 1);
    app().touches.feed(phase,
                       grid->localToContent({corner.x + space.blockWidth / 2, corner.y + space.blockHeight / 2}));
  };
  touch(TouchPhase::kBegan, *chain.begin());
  for (const Place place : chain) touch(TouchPhase::kMoved, place);
  touch(TouchPhase::kEnded, chain.head());
  boardTime += waitUntil([this] { return grid->isAtRest(); });
  app().advance(kThinking, kStep);
  seen.read(*grid);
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

void LevelInGame::showProgress(const GoalProgress& progress) {
  for (const auto& [type, amount] : progress.matches) seen.taken[static_cast<std::size_t>(type)] = amount;
  for (std::size_t i = 0; i < progress.shapes.size(); ++i) seen.shapesLeft[i] = progress.shapes[i].amount;
}

/// Told when all has fallen, before the board looks whether there is something to do.
void LevelInGame::countShuffle() {
  if (!grid->isWorking() && !grid->available.checkIfHasMovesAvailable()) ++seen.shuffles;
}
