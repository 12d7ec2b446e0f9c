#include "Game.h"

#include <algorithm>
#include <utility>

#include "Constants.h"
#include "GiftsManager.h"
#include "ParticlePreset.h"
#include "PlayRecords.h"
#include "QVAnalytics.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVCredits.h"
#include "QVHighScoresManager.h"
#include "QVScreenDimensions.h"
#include "QVSettings.h"
#include "QVStyle.h"
#include "QVTouchLocker.h"
#include "QVTransitionImproved.h"
#include "Random.h"
#include "Tiers.h"
#include "TutorialOverlay.h"

namespace {

constexpr int kHiddenRows = 9;  // above, where new blocks come from
constexpr double kBlockSize = 44;
constexpr Point kGridPlace = {7, -320};

constexpr double kOneStar = 0.2, kTwoStars = 0.7;  // of the score for three
constexpr int kRewardForStar = 50, kAltRewardForStar = 10;

constexpr char kUpdateStars[] = "updateStars", kOffer[] = "outOfMoves";
constexpr double kStarsTick = 100, kOfferDelay = 500, kOfferTick = 50;
constexpr double kLockMargin = 8;

// From the upper left corner of the screen, near the panel of the goal.
constexpr Point kPillTarget = {70, 70}, kShapeTarget = {100, 80};

constexpr double kPointsGrowth = 50, kPointsRise = 800, kPointsFade = 400, kPointsHeight = 30;
constexpr double kPillUp = 200, kPillDown = 400;
constexpr double kShapeFlight = 400;

LevelRecord& chosenLevel() { return *GameLevelsManager->getLevel(); }

GridParams gridParams(const LevelRecord& level, const Boosts& boosts) {
  GridParams params{.columns = kGridColumns,
                    .rows = kGridRows,
                    .rowsOffset = kHiddenRows,
                    .blockWidth = kBlockSize,
                    .blockHeight = kBlockSize,
                    .initialConfiguration = level.gridConfiguration,
                    .moves = level.moves,
                    .boosts = boosts};
  if (level.type == GoalKind::kGoalOoze) params.oozeConfiguration = level.goalParams.oozeConfiguration;
  if (level.type == GoalKind::kGoalCollect) params.maxPills = level.goalParams.amount;
  return params;
}

}  // namespace

Game::Game(const Boosts& chosen) : level(chosenLevel()), boosts(chosen) {
  hud = insert(make<Hud>(level));
  hud->addEventListeners();
  grid = insert(make<Grid>(gridParams(level, boosts)));
  grid->x = kGridPlace.x;
  grid->y = kGridPlace.y;
  grid->addEventListeners();

  resetVariables();
  grid->init();
  checkLevelGoals();
  initShapes();
  QVAudio->stopSound(kBGMMenu);
  QVAudio->playSound(kBGMGame);
  if (level.tutorial) insert(make<TutorialOverlay>(*level.tutorial));
}

/// Later ones are called first.
void Game::addEventListeners() {
  listen(kGridRemovedBlocksNotification, &Game::gridRemovedBlocksListener);
  listen(kGridJoinedBlocksNotification, &Game::gridJoinedBlocksListener);
  listen(kGridCompletedShapeNotification, &Game::gridCompletedShapeListener);
  listen(kGridRemovedBlockWithPowerUpNotification, &Game::gridRemovedBlockWithPowerUpListener);
  listen(kGridRemovedOozeNotification, &Game::checkLevelGoals);
  listen(kGridExtraMovesBonus, &Game::gridExtraMovesBonus);
  listen(kPostWinGameFinishedNotification, &Game::postWin);
  listen(kGridFirstMoveNotification, &Game::gridFirstMoveListener);
  listen(kGiveUpNotification, &Game::lose);
  listen(kMoreMovesNotification, &Game::moreMovesListener);
  listen(kPauseNotification, &Game::pauseGame);
  listen(kRestartNotification, &Game::restart);
  listen(kResumeNotification, &Game::resumeGame);
  listen(kMovesChangedNotification, &Game::movesChangedListener);
}

void Game::removeEventListeners() { stopListening(); }

// --- a play ----------------------------------------------------------------------------------------------------------

void Game::resetVariables() {
  ++play;
  currentScore = continueCount = bonusMoves = flyingPills = 0;
  typeBlocksCount.clear();
  shapes.clear();
  won = lost = finished = isFirstWin = false;
  stopTimer(kOffer);
  unlockTouch(*this);
  increaseScore(0);
  setWave(level.initialWave);
  hud->setPauseEnabled(true);
  giveLifeBack |= GiftsManager->numberOfGifts() > GiftsManager->numberOfMaxGifts();
}

