#include "Hud.h"

#include "Colors.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVScreenDimensions.h"
#include "QVTransitionImproved.h"
#include "Random.h"
#include "Sheets.h"
#include "SpriteFusion.h"

namespace {

constexpr int kStars = 3;
constexpr double kStarOffsetX = 20;

constexpr double kBonusTime = 500, kBonusRise = -50;

TextStyle themed(double size) {
  return {.font = "gamefont", .size = size, .color = Colors::hudText[currentColorTheme()]};
}

double random(int lowest, int highest) { return static_cast<double>(app().random.whole(lowest, highest)); }

}  // namespace

Hud::Hud(const LevelRecord& level) {
  const auto pauseGame = [] {
    QVAudio->playSound(kSFXButtonIn);
    QVNotification->notify(kPauseNotification);
  };
  pauseButton = insert(QVStyle->newButton("HudPauseButton", {.id = "btPause", .onRelease = pauseGame}));
  pauseButton->x = screenRight - pauseButton->width() / 2;
  pauseButton->y = screenTop + pauseButton->height() / 2;

  movesHolder = insert(QVStyle->newHolder("movesHolder", {.x = screenRight - 70}));
  movesHolder->y = screenTop + movesHolder->contentHeight() / 2 + 10;
  movesText =
      movesHolder->insert(QVStyle->newUpdatableText(themed(30), {.x = 1, .y = -5, .align = Alignment::kCentre}));

  const auto levelText = insert(QVStyle->newText("hudLevelText", {.label = "Level " + std::to_string(level.index)}));
  levelText->x = screenLeft + levelText->width() / 2 + 5;
  levelText->y = screenTop + 0.4 * levelText->height();

  scoreHolder = insert(QVStyle->newHolder("starsHolder", {.x = centerX + 10}));
  scoreHolder->y = screenTop + scoreHolder->contentHeight() / 2 - 4;
  scoreText = scoreHolder->insert(QVStyle->newUpdatableText(themed(15), {.x = 2, .y = 6, .align = Alignment::kCentre}));
  const auto starGroup = scoreHolder->insert(make<Group>());
  starGroup->x = 1;
  starGroup->y = -6;
  for (int i = 1; i <= kStars; ++i) {
    stars.push_back(
        starGroup->insert(QVStyle->newStateImage({.imageSheet = kGameHudSheet,
                                                  .x = (i - 2) * kStarOffsetX,
                                                  .states = {{false, "hud_star_empty"}, {true, "hud_star_fill"}},
                                                  .initialState = false})));
  }

  goalsHolder = insert(QVStyle->newHolder("goalHolder"));
  goalsHolder->x = screenLeft + goalsHolder->contentWidth() / 2;
  goalsHolder->y = screenTop + goalsHolder->contentHeight() / 2 + 20;
  goalGroup = newHudGoal(level, goalsHolder->contentWidth());
  goalsHolder->insert(goalGroup);
  gameObject_insert(*goalGroup);
  goalGroup->reset();
}

/// Whom this listens to. Later ones are called first.
template <class Action>
void Hud::forEachListener(Action act) {
  act(kScoreChangedNotification, &Hud::scoreChangedListener);
  act(kStarsChangedNotification, &Hud::starsChangedListener);
  act(kMovesChangedNotification, &Hud::movesChangedListener);
  act(kGoalNotification, &Hud::goalEventListener);
  act(kRestartNotification, &Hud::restartGameListener);
}

void Hud::addEventListeners() {
  forEachListener(
      [this](const auto& notification, auto listener) { QVNotification->register_(notification, *this, listener); });
}

void Hud::removeEventListeners() {
  forEachListener(
      [this](const auto& notification, auto listener) { QVNotification->deregister(notification, *this, listener); });
}

void Hud::scoreChangedListener(int score) { scoreText->setValue(score, 100, 10); }

void Hud::starsChangedListener(int filled, int totalStars) {
  for (int i = 0; i < std::min(totalStars, kStars); ++i) {
    stars[static_cast<std::size_t>(i)]->setImageState(i < filled);
  }
}

void Hud::movesChangedListener(const MovesChange& change) {
  movesText->setValue(change.moves);
  if (change.bonusPointsPerExtraMove) showBonus(*change.bonusPointsPerExtraMove);
}

/// Points for a move that was left: they rise out of a small burst.
void Hud::showBonus(int points) {
  const Point place = {random(-20, 20), random(-10, 10)};
  const TextStyle white{.font = "gamefont", .size = 20, .color = {1}};
  const auto text =
      movesHolder->insert(QVStyle->newText(white, {.label = "+" + std::to_string(points), .x = place.x, .y = place.y}));
  text->xScale = text->yScale = 0.4;
  QVTransitionImproved->to(*text, {.alpha = 0, .time = kBonusTime, .transition = Easing::kInQuint});
  QVTransitionImproved->to(
      *text, {.y = kBonusRise, .xScale = 1, .yScale = 1, .time = kBonusTime, .onComplete = [](DisplayObject& shown) {
                shown.detach();
              }});

  const auto burst = movesHolder->insert(SpriteFusion->newSprite());
  burst->x = place.x;
  burst->y = place.y;
  burst->xScale = burst->yScale = 0.2;
  burst->play();
  QVTransitionImproved->to(*burst, {.alpha = 0, .time = kBonusTime, .transition = Easing::kInQuint});
  QVTransitionImproved->to(*burst, {.xScale = 0.5,
                                    .yScale = 0.5,
                                    .rotation = random(-50, 50),
                                    .time = kBonusTime,
                                    .onComplete = [](DisplayObject& shown) { shown.detach(); }});
}
