#include "Block.h"

#include <utility>

#include "BoardRules.h"
#include "QVStyle.h"
#include "QVTransitionImproved.h"
#include "Random.h"
#include "Sheets.h"
#include "SpriteBlock.h"
#include "SpriteFusion.h"

using enum BlockState;
using enum BlockInput;

namespace {

constexpr double kRestingScale = 0.9;
constexpr char kBreath[] = "markedTransition";  // the one movement that goes on and on

constexpr double kBreathTime = 1500, kSelectedTime = 300, kDamagedTime = 500;
constexpr double kMarkedScale = 1.3, kMarkedTime = 200;
constexpr double kVanished = 0.001, kVanishTime = 200, kVanishTimeMore = 400;

constexpr Point kTokenPlace = {22, 26}, kRingPlace = {22, 24}, kNumberPlace = {30, 25};
constexpr double kRingTurn = 2000, kRingGrowth = 500, kRingPulse = 1.1, kHintStart = 0.01;
constexpr double kBurstScale = 2;

/// A circle that turns around a block. What else moves it ends with it too.
class Ring final : public Group, public TransitionControls {
 public:
  explicit Ring(double scale = 1)
      : circle(insert(QVStyle->newImage({.name = "powercircle", .imageSheet = kGameSheet}))) {
    x = kRingPlace.x;
    y = kRingPlace.y;
    circle->xScale = circle->yScale = scale;
    move({.rotation = 360, .time = kRingTurn, .loopCount = kForever});
  }
  void move(const TweenParams& params) { startTransition(QVTransitionImproved->to(*circle, params)); }

 private:
  const Ref<Image> circle;
};

double someDelay() { return static_cast<double>(app().random.whole(1, 1000)); }

}  // namespace

// --- its states ------------------------------------------------------------------------------------------------------

struct Block::Machines {
  Definition block, pill, wall, lump;
};

const Block::Definition& Block::machineOf(BlockType type) {
  static const Machines kMachines = {
      .block = {.initialState = kBlockStateInitial,
                .states = {{kBlockStateInitial,
                            {.onEnter = &Block::awaken, .transitionTable = {{kBlockInputStand, kBlockStateStand}}}},
                           {kBlockStateStand,
                            {.transitionTable = {{kBlockInputSelect, kBlockStateSelected},
                                                 {kBlockInputCollect, kBlockStateCollected},
                                                 {kBlockInputSelectIncomplete, kBlockStateSelectedIncomplete},
                                                 {kBlockInputMark, kBlockStateMarked}}}},
                           {kBlockStateSelected,
                            {.onEnter = &Block::showSelected,
                             .transitionTable = {{kBlockInputDeselect, kBlockStateStand, &Block::showDeselected},
                                                 {kBlockInputCollect, kBlockStateCollected},
                                                 {kBlockInputSelectIncomplete, kBlockStateSelectedIncomplete}}}},
                           {kBlockStateSelectedIncomplete,
                            {.onEnter = &Block::showSelected,
                             .transitionTable = {{kBlockInputSelect, kBlockStateSelected},
                                                 {kBlockInputDeselect, kBlockStateStand}}}},
                           {kBlockStateMarked,
                            {.onEnter = &Block::showMarked,
                             .transitionTable = {{kBlockInputCollect, kBlockStateCollected}}}},
                           {kBlockStateCollected, {.onEnter = &Block::showCollected}}}},
      .pill = {.initialState = kBlockStateInitial,
               .states = {{kBlockStateInitial,
                           {.onEnter = &Block::awaken, .transitionTable = {{kBlockInputStand, kBlockStateStand}}}},
                          {kBlockStateStand,
                           {.transitionTable = {{kBlockInputSelect, kBlockStateSelected},
                                                {kBlockInputCollect, kBlockStateCollected}}}},
                          {kBlockStateSelected,
                           {.transitionTable = {{kBlockInputDeselect, kBlockStateStand},
                                                {kBlockInputCollect, kBlockStateCollected}}}},
                          {kBlockStateCollected, {.onEnter = &Block::showCollected}}}},
      .wall = {.initialState = kBlockStateInitial,
               .states = {{kBlockStateInitial,
                           {.onEnter = &Block::beginAsWall, .transitionTable = {{kBlockInputStand, kBlockStateStand}}}},
                          {kBlockStateStand, {.transitionTable = {{kBlockInputSelect, kBlockStateSelected}}}},
                          {kBlockStateSelected, {.transitionTable = {{kBlockInputDeselect, kBlockStateStand}}}}}},
      .lump = {.initialState = kBlockStateInitial,
               .states = {{kBlockStateInitial,
                           {.onEnter = &Block::beginAsLump, .transitionTable = {{kBlockInputStand, kBlockStateStand}}}},
                          {kBlockStateStand, {.transitionTable = {{kBlockInputDamage, kBlockStateDamaging}}}},
                          {kBlockStateDamaging,
                           {.onEnter = &Block::takeDamage,
                            .transitionTable = {{kBlockInputDamaged, kBlockStateStand}}}}}},
  };
  if (type == BlockType::kWallBlockType1) return kMachines.wall;
  if (type == BlockType::kDestructableWallBlockType1) return kMachines.lump;
  return kBlockerBlockTypes.contains(type) ? kMachines.pill : kMachines.block;
}

