#include "GridJoins.h"

#include <algorithm>

#include "GameNotifications.h"
#include "Grid.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVScreenDimensions.h"
#include "ShapeMatch.h"

namespace {

constexpr double kJoinTime = 200;
constexpr double kShapeTime = 250, kShapeScale = 1.5;

std::vector<GridCell> cellsOf(const Chain& chain) {
  std::vector<GridCell> cells;
  for (const Ref<Block>& block : chain.blocks()) cells.push_back({block->col, block->row});
  return cells;
}

}  // namespace

int GridJoins::findShape(const Chain& chain) const {
  for (std::size_t i = 0; i < shapeConfigurations.size(); ++i) {
    const auto& [shape, amount] = shapeConfigurations[i];
    if (amount > 0 && matchesShape(*shape, cellsOf(chain))) return static_cast<int>(i) + 1;
  }
  return 0;
}

void GridJoins::endPath(const Ref<Chain>& chain) {
  const bool isShape = chain->shapeIndex > 0;
  if (!isShape && chain->blocksCount() < grid.params.minPathLength) return drop(chain);

  --grid.movesLeft;
  if (++grid.moves == 1) QVNotification->notify(kGridFirstMoveNotification);
  if (chain->blocksCount() >= grid.boosts.powerUpTrigger()) grid.blasts.createOrb(chain->lastBlock());
  Tokens tokens;
  for (const Ref<PowerUp>& token : chain->lastBlock().powerUpStack()) {
    tokens.blasters += token->name == BoostType::kBoostType1;
    tokens.hasWiper |= token->name == BoostType::kBoostType2;
  }
  for (const Ref<Block>& block : chain->blocks()) block->removePrePowerUpIndicator();
  damageWalls(*chain);

  QVNotification->notify(kMovesChangedNotification, {.moves = grid.movesLeft});
  grid.transitionWithInput(GridInput::kGridInputBeginJoining);
  grid.beginWork();
  if (isShape) {
    completeShapePath(chain);
  } else {
    joinPath(chain, tokens);
  }
}

void GridJoins::drop(const Ref<Chain>& chain) {
  grid.transitionWithInput(GridInput::kGridInputEndPath);
  for (const Ref<Block>& block : chain->blocks()) {
    block->removePrePowerUpIndicator();
    block->transitionWithInput(BlockInput::kBlockInputDeselect);
  }
  while (chain->blocksCount() > 1) chain->stepBack();  // each block has its own tokens again
  chain->destroy();
}

// --- joining ---------------------------------------------------------------------------------------------------------

void GridJoins::joinPath(const Ref<Chain>& chain, const Tokens& tokens) {
  chain->removeLinks();
  if (kDoubleBlockTypes.contains(chain->type)) {
    QVAudio->playSound(kSFXReachCombineDoubleBlock);
  } else {
    QVAudio->playSound(kSFXReachCombineSingleBlock);
  }
  Block& head = chain->lastBlock();
  QVNotification->notify(kGridJoinedBlocksNotification, chain->blocks(), Ref<Block>(&head));

  for (const Ref<Block>& block : chain->blocks()) {
    block->toFront();
    block->transitionWithInput(BlockInput::kBlockInputCollect);
    grid.transitionTo(*block, {.x = head.x,
                               .y = head.y - head.height() / 2,  // they shrink around their feet
                               .time = kJoinTime,
                               .transition = Easing::kOutCirc,
                               .onComplete = grid.inThisPlay([this, chain, tokens, block] {
                                 grid.removeBlock(*block);
                                 if (block.get() == &chain->lastBlock()) joined(chain, tokens);
                               })});
  }
}

