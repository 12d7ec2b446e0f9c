#include "GridBoosts.h"

#include <algorithm>

#include "GameNotifications.h"
#include "Grid.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"

namespace {

constexpr char kInitBoosts[] = "gridInitBoosts", kPostWinLoop[] = "postWinLoop";
constexpr double kInitBoostsTick = 100, kPostWinTick = 1000;

constexpr int kOrbs = 3;
constexpr int kDraws = 1000;

constexpr double kTallyStep = 400, kWholeTally = 2000;

bool canTakeBoosts(const Block& block) {
  return std::ranges::find(kSingleBlockTypes, block.type) != kSingleBlockTypes.end() && !block.powerUp;
}

}  // namespace

// --- before the first chain ------------------------------------------------------------------------------------------

/// They wait for the freshly filled board to come to rest.
void GridBoosts::initBoosts() {
  grid.startTimer(
      kInitBoosts, kInitBoostsTick,
      [this] {
        if (grid.state() != GridState::kGridStateDefault) return;
        grid.stopTimer(kInitBoosts);
        applyBoosts();
      },
      0);
}

void GridBoosts::applyBoosts() {
  const Boosts& boosts = grid.params.boosts;
  if (boosts.has(BoostType::kBoostType1)) {
    for (int i = 0; i < kOrbs; ++i) {
      if (const Ref<Block> block = grid.space.randomBlock(kDraws, canTakeBoosts)) grid.blasts.createOrb(*block);
    }
    grid.blasts.sendPowerUpOrbs();
  }
  if (boosts.has(BoostType::kBoostType2) || grid.params.hasFreeWiper) placeWiper();
  if (boosts.has(BoostType::kBoostType3)) trigger = kEasyBlasterChain;
}

void GridBoosts::placeWiper() {
  const Ref<Block> block = grid.space.randomBlock(kDraws, canTakeBoosts);
  if (!block) return;
  block->powerUp = BoostType::kBoostType2;
  block->pushPowerUp(make<PowerUp>(BoostType::kBoostType2));
}

// --- after a win -----------------------------------------------------------------------------------------------------

void GridBoosts::initPostWinLoop() {
  grid.startTimer(
      kPostWinLoop, kPostWinTick,
      [this] {
        if (grid.state() == GridState::kGridStateDefault) fireNext();
      },
      0);
}

/// One power-up at a time, as long as there are any.
void GridBoosts::fireNext() {
  for (const Ref<Block>& block : grid.space.all()) {
    if (block->powerUp && !block->powerUpStack().empty()) return grid.blasts.useOwnPowerUp(*block);
  }
  grid.stopTimer(kPostWinLoop);
  tally();
}

void GridBoosts::tally() {
  const int moves = std::max(grid.movesLeft, 0);
  const int first = grid.params.countsUntouchedMoves ? 0 : 1;
  if (moves < first) {
    QVNotification->notify(kPostWinGameFinishedNotification);
    return;
  }
  const double step = std::min(kTallyStep, kWholeTally / moves);
  for (int i = first; i <= moves; ++i) {
    grid.startTimer((i - first) * step, grid.inThisPlay([moves, i] {
      QVAudio->playSound(kSFXExtraMovesTally);
      QVNotification->notify(kMovesChangedNotification,
                             {.moves = moves - i, .bonusPointsPerExtraMove = kPointsPerMove});
      QVNotification->notify(kGridExtraMovesBonus, kPointsPerMove);
      if (i == moves) QVNotification->notify(kPostWinGameFinishedNotification);
    }));
  }
}