Block::Block(const BlockParams& params)
    : StateMachine(*this, machineOf(params.type)),
      type(params.type),
      sprite(SpriteBlock->newSprite(params.type)),
      points(scoreOf(params.type).points),
      pointsExtra(scoreOf(params.type).pointsExtra),
      number(params.number),
      hitPoints(params.hitPoints),
      cellWidth(params.width),
      cellHeight(params.height) {
  insert(sprite);
  sprite->x = cellWidth / 2;
  sprite->y = cellHeight * sprite->anchorY;
  if (number) {
    insert(QVStyle->newText(1, {.label = std::to_string(*number), .x = kNumberPlace.x, .y = kNumberPlace.y}));
  }
  resetState();
}

void Block::breathe(Point scale, double time, Easing curve, double delay) {
  startTransition(kBreath, QVTransitionImproved->to(*sprite, {.xScale = scale.x,
                                                              .yScale = scale.y,
                                                              .time = time,
                                                              .delay = delay,
                                                              .transition = curve,
                                                              .loopCount = kForever,
                                                              .loopDirection = LoopDirection::kBounce}));
}

void Block::awaken() {
  startAnimation(kBlockIdleSequence);
  sprite->xScale = sprite->yScale = kRestingScale;
  breathe({0.95, 0.98}, kBreathTime, Easing::kInOutQuad, someDelay());
  transitionWithInput(kBlockInputStand);
}

void Block::showSelected(const Params& params) {
  startAnimation(kBlockSelectedSequence, params.callback);
  sprite->xScale = sprite->yScale = kRestingScale;
  breathe({0.8, 1}, kSelectedTime, Easing::kOutQuad);
}

void Block::showDeselected() {
  startAnimation(kBlockDeselectedSequence);
  sprite->alpha = 1;
  sprite->xScale = sprite->yScale = kRestingScale;
  breathe({kRestingScale, 1}, kBreathTime, Easing::kInOutQuad);
}

/// Grows until it bursts, unless something else takes the block first.
void Block::showMarked(const Params& params) {
  showSelected({});
  const double cutShort = std::min(params.delay, 0.0);
  startTransition(kBreath, QVTransitionImproved->to(*sprite, {.xScale = kMarkedScale,
                                                              .yScale = kMarkedScale,
                                                              .time = std::max(kMarkedTime + cutShort, 0.0),
                                                              .delay = std::max(params.delay, 0.0),
                                                              .onComplete = [done = params.callback] { done(); },
                                                              .onCancel = [cut = params.onCutShort] { cut(); }}));
}

void Block::showCollected(const Params& params) {
  sprite->anchorX = sprite->anchorY = 0.5;
  sprite->xScale = sprite->yScale = 1;
  startTransition(kBreath,
                  QVTransitionImproved->to(*sprite, {.xScale = kVanished,
                                                     .yScale = kVanished,
                                                     .time = kVanishTime + kVanishTimeMore * app().random.real(),
                                                     .transition = Easing::kOutQuad,
                                                     .onComplete = [done = params.callback] { done(); }}));
}

void Block::beginAsWall() {
  sprite->xScale = sprite->yScale = kRestingScale;
  transitionWithInput(kBlockInputStand);
}

void Block::beginAsLump() {
  sprite->xScale = sprite->yScale = kRestingScale;
  transitionWithInput(kBlockInputStand);
  breathe({kRestingScale, 1}, kBreathTime, Easing::kInOutQuad, someDelay());
  if (hitPoints == 1) showDamaged(false);
}