/// All of its blocks have arrived at the head, and left the board.
void GridJoins::joined(const Ref<Chain>& chain, const Tokens& tokens) {
  const Block& head = chain->lastBlock();
  const bool hasPowerUps = tokens.hasWiper || tokens.blasters > 0;
  grid.endWork();
  if (kDoubleBlockTypes.contains(chain->type)) {
    grid.blasts.useInGameBoostType1(head, *chain->previousBlock());
  } else if (!hasPowerUps) {
    grid.addBlock(head.col, head.row, {{.type = BlockType::kDoubleBlockType1}});
  }
  if (tokens.hasWiper) grid.blasts.useBoostType2Boost(head);
  if (tokens.blasters > 0) grid.blasts.useBoostType1Boost(head, tokens.blasters);

  grid.makeFusionAnimation(grid.space.centreOf(head), grid.inThisPlay([this, chain, hasPowerUps] {
    chain->destroy();
    if (!hasPowerUps) grid.fill(FillCause::kJoin);
  }));
}

// --- shapes ----------------------------------------------------------------------------------------------------------

/// It flies to the middle of the screen as a whole, and is dissolved there.
void GridJoins::completeShapePath(const Ref<Chain>& chain) {
  for (const Ref<Block>& block : chain->blocks()) chain->insert(block);
  chain->toFront();
  chain->centreOnChildren();
  const Point middle = grid.contentToLocal({centerX, centerY});
  QVAudio->playSound(kSFXReachCombineShape);
  grid.transitionTo(*chain, {.x = middle.x,
                             .y = middle.y,
                             .xScale = kShapeScale,
                             .yScale = kShapeScale,
                             .time = kShapeTime,
                             .transition = Easing::kOutQuad,
                             .onComplete = grid.inThisPlay([this, chain] { shapeArrived(chain); })});
}

void GridJoins::shapeArrived(const Ref<Chain>& chain) {
  for (const Ref<Block>& block : chain->blocks()) {
    grid.removeBlock(*block);
    grid.makeFusionAnimation(grid.space.centreOf(*block));
  }
  --shapeConfigurations[static_cast<std::size_t>(chain->shapeIndex) - 1].amount;
  grid.endWork();
  if (grid.params.refillsBeforeTelling) grid.fill(FillCause::kShape);
  QVNotification->notify(kGridCompletedShapeNotification,
                         {.x = chain->x, .y = chain->y, .shapeIndex = chain->shapeIndex});
  chain->destroy();
  if (!grid.params.refillsBeforeTelling) grid.fill(FillCause::kShape);
}

// --- what stands beside it -------------------------------------------------------------------------------------------

void GridJoins::damageWalls(const Chain& chain) {
  std::vector<Ref<Block>> walls;
  for (const Ref<Block>& block : chain.blocks()) {
    for (const Ref<Block>& beside : grid.space.getAdjacentBlocks(*block, true)) {
      const bool isLump = beside->type == BlockType::kDestructableWallBlockType1;
      if (isLump && std::ranges::find(walls, beside) == walls.end()) walls.push_back(beside);
    }
  }
  bool isDamaged = false, isCleared = false;
  for (const Ref<Block>& wall : walls) {
    damageWall(*wall);
    (wall->hitPoints.value_or(0) > 0 ? isDamaged : isCleared) = true;
  }
  if (isDamaged) QVAudio->playSound(kSFXLumpDamage);
  if (isCleared) QVAudio->playSound(kSFXLumpClear);
}

void GridJoins::damageWall(Block& wall) {
  wall.transitionWithInput(BlockInput::kBlockInputDamage);
  if (wall.hitPoints.value_or(0) <= 0) grid.removeBlock(wall);
}

bool GridJoins::verify() {
  std::vector<Ref<Block>> pills;
  for (int col = 1; col <= grid.space.columns; ++col) {
    int row = grid.space.rows;
    const auto isWall = [&](const Block* block) { return block && kWallBlockTypes.contains(block->type); };
    while (row > 1 && isWall(grid.space.at(col, row))) --row;
    Block* const lowest = grid.space.at(col, row);
    if (lowest && kBlockerBlockTypes.contains(lowest->type)) pills.emplace_back(lowest);
  }
  if (!pills.empty()) grid.removeBlocks(pills);
  return pills.empty();
}
