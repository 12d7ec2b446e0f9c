/*
 * Keeps a plain board in step with the running game: notifications bring score and progress, look
 * brings the cells. drawChain goes the other way and turns a chain into touches.
 */
#include "SeenBoard.h"

#include "Application.h"
#include "Touches.h"

SeenBoard::SeenBoard(const LevelRecord& level, Random& random) : plain(level, random) {
  // Filling the plain board may have shuffled it, which is no shuffle of the game.
  plain.shuffles = 0;
  QVNotification->register_(kScoreChangedNotification, *this, &SeenBoard::showScore);
  QVNotification->register_(kGoalNotification, *this, &SeenBoard::showProgress);
}

void SeenBoard::showProgress(const GoalProgress& progress) {
  for (const auto& [type, amount] : progress.matches) plain.taken[static_cast<std::size_t>(type)] = amount;
  for (std::size_t i = 0; i < progress.shapes.size(); ++i) plain.shapesLeft[i] = progress.shapes[i].amount;
}

void drawChain(const Grid& grid, const Links& chain) {
  const GridSpace& space = grid.space;
  const auto touch = [&](TouchPhase phase, Place place) {
    const auto [col, row] = PlainBoard::cellOf(place);
    const Point corner = space.positionForCoordinates(space.firstColumn + col - 1, space.firstRow + row - 1);
    // Half a block is added to aim at the middle of the cell.
    app().touches.feed(phase, grid.localToContent({corner.x + space.blockWidth / 2, corner.y + space.blockHeight / 2}));
  };
  touch(TouchPhase::kBegan, *chain.begin());
  for (const Place place : chain) touch(TouchPhase::kMoved, place);
  touch(TouchPhase::kEnded, chain.head());
}
