#include "Grid.h"

#include <cmath>
#include <limits>
#include <utility>

#include "Colors.h"
#include "GameNotifications.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVStyle.h"
#include "QVTransitionImproved.h"
#include "Shapes.h"
#include "Sheets.h"
#include "SpriteFusion.h"

using enum GridState;
using enum GridInput;

namespace {

// Around the visible cells: a border, and a little ground that looks out from under the blocks.
constexpr double kFrameWidth = 324, kFrameHeight = 416, kInset = 8;
constexpr double kMargin = 2;  // of the ground, above and below

constexpr Point kOozeOffset = {-1, 2};
constexpr double kOozeGone = 0.001, kOozeTime = 500;
constexpr double kOozeApart = 60;  // milliseconds between its sounds: a whole chain of them at once would distort

constexpr Point kFusionOffset = {2, 3}, kExplosionOffset = {5, 3};
constexpr double kFusionScale = 2;
constexpr int kFusionKeyFrame = 6, kExplosionKeyFrame = 1;
constexpr double kExplosionSpeed = 0.6, kExplosionGrowth = 5, kExplosionTime = 500;

void tint(Group& group, const Colour& colour) {
  for (std::size_t i = 1; i <= group.numChildren(); ++i) {
    if (auto* inner = dynamic_cast<Group*>(group.child(i))) tint(*inner, colour);
    if (auto* tinted = dynamic_cast<Tinted*>(group.child(i))) tinted->fill = colour;
  }
}

/// Calls a function for every cell of a layout that is not empty.
template <class F>
void forEachCell(const GridLayout* layout, F function) {
  if (!layout) return;
  for (std::size_t row = 0; row < layout->size(); ++row) {
    for (std::size_t col = 0; col < (*layout)[row].size(); ++col) {
      const char code = (*layout)[row][col];
      if (code != '_') function(static_cast<int>(col), static_cast<int>(row), code);
    }
  }
}

}  // namespace

const Grid::Definition Grid::kMachine = {
    .initialState = kGridStateDefault,
    .states = {
        {kGridStateDefault,
         {.transitionTable = {{kGridInputBeginPath, kGridStateEditingPath},
                              {kGridInputStartPowerUp, kGridStatePowerUp},
                              {kGridInputStartSendingOrbs, kGridStateSendingOrbs},
                              {kGridInputStartUpdate, kGridStateUpdating}}}},
        {kGridStateEditingPath,
         {.transitionTable = {{kGridInputBeginJoining, kGridStateJoiningPath},
                              {kGridInputEndPath, kGridStateDefault}}}},
        {kGridStateJoiningPath,
         {.transitionTable = {{kGridInputStartUpdate, kGridStateUpdating},
                              {kGridInputStartPowerUp, kGridStatePowerUp}}}},
        {kGridStateUpdating, {.transitionTable = {{kGridInputFinishUpdate, kGridStateDefault}}}},
        {kGridStatePowerUp, {.transitionTable = {{kGridInputStartUpdate, kGridStateUpdating}}}},
        {kGridStateSendingOrbs, {.transitionTable = {{kGridInputFinishSendingOrbs, kGridStateDefault}}}},
    }};

Grid::Grid(const GridParams& params)
    : StateMachine(*this, kMachine),
      params(params),
      space(params),
      refill(*this),
      falls(*this),
      chain(*this),
      joins(*this),
      blasts(*this),
      available(*this),
      boosts(*this) {
  const double width = space.gridWidth(), height = space.gridHeight();
  const double visibleHeight = params.rows * params.blockHeight;
  const Point middle = {width / 2, height - visibleHeight / 2};
  const ColorTheme theme = currentColorTheme();

  const auto area = insert(make<Rect>(0, 0, width, height));
  area->isVisible = false;
  const BoxStyle frameStyle = {
      .color = Colors::gridFillColors[theme], .inset = {kInset, kInset, kInset, kInset}, .border = "hudBorder"};
  const auto frame =
      insert(QVStyle->newBox(frameStyle, {.x = middle.x, .y = middle.y, .width = kFrameWidth, .height = kFrameHeight}));
  tint(*frame->border, Colors::gridBorderColors[theme]);

  const auto door = insert(make<Container>(kFrameWidth, visibleHeight + kMargin));
  door->x = middle.x;
  door->y = middle.y;
  entrance = door->insert(make<Group>());
  entrance->x = -middle.x;
  entrance->y = -middle.y;
  blocksLayer = insert(make<LivingGroup>());
  effectsLayer = insert(make<Group>());
}