void Block::takeDamage() {
  if (hitPoints) {
    --*hitPoints;
    showDamaged(true);
  }
  transitionWithInput(kBlockInputDamaged);
}

void Block::showDamaged(bool hasBurst) {
  sprite->xScale = sprite->yScale = kRestingScale;
  if (hitPoints == 1) {
    breathe({kRestingScale, 1}, kDamagedTime, Easing::kInOutQuad, someDelay());
    startAnimation(kBlockDamagedSequence);
  }
  if (hasBurst) burst();
}

/// It outlives the block, and so it stands on the stage.
void Block::burst() const {
  const Ref<Sprite> fusion = SpriteFusion->newSprite();
  const Point place = localToContent({cellWidth / 2, cellHeight / 2});
  app().stage.insert(fusion);
  fusion->x = place.x;
  fusion->y = place.y;
  fusion->xScale = fusion->yScale = kBurstScale;
  addSelfRemoveToSprite(*fusion, "ended");
  fusion->play();
}

// --- its picture -----------------------------------------------------------------------------------------------------

void Block::startAnimation(const char* sequence, Callback<> callback) {
  stopAnimation();
  animationCallback = std::move(callback);
  sprite->setSequence(sequence);
  if (animationCallback) {
    animationListener = sprite->addListener("sprite", *this, [this](SpriteEvent& event) {
      if (event.phase == "ended") stopAnimation();
    });
  }
  sprite->play();
}

void Block::stopAnimation() {
  sprite->pause();
  sprite->removeListener(std::exchange(animationListener, ListenerId::kNone));
  std::exchange(animationCallback, {})();
}

// --- what lies on it -------------------------------------------------------------------------------------------------

void Block::pushPowerUp(const Ref<PowerUp>& token) {
  token->x = kTokenPlace.x;
  token->y = kTokenPlace.y;
  insert(1, token);
  tokens.push_back(token);
}

Ref<PowerUp> Block::popPowerUp() {
  if (tokens.empty()) return {};
  const Ref<PowerUp> top = tokens.back();
  tokens.pop_back();
  top->detach();
  return top;
}

/// Off the display as a whole, so that what moves it ends without a word.
void Block::removeIndicator(Ref<DisplayObject>& indicator) {
  if (const Ref<DisplayObject> removed = std::exchange(indicator, {})) removed->detach();
}

void Block::makePrePowerUpIndicator() {
  removePrePowerUpIndicator();
  const Ref<Ring> ring = insert(make<Ring>());
  prePowerUpIndicator = ring;
  ring->move({.xScale = kRingPulse,
              .yScale = kRingPulse,
              .time = kRingGrowth,
              .transition = Easing::kInOutQuad,
              .loopCount = kForever,
              .loopDirection = LoopDirection::kBounce});
}

void Block::makeHintIndicator() {
  removeHintIndicator();
  const Ref<Ring> ring = insert(make<Ring>(kHintStart));
  hintIndicator = ring;
  const auto shrink = [this, &moved = *ring] {
    moved.move({.xScale = kHintStart, .yScale = kHintStart, .time = kRingGrowth, .onComplete = [this] {
                  removeHintIndicator();
                }});
  };
  ring->move({.xScale = 1, .yScale = 1, .time = kRingGrowth, .transition = Easing::kInOutQuad, .onComplete = shrink});
}

void Block::showPowerUpEffect(const Ref<DisplayObject>& indicator, bool isInFront) {
  removePowerUpEffect();
  indicator->x = sprite->x;
  indicator->y = sprite->y + (0.5 - sprite->anchorY) * sprite->height() * sprite->yScale;  // the middle of the picture
  if (isInFront) {
    insert(indicator);
  } else {
    insert(1, indicator);
  }
  powerUpEffectIndicator = indicator;
}

void Block::removePowerUpEffect() {
  if (const Ref<DisplayObject> removed = std::exchange(powerUpEffectIndicator, {})) removed->destroy();
}

Ref<Sprite> Block::makeOrb() const {
  const Ref<Sprite> orb = QVStyle->newSprite(
      {.imageSheet = kGameSheet,
       .x = sprite->width() / 2,
       .y = sprite->height() / 2,
       .sequences = {{.name = "orb", .frames = numberedImageNames("powerorb%02d", 1, 6), .time = 300}}});
  orb->play();
  return orb;
}
