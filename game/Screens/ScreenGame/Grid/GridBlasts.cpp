#include "GridBlasts.h"

#include <algorithm>
#include <memory>

#include "Console.h"
#include "GameNotifications.h"
#include "Grid.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVTable.h"
#include "QVTransitionImproved.h"

namespace {

// Of the sounds of a power-up.
constexpr std::size_t kOrbReady = 0, kOrbsLeave = 1, kBlasterMade = 2;

constexpr double kOrbFlight = 500;
constexpr int kDrawsForEachCell = 10;

constexpr double kLineStep = 50;

// Beyond the square around a blaster, for two or more of them.
struct Step {
  int col, row;
};
constexpr Step kFarther[] = {{0, -2}, {0, 2}, {-2, 0}, {2, 0}};

/// What is left alone by all blasts; destructible walls are damaged.
bool isTakenByBlasts(const Block& block) { return kMatchableBlocks.contains(block.type); }

/// The n-th creature of a wiper, from 0: each a little sooner after the one before.
double delayOfMark(std::size_t n) { return static_cast<double>(n) * (30 - static_cast<double>(n)); }

}  // namespace

/// An activation: however it goes, it ends once, and then the board is filled.
void GridBlasts::begin() {
  grid.beginWork();
  grid.transitionWithInput(GridInput::kGridInputStartPowerUp);
}
void GridBlasts::end(FillCause cause) {
  grid.endWork();
  grid.fill(cause);
}

void GridBlasts::useOwnPowerUp(const Block& block) {
  if (block.powerUp == BoostType::kBoostType1) useBoostType1Boost(block);
  if (block.powerUp == BoostType::kBoostType2) useBoostType2Boost(block);
}

/// The play counts it.
void GridBlasts::report(const Ref<Block>& taken, Point centre) {
  QVNotification->notify(kGridRemovedBlockWithPowerUpNotification, taken, centre.x, centre.y);
}

/// With a burst in its place.
void GridBlasts::burst(const Ref<Block>& block, Callback<> onKeyFrame) {
  const Point centre = block->centre();
  grid.removeBlock(*block);
  grid.makeFusionAnimation(centre, std::move(onKeyFrame));
  report(block, centre);
}

// --- orbs ------------------------------------------------------------------------------------------------------------

void GridBlasts::createOrb(Block& block) {
  QVAudio->playSound(kSFXPowerUp[kOrbReady]);
  block.removePrePowerUpIndicator();
  const Ref<Sprite> orb = grid.effectsLayer->insert(block.makeOrb());
  orb->x += block.x;
  orb->y += block.y;
  waitingOrbs.push_back(orb);
}

/// The player's turn comes when the last has landed, those that left earlier among them.
void GridBlasts::sendPowerUpOrbs() {
  const std::vector<Ref<Sprite>> leaving = std::exchange(waitingOrbs, {});
  flyingOrbs.insert(flyingOrbs.end(), leaving.begin(), leaving.end());
  if (!flyingOrbs.empty()) grid.transitionWithInput(GridInput::kGridInputStartSendingOrbs);
  if (!leaving.empty()) QVAudio->playSound(kSFXPowerUp[kOrbsLeave]);
  for (const Ref<Sprite>& orb : leaving) sendPowerUpOrbToRandomBlock(orb);
}

void GridBlasts::sendPowerUpOrbToRandomBlock(const Ref<Sprite>& orb) {
  const auto canTakeIt = [](const Block& block) {
    return std::ranges::find(kSingleBlockTypes, block.type) != kSingleBlockTypes.end() && !block.powerUp &&
           !block.isTarget && !block.isLeaving;
  };
  const Ref<Block> target = grid.space.randomBlock(grid.space.columns * grid.space.rows * kDrawsForEachCell, canTakeIt);
  if (!target) {
    app().console.print("failed to find block");
    return removeOrb(orb);
  }
  target->isTarget = true;
  const Point place = target->centre();
  QVTransitionImproved->to(*orb, {.x = place.x,
                                  .y = place.y,
                                  .time = kOrbFlight,
                                  .transition = Easing::kInBack,
                                  .onComplete = grid.inThisPlay([this, orb, target] { orbLanded(orb, *target); })});
}

/// On a block that has been taken meanwhile it doesn't stay.
void GridBlasts::orbLanded(const Ref<Sprite>& orb, Block& target) {
  target.isTarget = false;
  if (target.isLeaving) return sendPowerUpOrbToRandomBlock(orb);
  target.powerUp = BoostType::kBoostType1;
  target.pushPowerUp(make<PowerUp>(BoostType::kBoostType1));
  QVAudio->playSound(kSFXPowerUp[kBlasterMade]);
  removeOrb(orb);
}