GridParams firstEdition(GridParams params) {
  params.moveAnimationDelay = 5;
  params.hintDelay = 1e9;  // never
  params.hasFreeWiper = params.mayOverdrawMoves = params.countsUntouchedMoves = true;
  params.refillsBeforeTelling = params.refillsOnce = params.isTraced = true;
  return params;
}

// --- a play ----------------------------------------------------------------------------------------------------------

void Grid::init() {
  gameObject_resume();
  gameObject_start();
  refill.setPills(params.maxPills);
  placeLayout();
  moves = 0;
  movesLeft = params.moves;
  QVNotification->notify(kMovesChangedNotification, {.moves = movesLeft});
  fill(FillCause::kNewPlay);
  layOoze();
  boosts.initBoosts();
  available.restartHintTimer();
}

void Grid::clear() {
  ++play;
  work = 0;
  clearing = true;
  stopAllTimers();
  cancelAllTransitions();
  chain.dropPath();
  available.endShuffle();
  blasts.forgetAll();
  falls.forgetAll();
  for (const Ref<Block>& block : space.all()) removeBlock(*block);
  clearing = false;
  for (std::size_t i = numChildren(); i > 0; --i) {  // chains that were being joined
    if (auto* const joining = dynamic_cast<Chain*>(Group::child(i))) joining->destroy();
  }
  if (oozeLayer) std::exchange(oozeLayer, {})->detach();
  for (const Ref<Sprite>& burst : std::exchange(bursts, {})) {
    burst->pause();  // it may still be kept by what makes it grow
    burst->detach();
  }
  if (state() != kGridStateUpdating) loadState(kGridStateDefault);
}

void Grid::stop() {
  ++play;  // what ends now has nothing more to do
  gameObject_stop();
}

void Grid::onPause() {
  falls.pause();
  available.hideBanner(true);
  for (const Ref<Sprite>& burst : bursts) burst->pause();
}
void Grid::onResume() {
  falls.resume();
  available.hideBanner(false);
  for (const Ref<Sprite>& burst : bursts) burst->play();
}
void Grid::onStop() {
  available.endShuffle();
  falls.forgetAll();
  for (const Ref<Sprite>& burst : bursts) burst->pause();
}

void Grid::addMoves(int extraMoves) {
  movesLeft += extraMoves;
  QVNotification->notify(kMovesChangedNotification, {.moves = movesLeft});
}

void Grid::endWork() { work = std::max(work - 1, 0); }

// --- blocks ----------------------------------------------------------------------------------------------------------

void Grid::placeLayout() {
  forEachCell(params.initialConfiguration, [this](int col, int row, char code) {
    const auto [type, hitPoints] = layoutBlock(code).value();
    addBlock(space.firstColumn + col, space.firstRow + row,
             BlockParams{.type = type, .hitPoints = hitPoints > 0 ? std::optional(hitPoints) : std::nullopt});
  });
}

Ref<Block> Grid::addBlock(int col, int row, const std::optional<BlockParams>& described) {
  BlockParams blockParams = described ? *described : BlockParams{.type = refill.draw(row)};
  blockParams.width = params.blockWidth;
  blockParams.height = params.blockHeight;
  if (kBlockerBlockTypes.contains(blockParams.type)) refill.countPill();

  const auto block = blocksLayer->insert(make<Block>(blockParams));
  if (!space.isVisible(col, row)) entrance->insert(block);
  const Point corner = space.positionForCoordinates(col, row);
  block->x = corner.x;
  block->y = corner.y;
  space.put(*block, col, row);
  if (block->type == BlockType::kWallBlockType1) tint(*block, Colors::wallBlock[currentColorTheme()]);
  return block;
}

void Grid::showWhole(Block& block) {
  if (block.parent() == entrance.get() && space.isVisible(block.col, block.row)) {
    blocksLayer->insert(Ref<Block>(&block));
  }
}

/// Its power-up finds it still in its cell.
void Grid::removeBlock(Block& block) {
  if (block.isLeaving) return;
  const Ref<Block> removed(&block);
  block.isLeaving = true;
  if (!clearing) {
    if (!kWallBlockTypes.contains(block.type)) removeOoze(block);
    if (!block.powerUpStack().empty()) blasts.useOwnPowerUp(block);
  }
  takeOff(block);
}

void Grid::takeOff(Block& block) {
  block.isLeaving = true;
  space.remove(block);
  falls.forget(block);
  block.gameObject_stop();
  if (block.gameObject_parent()) block.gameObject_removeSelf();
  block.detach();
}

void Grid::removeBlocks(const std::vector<Ref<Block>>& blocks) {
  for (const Ref<Block>& block : blocks) removeBlock(*block);
  QVNotification->notify(kGridRemovedBlocksNotification, blocks);
}

