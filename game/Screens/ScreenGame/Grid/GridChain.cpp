#include "GridChain.h"

#include <cmath>
#include <utility>

#include "Grid.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVStyle.h"
#include "Sheets.h"

namespace {

constexpr double kMarkAlpha = 0.6;
constexpr double kArrowAnchor = 0.25;  // it reaches forward
constexpr int kWhitesForALine = 3;

void playLink(int count) {
  constexpr int kLast = static_cast<int>(kSFXAddBlockToPath.size());
  QVAudio->playSound(kSFXAddBlockToPath[static_cast<std::size_t>(std::clamp(count, 1, kLast) - 1)]);
}

int countOf(const Block& block, BoostType type) {
  int count = 0;
  for (const Ref<PowerUp>& token : block.powerUpStack()) count += token->name == type;
  return count;
}

}  // namespace

void GridChain::addEventListeners() {
  if (listener != ListenerId::kNone) return;
  listener = grid.addListener("touch", [this](TouchEvent& event) { return onTouch(event); });
}

void GridChain::removeEventListeners() {
  grid.removeListener(std::exchange(listener, ListenerId::kNone));
  dropPath();
}

void GridChain::dropPath() {
  if (!drawn) return;
  app().touches.releaseFocusOf(grid);
  cleanUpPowerUpEffects();
  grid.joins.drop(std::exchange(drawn, {}));
}

bool GridChain::onTouch(const TouchEvent& event) {
  const Ref<Block> block = getBlockForTouch(event);
  if (grid.state() == GridState::kGridStateDefault && event.phase == TouchPhase::kBegan && block) {
    finger = event.id;
    app().touches.setFocus(grid, event.id);
    beginPath(block);
  } else if (drawn && event.phase == TouchPhase::kBegan && !finger) {
    finger = event.id;
    app().touches.setFocus(grid, event.id);
  } else if (drawn && (!finger || finger == event.id)) {
    if (event.phase == TouchPhase::kMoved && block && isBlockAdjacentToPath(*block)) {
      if (!kMatchableBlocks.contains(drawn->type)) return true;  // from a wall or a pill nothing leads on: a hint helps
      updatePathWithBlock(block);
    }
    if (event.phase == TouchPhase::kCancelled) finger.reset();
    if (event.phase == TouchPhase::kEnded) endPath();
  }
  grid.available.restartHintTimer();
  return true;
}

/// A finger that moves has to come near the middle of a cell, so that it passes between two neighbours on its way to a
/// third.
Ref<Block> GridChain::getBlockForTouch(const TouchEvent& event) const {
  const GridSpace& space = grid.space;
  const Point place = grid.contentToLocal({event.x, event.y});
  const int col = static_cast<int>(std::ceil(place.x / space.blockWidth));
  const int row = static_cast<int>(std::ceil(place.y / space.blockHeight));
  Block* const block = space.at(col, row);
  if (!block) return {};
  const Point corner = space.positionForCoordinates(col, row);
  const double distance =
      std::hypot(place.x - corner.x - space.blockWidth / 2, place.y - corner.y - space.blockHeight / 2);
  if (event.phase != TouchPhase::kBegan && distance >= space.blockWidth / 2) return {};
  return Ref<Block>(block);
}

// --- drawing ---------------------------------------------------------------------------------------------------------

void GridChain::beginPath(const Ref<Block>& block) {
  grid.transitionWithInput(GridInput::kGridInputBeginPath);
  drawn = make<Chain>(block->type);
  grid.insertBeneath(drawn);
  drawn->add(block);
  pathChanged(true);
}

/// Whether it lies beside the head, and can be linked at all.
bool GridChain::isBlockAdjacentToPath(const Block& block) const {
  const Block& head = drawn->lastBlock();
  return kMatchableBlocks.contains(block.type) && std::abs(block.col - head.col) <= 1 &&
         std::abs(block.row - head.row) <= 1;
}

void GridChain::updatePathWithBlock(const Ref<Block>& block) {
  if (block->type != drawn->type || block->isLeaving) return;
  if (!drawn->contains(*block)) {
    drawn->add(block);
    pathChanged(true);
  } else if (block.get() == drawn->previousBlock()) {
    Block& left = drawn->lastBlock();
    left.removePrePowerUpIndicator();
    left.transitionWithInput(BlockInput::kBlockInputDeselect);
    drawn->stepBack();
    pathChanged(false);
  }
}

void GridChain::pathChanged(bool hasGrown) {
  const int count = drawn->blocksCount();
  showPowerUpEffect();
  if (hasGrown && count == grid.boosts.powerUpTrigger()) QVAudio->playSound(kSFXReachPowerUpTrigger);
  for (const Ref<Block>& block : drawn->blocks()) {
    if (count >= grid.boosts.powerUpTrigger()) {
      block->makePrePowerUpIndicator();
    } else {
      block->removePrePowerUpIndicator();
    }
  }
  drawn->shapeIndex = grid.joins.findShape(*drawn);
  playLink(count);
  if (!hasGrown) return;
  const bool isComplete = std::ranges::all_of(
      drawn->blocks(), [count](const Ref<Block>& block) { return block->number.value_or(count) == count; });
  for (const Ref<Block>& block : drawn->blocks()) {
    block->transitionWithInput(isComplete ? BlockInput::kBlockInputSelect : BlockInput::kBlockInputSelectIncomplete);
  }
}

void GridChain::endPath() {
  finger.reset();
  app().touches.releaseFocusOf(grid);
  cleanUpPowerUpEffects();
  grid.joins.endPath(std::exchange(drawn, {}));
}

// --- what it would do ------------------------------------------------------------------------------------------------

void GridChain::cleanUpPowerUpEffects() {
  for (const Ref<Block>& block : grid.space.all()) block->removePowerUpEffect();
}

void GridChain::showPowerUpEffect() {
  cleanUpPowerUpEffects();
  Block& head = drawn->lastBlock();
  const int blasters = countOf(head, BoostType::kBoostType1);
  if (blasters >= 1) {
    for (int col = head.col - 1; col <= head.col + 1; ++col) {
      for (int row = head.row - 1; row <= head.row + 1; ++row) markCell(col, row);
    }
  }
  if (blasters >= 2) {
    markCell(head.col, head.row - 2);
    markCell(head.col, head.row + 2);
    markCell(head.col - 2, head.row);
    markCell(head.col + 2, head.row);
  }
  if (kDoubleBlockTypes.contains(drawn->type) && drawn->blocksCount() >= kWhitesForALine) {
    const Ref<Sprite> arrow = QVStyle->newSprite(
        {.imageSheet = kGameSheet,
         .sequences = {
             {.name = "kIndicatorSequence", .frames = numberedImageNames("white_highlight%d", 1, 3), .time = 300}}});
    arrow->anchorX = kArrowAnchor;
    arrow->rotation = drawn->direction();
    arrow->play();
    head.showPowerUpEffect(arrow, true);
    head.toFront();
  }
}

void GridChain::markCell(int col, int row) {
  Block* const block = grid.space.at(col, row);
  if (!block || block->hasPowerUpEffect()) return;
  const Ref<Image> mark = QVStyle->newImage({.name = "white_highlight_back", .imageSheet = kGameSheet});
  mark->alpha = kMarkAlpha;
  block->showPowerUpEffect(mark, false);
}
