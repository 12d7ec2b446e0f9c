#include "Hud.h"

#include "Colors.h"
#include "OutlinedText.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVScreenDimensions.h"
#include "Sheets.h"

namespace {

// From the corners of the screen, or from the middle of a panel.
constexpr double kMovesRight = 70, kMovesTop = 10;
constexpr Point kMovesText = {1, -5};
constexpr double kLevelLeft = 5, kLevelRise = 0.4;  // of the height of the text
constexpr double kScoreX = 10, kScoreTop = 1;       // from the middle of the screen
constexpr Point kScoreText = {2, 6}, kStarsPlace = {1, -6};
constexpr double kStarOffsetX = 20;
constexpr double kGoalTop = 20;

constexpr double kLeap = 1.35, kLeapTime = 250;

Ref<Holder> newPanel(const char* style, const HolderParams& params = {}) {
  const Ref<Holder> panel = QVStyle->newHolder(style, params);
  tintPanel(*panel->background);
  return panel;
}

}  // namespace

void leap(LivingGroup& owner, DisplayObject& object, const std::string& name, double size) {
  object.xScale = object.yScale = kLeap * size;
  owner.transitionTo(object, {.xScale = size, .yScale = size, .time = kLeapTime, .transition = Easing::kOutBack}, name);
}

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
  const auto holder = insert(newPanel("movesHolder", {.label = "MOVES", .x = screenRight - kMovesRight}));
  holder->y = screenTop + holder->contentHeight() / 2 + kMovesTop;
  movesText = holder->insert(newHudNumber(30, kMovesText));
}

void Hud::insertLevelNumber(int index) {
  const auto text = insert(QVStyle->newText(outlined("hudLevelText", 1), {.label = "Level " + std::to_string(index)}));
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
  goalGroup = gameObject_insert(holder->insert(newHudGoal(level)));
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
    StateImage& star = *stars[static_cast<std::size_t>(i)];
    const bool isFilled = i < filled;
    if (isFilled && star.imageState() == StateKey(false)) leap(*this, star, "star" + std::to_string(i));
    star.setImageState(isFilled);
  }
}

void Hud::movesChangedListener(const MovesChange& change) {
  movesText->setValue(change.moves);
  if (change.bonusPointsPerExtraMove) leap(*this, *movesText, "moves");
}

void Hud::restartGameListener() {
  starsChangedListener(0, kMostStars);
  goalGroup->reset();
}
