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

// From the corners of the screen, or from the middle of a panel.
constexpr double kMovesRight = 70, kMovesTop = 10;
constexpr Point kMovesText = {1, -5};
constexpr double kLevelLeft = 5, kLevelRise = 0.4;  // of the height of the text
constexpr double kScoreX = 10, kScoreTop = -4;      // from the middle of the screen
constexpr Point kScoreText = {2, 6}, kStarsPlace = {1, -6};
constexpr double kStarOffsetX = 20;
constexpr double kGoalTop = 20;

constexpr double kBonusTime = 500, kBonusRise = -50;

double random(int lowest, int highest) { return static_cast<double>(app().random.whole(lowest, highest)); }

Ref<Holder> newPanel(const char* style, const HolderParams& params = {}) {
  const Ref<Holder> panel = QVStyle->newHolder(style, params);
  tintPanel(*panel->background);
  return panel;
}

}  // namespace

Hud::Hud(const LevelRecord& level) {
  insertPauseButton();
  insertMoves();
  insertLevelNumber(level.index);
  insertScore();
  insertGoal(level);
}

void Hud::insertPauseButton() {
  const auto pauseGame = [] {
    QVAudio->playSound(kSFXButtonIn);
    QVNotification->notify(kPauseNotification);
  };
  pauseButton = insert(QVStyle->newButton("HudPauseButton", {.id = "btPause", .onRelease = pauseGame}));
  pauseButton->x = screenRight - pauseButton->width() / 2;
  pauseButton->y = screenTop + pauseButton->height() / 2;
}

void Hud::insertMoves() {
  movesHolder = insert(newPanel("movesHolder", {.label = "MOVES", .x = screenRight - kMovesRight}));
  movesHolder->y = screenTop + movesHolder->contentHeight() / 2 + kMovesTop;
  movesText = movesHolder->insert(newHudNumber(30, kMovesText));
}

void Hud::insertLevelNumber(int index) {
  const auto text = insert(QVStyle->newText("hudLevelText", {.label = "Level " + std::to_string(index)}));
  text->x = screenLeft + text->width() / 2 + kLevelLeft;
  text->y = screenTop + kLevelRise * text->height();
}

void Hud::insertScore() {
  const auto holder = insert(newPanel("starsHolder", {.x = centerX + kScoreX}));
  holder->y = screenTop + holder->contentHeight() / 2 + kScoreTop;
  scoreText = holder->insert(newHudNumber(15, kScoreText));
  const auto row = holder->insert(make<Group>());
  row->x = kStarsPlace.x;
  row->y = kStarsPlace.y;
  for (int i = 1; i <= kMostStars; ++i) {
    stars.push_back(row->insert(QVStyle->newStateImage({.imageSheet = kGameHudSheet,
                                                        .x = (i - 2) * kStarOffsetX,
                                                        .states = {{false, "hud_star_empty"}, {true, "hud_star_fill"}},
                                                        .initialState = false})));
  }
}

void Hud::insertGoal(const LevelRecord& level) {
  const auto holder = insert(newPanel("goalHolder"));
  holder->x = screenLeft + holder->contentWidth() / 2;
  holder->y = screenTop + holder->contentHeight() / 2 + kGoalTop;
  goalGroup = gameObject_insert(holder->insert(newHudGoal(level, holder->contentWidth())));
  goalGroup->reset();
}

/// Later ones are called first.
void Hud::addEventListeners() {
  listen(kScoreChangedNotification, &Hud::scoreChangedListener);
  listen(kStarsChangedNotification, &Hud::starsChangedListener);
  listen(kMovesChangedNotification, &Hud::movesChangedListener);
  listen(kGoalNotification, &Hud::goalEventListener);
  listen(kRestartNotification, &Hud::restartGameListener);
}

void Hud::removeEventListeners() { stopListening(); }

void Hud::scoreChangedListener(int score) { scoreText->setValue(score, 100, 10); }

void Hud::starsChangedListener(int filled, int totalStars) {
  for (int i = 0; i < std::min(totalStars, kMostStars); ++i) {
    stars[static_cast<std::size_t>(i)]->setImageState(i < filled);
  }
}

void Hud::movesChangedListener(const MovesChange& change) {
  movesText->setValue(change.moves);
  if (change.bonusPointsPerExtraMove) showBonus(*change.bonusPointsPerExtraMove);
}

/// Points for a move that was left: they rise out of a small burst, behind the number of the moves.
void Hud::showBonus(int points) {
  const Point place = {random(-20, 20), random(-10, 10)};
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

  const TextStyle white{.font = "gamefont", .size = 20, .color = {1}};
  const auto text =
      movesHolder->insert(QVStyle->newText(white, {.label = "+" + std::to_string(points), .x = place.x, .y = place.y}));
  text->xScale = text->yScale = 0.4;
  QVTransitionImproved->to(*text, {.alpha = 0, .time = kBonusTime, .transition = Easing::kInQuint});
  QVTransitionImproved->to(
      *text, {.y = kBonusRise, .xScale = 1, .yScale = 1, .time = kBonusTime, .onComplete = [](DisplayObject& shown) {
                shown.detach();
              }});
  movesText->toFront();
}

void Hud::restartGameListener() {
  starsChangedListener(0, kMostStars);
  goalGroup->reset();
}