void GridBlasts::removeOrb(const Ref<Sprite>& orb) {
  orb->detach();
  std::erase(flyingOrbs, orb);
  if (flyingOrbs.empty()) grid.transitionWithInput(GridInput::kGridInputFinishSendingOrbs);
}

void GridBlasts::forgetAll() {
  lights = 0;
  for (const Ref<Sprite>& orb : std::exchange(waitingOrbs, {})) orb->detach();
  for (const Ref<Sprite>& orb : std::exchange(flyingOrbs, {})) orb->detach();
}

// --- blasters --------------------------------------------------------------------------------------------------------

void GridBlasts::useBoostType1Boost(const Block& block, int blasters) {
  QVAudio->playSound(kSFXExplosion);
  begin();
  ++lights;
  grid.makeExplosionAnimation(
      grid.space.centreOf(block),
      [this, col = block.col, row = block.row, blasters] {
        explode(col, row, blasters);
        grid.endWork();
      },
      [this] {
        --lights;
        grid.fill(FillCause::kBlaster);
      });
  QVAudio->playSound(kSFXPowerUpBlaster);
}

/// What stands there in this moment. A reach beyond the edge strikes the cells at the edge, a second time if need be.
void GridBlasts::explode(int col, int row, int blasters) {
  const GridSpace& space = grid.space;
  std::vector<Ref<Block>> reached;
  for (int c = col - 1; c <= col + 1; ++c) {
    for (int r = row - 1; r <= row + 1; ++r) reached.emplace_back(space.at(c, r));
  }
  if (blasters >= 2) {
    for (const Step& step : kFarther) {
      reached.emplace_back(
          space.at(std::clamp(col + step.col, 1, space.columns), std::clamp(row + step.row, 1, space.rows)));
    }
  }
  for (const Ref<Block>& block : reached) {
    if (!block || block->isLeaving) continue;
    if (block->type == BlockType::kDestructableWallBlockType1) {
      grid.joins.damageWall(*block);
    } else if (isTakenByBlasts(*block)) {
      report(block, block->centre());
      grid.removeBlock(*block);
    }
  }
}

// --- wipers ----------------------------------------------------------------------------------------------------------

/// One after the other they grow and burst, and the board is filled in the light of the last. What something else takes
/// meanwhile counts as gone; was it the last, then whatever else is still at work fills the board.
void GridBlasts::useBoostType2Boost(const Block& block) {
  begin();
  std::vector<Ref<Block>> marked = grid.space.allOf(block.type);
  std::erase_if(marked, [](const Ref<Block>& one) { return one->isLeaving; });
  QVAudio->playSound(kSFXPowerUpWiper);
  if (marked.empty()) return end(FillCause::kWiper);
  std::erase_if(marked, [](const Ref<Block>& one) { return one->state() != BlockState::kBlockStateStand; });
  if (marked.empty()) return grid.endWork();
  shuffle(marked);

  const auto oneLess = [this, left = std::make_shared<std::size_t>(marked.size())] {
    if (--*left > 0) return;
    grid.endWork();
    if (!grid.isWorking() && lights == 0) grid.fill(FillCause::kWiper);
  };
  const auto fillInLight = [this] {
    --lights;
    grid.fill(FillCause::kWiper);
  };
  for (std::size_t i = 0; i < marked.size(); ++i) {
    const auto hasGrown = [this, oneLess, fillInLight, one = marked[i], isLast = i + 1 == marked.size()] {
      lights += isLast;
      burst(one, isLast ? Callback<>(fillInLight) : Callback<>());
      oneLess();
    };
    marked[i]->transitionWithInput(
        BlockInput::kBlockInputMark,
        {.callback = grid.inThisPlay(hasGrown), .delay = delayOfMark(i), .onCutShort = grid.inThisPlay(oneLess)});
  }
}

// --- lines -----------------------------------------------------------------------------------------------------------

void GridBlasts::useInGameBoostType1(const Block& head, const Block& previous) {
  begin();
  const int cols = head.col - previous.col, rows = head.row - previous.row;
  double delay = 0;
  for (int col = head.col + cols, row = head.row + rows; grid.space.has(col, row); col += cols, row += rows) {
    const Ref<Block> block(grid.space.at(col, row));
    if (block && block->type == BlockType::kDestructableWallBlockType1) {
      grid.joins.damageWall(*block);
    } else if (block && isTakenByBlasts(*block)) {
      grid.startTimer(delay, grid.inThisPlay([this, block] {
        if (!block->isLeaving) burst(block);  // wherever it is by now
      }));
    }
    delay += kLineStep;
  }
  grid.startTimer(delay, grid.inThisPlay([this] { end(FillCause::kLine); }));
  QVAudio->playSound(kSFXPowerUpType2);
}
