#include "GridMoves.h"

#include <algorithm>
#include <utility>

#include "GameNotifications.h"
#include "Grid.h"
#include "QVScreenDimensions.h"
#include "QVStyle.h"
#include "Random.h"
#include "Sheets.h"

namespace {

constexpr char kHintTimer[] = "showHintTimer";
constexpr double kBannerIn = 250, kBannerOut = 500;
constexpr int kRecolourings = 10;

}  // namespace

void GridMoves::boardSettled() {
  if (grid.isWorking() || isShuffling) return;  // what is still under way settles it once more
  if (grid.state() == GridState::kGridStateUpdating) {
    if (checkIfHasMovesAvailable()) {
      grid.transitionWithInput(GridInput::kGridInputFinishUpdate);
    } else {
      shuffleGrid();
    }
  }
  grid.blasts.sendPowerUpOrbs();
}

// --- what there is to do ---------------------------------------------------------------------------------------------

/// A block and those of its kind around it: every chain has one in its middle.
std::vector<Ref<Block>> GridMoves::findMove() const {
  const GridSpace& space = grid.space;
  const bool isFromLeft = app().random.real() < 0.5;
  for (int i = space.firstColumn; i <= space.columns; ++i) {
    const int col = isFromLeft ? i : space.columns + space.firstColumn - i;
    for (int row = space.firstRow; row <= space.rows; ++row) {
      Block* const middle = space.at(col, row);
      if (!middle || !kMatchableBlocks.contains(middle->type)) continue;
      std::vector<Ref<Block>> alike = space.getAdjacentBlocks(*middle);
      std::erase_if(alike, [middle](const Ref<Block>& block) { return block->type != middle->type; });
      alike.emplace_back(middle);
      if (static_cast<int>(alike.size()) >= grid.params.minPathLength) return alike;
    }
  }
  return {};
}

void GridMoves::restartHintTimer() {
  grid.startTimer(kHintTimer, grid.params.hintDelay, [this] { findAndShowHint(); });
}

void GridMoves::findAndShowHint() {
  for (const Ref<Block>& block : findMove()) block->makeHintIndicator();
  restartHintTimer();
}

// --- when there is nothing to do -------------------------------------------------------------------------------------

/// A banner that is still leaving comes back.
void GridMoves::shuffleGrid() {
  if (isShuffling) return;
  isShuffling = true;
  batches = 0;
  if (!shuffleWarning) {
    shuffleWarning = app().stage.insert(
        QVStyle->newImage({.name = "nomore_moves", .imageSheet = kGameSheet, .x = centerX, .y = centerY}));
    shuffleWarning->alpha = 0;
  }
  fadeBanner(1, kBannerIn, [this] { swapSomeBlocks(); });
}

/// Blocks exchange their places at random, two at a time.
void GridMoves::swapSomeBlocks() {
  ++batches;
  std::vector<Ref<Block>> moved;
  const auto isFree = [&](const Block& block) {
    return kMovableBlocks.contains(block.type) && !block.isLeaving &&
           std::ranges::none_of(moved, [&](const Ref<Block>& other) { return other.get() == &block; });
  };
  for (int i = 0; i < kSwaps; ++i) {
    const Ref<Block> one = grid.space.randomBlock(kDrawsForSwap, isFree);
    if (!one) continue;
    moved.push_back(one);
    const Ref<Block> other = grid.space.randomBlock(kDrawsForSwap, isFree);
    if (other) {
      moved.push_back(other);
      grid.space.exchange(*one, *other);
    } else {
      moved.pop_back();
    }
  }
  swapping = static_cast<int>(moved.size());
  if (moved.empty()) return swapEnded();
  for (const Ref<Block>& block : moved) {
    grid.slideToCell(*block, grid.inThisPlay([this] {
      if (--swapping == 0) swapEnded();
    }));
  }
}

void GridMoves::swapEnded() {
  if (!grid.joins.verify()) {
    finishShuffle();
    return grid.fill(FillCause::kShuffle);
  }
  QVNotification->notify(kGridUpdateNotification);
  if (!checkIfHasMovesAvailable() && batches < kBatches) return swapSomeBlocks();
  // When no exchange of places helps, new colours may.
  for (int i = 0; i < kRecolourings && !checkIfHasMovesAvailable(); ++i) grid.recolour();
  finishShuffle();
  grid.blasts.sendPowerUpOrbs();
}

void GridMoves::finishShuffle() {
  isShuffling = false;
  grid.transitionWithInput(GridInput::kGridInputFinishUpdate);
  fadeBanner(0, kBannerOut, [this] { removeBanner(); });
}

void GridMoves::fadeBanner(double alpha, double time, Callback<> onComplete) {
  QVTransitionImproved->cancel(fade);
  fade = QVTransitionImproved->to(*shuffleWarning,
                                  {.alpha = alpha, .time = time, .onComplete = grid.inThisPlay(std::move(onComplete))});
}

void GridMoves::removeBanner() {
  QVTransitionImproved->cancel(std::exchange(fade, {}));
  if (const Ref<Image> banner = std::exchange(shuffleWarning, {})) banner->detach();
}

void GridMoves::endShuffle() {
  isShuffling = false;
  removeBanner();
}