void Grid::recolour() {
  for (const Ref<Block>& old : space.all()) {
    if (!kMovableBlocks.contains(old->type)) continue;
    takeOff(*old);
    const Ref<Block> fresh = addBlock(old->col, old->row, {{.type = refill.drawColour()}});
    fresh->powerUp = old->powerUp;
    for (const Ref<PowerUp>& token : old->powerUpStack()) fresh->pushPowerUp(make<PowerUp>(token->name));
  }
}

void Grid::slideToCell(Block& block, Callback<> onArrival) {
  const Point place = space.positionForCoordinates(block.col, block.row);
  const double time =
      falls.calculateGridAnimationTime((place.x - block.x) / space.blockWidth, (place.y - block.y) / space.blockHeight);
  transitionTo(block, {.x = place.x,
                       .y = place.y,
                       .time = time,
                       .delay = params.moveAnimationDelay,
                       .onComplete = std::move(onArrival)});
}

// --- ooze ------------------------------------------------------------------------------------------------------------

void Grid::layOoze() {
  if (!params.oozeConfiguration) return;
  ooze.clear();
  oozeLayer = make<Group>();
  forEachCell(params.oozeConfiguration, [this](int col, int row, char) {
    const int inColumn = space.firstColumn + col, inRow = space.firstRow + row;
    const Point corner = space.positionForCoordinates(inColumn, inRow);
    ooze[{inColumn, inRow}] =
        oozeLayer->insert(QVStyle->newImage({.name = "ooze",
                                             .imageSheet = kGameSheet,
                                             .x = corner.x + params.blockWidth / 2 + kOozeOffset.x,
                                             .y = corner.y + params.blockHeight / 2 + kOozeOffset.y}));
  });
  insertBeneath(oozeLayer);
}

double Grid::getOozeCount() const {
  return params.oozeConfiguration ? static_cast<double>(ooze.size()) : std::numeric_limits<double>::infinity();
}

void Grid::removeOoze(const Block& block) {
  const auto found = ooze.find({block.col, block.row});
  if (found == ooze.end() || !oozeLayer) return;  // until it lies there anew, only its number counts
  const Ref<Image> image = found->second;
  ooze.erase(found);
  QVTransitionImproved->to(*image, {.xScale = kOozeGone,
                                    .yScale = kOozeGone,
                                    .time = kOozeTime,
                                    .transition = Easing::kInBack,
                                    .onComplete = [](DisplayObject& gone) { gone.detach(); }});
  QVAudio->playSound(SoundVariants(kSFXRemoveOoze, kOozeApart));
  QVNotification->notify(kGridRemovedOozeNotification);
}

// --- bursts ----------------------------------------------------------------------------------------------------------

void Grid::makeFusionAnimation(Point place, Callback<> onKeyFrame, Callback<> onComplete) {
  const Ref<Sprite> burst = SpriteFusion->newSprite();
  burst->setSequence(kFusionSequence);
  burst->x = place.x + kFusionOffset.x;
  burst->y = place.y + kFusionOffset.y;
  burst->xScale = burst->yScale = kFusionScale;
  playBurst(burst, kFusionKeyFrame, std::move(onKeyFrame), std::move(onComplete));
}

void Grid::makeExplosionAnimation(Point place, Callback<> onKeyFrame, Callback<> onComplete) {
  const Ref<Sprite> burst = SpriteFusion->newSprite();
  burst->setSequence(kQuickFusionSequence);
  burst->timeScale = kExplosionSpeed;
  burst->x = place.x + kExplosionOffset.x;
  burst->y = place.y + kExplosionOffset.y;
  playBurst(burst, kExplosionKeyFrame, std::move(onKeyFrame), std::move(onComplete));
  QVTransitionImproved->to(*burst, {.xScale = kExplosionGrowth, .yScale = kExplosionGrowth, .time = kExplosionTime});
}

void Grid::playBurst(const Ref<Sprite>& burst, int keyFrame, Callback<> onKeyFrame, Callback<> onComplete) {
  effectsLayer->insert(burst);
  bursts.push_back(burst);
  burst->addListener("sprite", *this,
                     [this, keyFrame, onKeyFrame = std::move(onKeyFrame),
                      onComplete = std::move(onComplete)](SpriteEvent& event) mutable {
                       const Ref<Sprite> shown(&event.target);
                       if (shown->frame() >= keyFrame) std::exchange(onKeyFrame, {})();
                       if (event.phase != "ended" || std::erase(bursts, shown) == 0) return;
                       shown->detach();
                       std::exchange(onComplete, {})();
                     });
  burst->play();
}