void Game::setWave(int index) { grid->setBlocks(level.waves.at(static_cast<std::size_t>(index) - 1)); }

void Game::initShapes() {
  if (level.goalParams.shapes.empty()) return;
  shapes = level.goalParams.shapes;
  grid->setShapes(shapes);
  QVNotification->notify(kGoalNotification, goalProgress());
}

void Game::restart() {
  resetVariables();
  if (winAnimation) std::exchange(winAnimation, {})->destroy();
  if (loseAnimation) std::exchange(loseAnimation, {})->destroy();
  grid->clear();
  grid->init();
  grid->removeEventListeners();
  grid->addEventListeners();
  initShapes();
  checkLevelGoals();
}

/// What flies to the goal goes on, and may win the play.
void Game::pauseGame() {
  pauseAllTimers();
  grid->pause();
}
void Game::resumeGame() {
  resumeAllTimers();
  grid->resume();
}

void Game::teardown() {
  settleWin();
  ++play;
  stopAllTimers();
  cancelAllTransitions();
  hud->removeEventListeners();
  ParticleTrail->deleteEmitters();
  grid->stop();
  grid->clear();
  app().touches.releaseFocus();
}

// --- counting --------------------------------------------------------------------------------------------------------

int Game::count(BlockType type) const {
  const auto found = typeBlocksCount.find(type);
  return found == typeBlocksCount.end() ? 0 : found->second;
}

void Game::increaseScore(int value) {
  currentScore += value;
  QVNotification->notify(kScoreChangedNotification, currentScore);
}

void Game::gridJoinedBlocksListener(const std::vector<Ref<Block>>& blocks, const Ref<Block>& last) {
  int points = 0, pointsExtra = 0;
  for (const Ref<Block>& block : blocks) {
    points = std::max(points, block->points);
    pointsExtra = std::max(pointsExtra, block->pointsExtra);
    ++typeBlocksCount[block->type];
  }
  const int score = points + (static_cast<int>(blocks.size()) - kShortestChain) * pointsExtra;
  makePointsAnimation(score, *last);
  increaseScore(score);
  checkLevelGoals();
}

void Game::gridRemovedBlockWithPowerUpListener(const Ref<Block>& block) {
  ++typeBlocksCount[block->type];
  makePointsAnimation(block->pointsExtra, *block);
  increaseScore(block->pointsExtra);
  checkLevelGoals();
}

void Game::gridExtraMovesBonus(int score) {
  ++bonusMoves;
  increaseScore(score);
}

void Game::gridRemovedBlocksListener(const std::vector<Ref<Block>>& pills) {
  for (const Ref<Block>& pill : pills) flyPill(pill);
}

/// It dips down first, and then flies to the goal, where it counts.
void Game::flyPill(const Ref<Block>& pill) {
  const Point start = contentToLocal(grid->localToContent({pill->x, pill->y}));
  const Point target = {screenLeft + kPillTarget.x, screenTop + kPillTarget.y};
  const Point turn = {(start.x + target.x) / 2, start.y + static_cast<double>(app().random.whole(15, 50))};
  insertApart(pill);
  pill->x = start.x;
  pill->y = start.y;
  ++flyingPills;
  QVAudio->playSound(kSFXCrystal);

  const auto arrive = [this, pill] {
    --flyingPills;
    ++typeBlocksCount[pill->type];
    increaseScore(pill->points);
    checkLevelGoals();
  };
  fly(pill, turn, target, [pill, counted = inThisPlay(arrive)] {
    pill->destroy();
    counted();
  });
  const Ref<Emitter> trail = newTrail(start);
  fly(trail, turn, target, [trail] { ParticleTrail->stopEmitter(trail->name); });
}

Ref<Emitter> Game::newTrail(Point start) {
  const Ref<Emitter> trail = insert(ParticleTrail->retrieveEmitter());
  trail->x = start.x;
  trail->y = start.y;
  ParticleTrail->startEmitter(trail->name);
  return trail;
}

