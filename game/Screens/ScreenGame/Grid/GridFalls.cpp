#include "GridFalls.h"

#include <algorithm>
#include <cmath>

#include "Clock.h"
#include "Console.h"
#include "GameNotifications.h"
#include "Grid.h"

namespace {

constexpr char kPulse[] = "falls";
constexpr double kEveryFrame = 1;

// A `fill` that comes while blocks fall asks again after this time.
constexpr char kUpdateGrid[] = "updateGrid";
constexpr double kAskAgain = 50;

// Where a block comes from: straight from above first, then from the upper left, then from the upper right.
constexpr int kOffsets[] = {0, 1, -1};

}  // namespace

GridFalls::GridFalls(Grid& board) : grid(board) {}

template <class... Values>
void GridFalls::trace(const Values&... values) const {
  if (grid.params.isTraced) app().console.print(values...);
}

void GridFalls::fill(FillCause cause) {
  if (cause != FillCause::kAskedAgain) trace(static_cast<int>(cause));
  trace("updateGrid");
  grid.transitionWithInput(GridInput::kGridInputStartUpdate);
  if (isRunning) {
    trace("grid busy");
    if (!grid.params.refillsOnce) {
      grid.startTimer(kUpdateGrid, kAskAgain, [this] { fill(FillCause::kAskedAgain); });
    }
    return;
  }
  isRunning = true;
  lastEnd = now();
  grid.startTimer(
      kPulse, kEveryFrame, [this] { run(); }, 0);
  run();
}

/// Time that stands still while the board is paused.
double GridFalls::now() const { return pausedAt.value_or(app().clock.now()) - pausedTime; }

/// Passes follow each other for as long as they would have ended by now.
void GridFalls::run() {
  while (isRunning && !move()) {
    beginPass(lastEnd);
    if (movingBlocks.empty() && grid.joins.verify()) settle();  // pills at the bottom leave holes
  }
}

/// Whether some are still on their way.
bool GridFalls::move() {
  const double time = now();
  bool isUnderWay = false;
  for (const Slide& slide : movingBlocks) {
    const double part = time < slide.end() ? std::max((time - slide.begin) / slide.time, 0.0) : 1;
    slide.block->x = std::lerp(slide.from.x, slide.to.x, part);
    slide.block->y = std::lerp(slide.from.y, slide.to.y, part);
    isUnderWay |= time < slide.end();
  }
  if (isUnderWay) return true;
  std::size_t left = movingBlocks.size();
  for (const Slide& slide : movingBlocks) {
    lastEnd = std::max(lastEnd, slide.end());
    grid.showWhole(*slide.block);
    trace("onMoveBlockComplete, busy:", --left);
  }
  movingBlocks.clear();
  return false;
}

void GridFalls::beginPass(double begin) {
  trace("moveBlocks");
  const GridSpace& space = grid.space;
  for (int row = space.rows - 1; row >= 1; --row) {
    for (const int offset : kOffsets) {
      for (int col = 1; col <= space.columns; ++col) {
        if (!space.isEmpty(col + offset, row + 1)) continue;
        if (row == space.spawnRow && space.isEmpty(col, row)) grid.addBlock(col, row);
        Block* const block = space.at(col, row);
        if (!block || kWallBlockTypes.contains(block->type)) continue;
        if (offset == 0 || canSlideInto(col + offset, row)) slide(*block, col + offset, row + 1, begin);
      }
    }
  }
}

/// Whether nothing will come from above into the cell below this one, so that a neighbour may slide there.
bool GridFalls::canSlideInto(int col, int row) const {
  for (int above = row; above >= grid.space.spawnRow; --above) {
    const Block* const block = grid.space.at(col, above);
    if (!block || kBlockerBlockTypes.contains(block->type)) continue;  // a pill is looked through
    return kWallBlockTypes.contains(block->type);
  }
  return false;
}

void GridFalls::slide(Block& block, int col, int row, double begin) {
  const Point from = grid.space.positionForCoordinates(block.col, block.row);
  const double time = calculateGridAnimationTime(col - block.col, row - block.row);
  grid.space.put(block, col, row);
  movingBlocks.push_back({Ref<Block>(&block), from, grid.space.positionForCoordinates(col, row),
                          begin + grid.params.moveAnimationDelay, time});
}

double GridFalls::calculateGridAnimationTime(double columns, double rows) const {
  return grid.params.moveAnimationTime * std::hypot(columns / grid.params.columns, rows / grid.params.rows);
}

void GridFalls::settle() {
  isRunning = false;
  grid.stopTimer(kPulse);
  QVNotification->notify(kGridUpdateNotification);
  grid.available.boardSettled();
}

/// The passes go on at once when it was the last that fell.
void GridFalls::forget(const Block& block) {
  const auto removed = std::erase_if(movingBlocks, [&](const Slide& slide) { return slide.block.get() == &block; });
  if (removed == 0) return;
  if (movingBlocks.empty()) lastEnd = now();
  trace("onMoveBlockCANCELLED, busy:", movingBlocks.size());
}

void GridFalls::forgetAll() {
  movingBlocks.clear();
  isRunning = false;
  grid.stopTimer(kPulse);
  grid.stopTimer(kUpdateGrid);
}

void GridFalls::pause() { pausedAt = app().clock.now(); }

void GridFalls::resume() {
  pausedTime += app().clock.now() - pausedAt.value_or(app().clock.now());
  pausedAt.reset();
}