/// Two halves of an arc.
void Game::fly(const Ref<DisplayObject>& object, Point turn, Point target, Callback<> onArrival) {
  transitionTo(*object, {.y = turn.y, .time = kPillUp, .transition = Easing::kOutQuad});
  transitionTo(*object, {.x = turn.x, .time = kPillUp, .onComplete = [this, object, target, onArrival] {
                           transitionTo(*object, {.y = target.y, .time = kPillDown, .transition = Easing::kInQuad});
                           transitionTo(*object, {.x = target.x, .time = kPillDown, .onComplete = onArrival});
                         }});
}

void Game::gridCompletedShapeListener(const CompletedShape& shape) {
  const Point start = contentToLocal(grid->localToContent({shape.x, shape.y}));
  const Ref<Emitter> trail = newTrail(start);
  transitionTo(*trail, {.x = screenLeft + kShapeTarget.x,
                        .y = screenTop + kShapeTarget.y,
                        .time = kShapeFlight,
                        .transition = Easing::kInQuad,
                        .onComplete = [trail, score = inThisPlay([this] { increaseScore(kShapeScore); })] {
                          ParticleTrail->stopEmitter(trail->name);
                          score();
                        }});

  const auto text = insert(QVStyle->newText("InGameShapeCompleteScore",
                                            {.label = "+" + std::to_string(kShapeScore), .x = centerX, .y = centerY}));
  QVTransitionImproved->to(*text, {.y = -50, .time = 2500, .delta = true});
  QVTransitionImproved->to(
      *text,
      {.alpha = 0, .time = 2000, .delay = 500, .transition = Easing::kOutQuint, .onComplete = [](DisplayObject& shown) {
         shown.detach();
       }});

  --shapes.at(static_cast<std::size_t>(shape.shapeIndex) - 1).amount;
  checkLevelGoals();
}

void Game::makePointsAnimation(int points, const Block& block) {
  if (points == 0) return;
  const char* const style = points > 0 ? "PositivePointsText" : "NegativePointsText";
  const Point place = contentToLocal(
      grid->localToContent({block.x + block.sprite->width() / 2 - 3, block.y + block.sprite->height() / 2}));
  const auto text = insert(
      QVStyle->newText(style, {.label = (points > 0 ? "+" : "") + std::to_string(points), .x = place.x, .y = place.y}));
  text->xScale = text->yScale = 0.01;
  const auto rise = [this](DisplayObject& shown) {
    transitionTo(shown, {.alpha = 0, .time = kPointsFade, .delay = kPointsRise - kPointsFade});
    transitionTo(shown, {.y = -kPointsHeight,
                         .time = kPointsRise,
                         .delta = true,
                         .transition = Easing::kOutQuad,
                         .onComplete = [](DisplayObject& gone) { gone.destroy(); }});
  };
  transitionTo(*text, {.xScale = 1, .yScale = 1, .time = kPointsGrowth, .onComplete = rise});
}

void Game::gridFirstMoveListener() { GiftsManager->consumeAGift(); }

// --- the goal --------------------------------------------------------------------------------------------------------

void Game::checkLevelGoals() {
  if (isOver()) return;
  if (level.type == GoalKind::kGoalShape && shapes.empty()) return;
  if (isGoalReached()) win();
  QVNotification->notify(kGoalNotification, goalProgress());
}

bool Game::isGoalReached() const {
  const GoalParams& goal = level.goalParams;
  switch (level.type) {
    case GoalKind::kGoalScore:
      return currentScore >= goal.score;
    case GoalKind::kGoalMatch:
      return std::ranges::all_of(
          goal.matches, [this](const GoalParams::Match& match) { return count(match.blockType) >= match.amount; });
    case GoalKind::kGoalCollect:
      return count(BlockType::kBlockerBlockType2) >= goal.amount;
    case GoalKind::kGoalShape:
      return std::ranges::all_of(shapes, [](const ShapeGoal& shape) { return shape.amount <= 0; });
    case GoalKind::kGoalOoze:
      return grid->getOozeCount() <= 0;
  }
  return false;
}

GoalProgress Game::goalProgress() const {
  return {.goalType = level.type,
          .score = currentScore,
          .goalScore = level.goalParams.score,
          .matches = typeBlocksCount,
          .amount = count(BlockType::kBlockerBlockType2),
          .goalAmount = level.goalParams.amount,
          .shapes = shapes,
          .ooze = grid->getOozeCount()};
}

int Game::getStars() const {
  if (lost) return 0;
  const double part = static_cast<double>(currentScore) / level.threeStarsScore;
  if (part >= 1) return kMostStars;
  if (part >= kTwoStars) return 2;
  return part >= kOneStar ? 1 : 0;
}

// --- won -------------------------------------------------------------------------------------------------------------

void Game::win() {
  if (isOver()) return;
  won = true;
  if (giveLifeBack || GiftsManager->numberOfGifts() < GiftsManager->numberOfMaxGifts()) GiftsManager->addAGift();
  completeLevel();
  grid->removeEventListeners();
  hud->setPauseEnabled(false);
  winAnimation = insert(make<GameWinAnimation>());
  winAnimation->play(inThisPlay([this] {
    if (!finished) grid->initPostWinLoop();
  }));
  const bool isPaused = grid->gameObject_state() == GameObjectState::kStatePaused;  // the last pill was on its way
  if (isPaused) winAnimation->gameObject_pause();
  startTimer(
      kUpdateStars, kStarsTick, [this] { updateStars(); }, 0);
}

/// The player has been told, so it counts, whatever comes between.
void Game::completeLevel() {
  isFirstWin = !level.progress().isCompleted();
  bestStars = level.progress().stars();
  givenStars = givenCoins = {};
  level.progress().setCompleted();
  if (isFirstWin && level.nextIndex) {
    QVSettings->write(kLastLevelReached, *level.nextIndex, true);
    GameLevelsManager->setLevelLockedByIndex(*level.nextIndex, false);
    mapShouldAnimate = true;
  }
  updateStars();
}

void Game::updateStars() {
  const int stars = getStars();
  QVNotification->notify(kStarsChangedNotification, stars, kMostStars);
  if (stars != givenStars) giveStars(stars);
}

/// As soon as they light up: all of them are worth more when there are more than ever before.
void Game::giveStars(int stars) {
  const int coins = stars * (stars > bestStars ? kRewardForStar : kAltRewardForStar);
  level.progress().setStars(std::max(stars, bestStars));
  QVCredits->addCredits(kCreditCoins, coins - givenCoins.value_or(0));
  QVSettings->save();
  givenStars = stars;
  givenCoins = coins;
}

/// The moves that are left are counted at once.
void Game::settleWin() {
  if (!won || finished) return;
  increaseScore(std::max(grid->movesLeft - bonusMoves, 0) * kPointsPerMove);
  postWin();
}

void Game::postWin() {
  if (finished) return;
  stopTimer(kUpdateStars);
  updateStars();
  finish();
  logEnd("gameWin_");
}

void Game::finish() {
  finished = true;
  grid->stop();
  QVHighScoresManager->addScoreToCategory(level.highScoreCategory, currentScore);
  QVNotification->notify(kGameOverNotification, {.completed = won,
                                                 .score = currentScore,
                                                 .highScore = highScoreOf(level).value_or(currentScore),
                                                 .stars = givenStars,
                                                 .coins = givenCoins,
                                                 .mapShouldAnimate = mapShouldAnimate,
                                                 .firstWin = isFirstWin});
}

// --- or lost ---------------------------------------------------------------------------------------------------------

void Game::lose() {
  if (isOver()) return;
  lost = true;
  grid->removeEventListeners();
  finish();
  logEnd("gameLose_");
}

void Game::makeLoseAnimation(Callback<> onComplete) {
  if (loseAnimation) return;
  loseAnimation = insert(make<GameLoseAnimation>());
  loseAnimation->x = centerX;
  loseAnimation->y = centerY;
  loseAnimation->play(std::move(onComplete));
}

/// The last chain may still win: the offer waits for all that it set off.
void Game::movesChangedListener() {
  if (!grid->outOfMoves()) return;
  lockGlobalTouch(*this, kLockMargin);
  startTimer(kOffer, kOfferDelay, [this] { offerMoreMoves(); });
}

void Game::offerMoreMoves() {
  if (!isOver() && (!grid->isAtRest() || flyingPills > 0)) {
    startTimer(kOffer, kOfferTick, [this] { offerMoreMoves(); });
    return;
  }
  QVNotification->notify(kOutOfMovesNotification, ++continueCount);
  unlockTouch(*this);
}

void Game::moreMovesListener(int extraMoves) { grid->addMoves(extraMoves); }

void Game::logEnd(const char* event) const {
  Record parameters = boostsForAnalytics(boosts);
  parameters.set("moves", grid->moves);
  parameters.set("scoreTier", getTierForScore(currentScore));
  QVAnalytics->logEvent(event + std::to_string(level.index), parameters);
}
