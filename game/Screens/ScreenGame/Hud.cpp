#include "Hud.h"

#include "Colors.h"
#include "OutlinedText.h"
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
constexpr double kPanelMargin = 10, kPanelEnd = 16;

constexpr double kBonusTime = 500, kBonusRise = -50;
constexpr std::size_t kAboveGlass = 2;  // and below all else in the panel

Ref<Holder> newPanel(const char* style, const HolderParams& params = {}) {
  const Ref<Holder> panel = QVStyle->newHolder(style, params);
  tintPanel(*panel->background);
  return panel;
}

/// Moves the right end of a panel up to what is in it.
void shorten(Holder& panel, const char* picture, double contentEnd) {
  const double half = panel.background->width() / 2, end = contentEnd + kPanelMargin;
  if (end >= half) return;
  panel.background->isVisible = false;
  const auto insertPart = [&](double from, double to, double shift) {
    const auto window = panel.insert(make<Container>(to - from, panel.background->height()));
    window->x = (from + to) / 2 + shift;
    tintPanel(
        *window->insert(QVStyle->newImage({.name = picture, .imageSheet = kGameHudSheet, .x = -(from + to) / 2})));
  };
  insertPart(-half, end - kPanelEnd, 0);
  insertPart(half - kPanelEnd, half, end - half);
}

double random(int lowest, int highest) { return static_cast<double>(app().random.whole(lowest, highest)); }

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
  movesText = movesHolder->insert(
      QVStyle->newUpdatableText(hudTextStyle(30), {.x = kMovesText.x, .y = kMovesText.y, .align = Alignment::kCentre}));
}

void Hud::insertLevelNumber(int index) {
  const auto text = insert(QVStyle->newText(outlined("hudLevelText", 1), {.label = "Level " + std::to_string(index)}));
  text->x = screenLeft + text->width() / 2 + kLevelLeft;
  text->y = screenTop + kLevelRise * text->height();
}

void Hud::insertScore() {
  const auto holder = insert(newPanel("starsHolder", {.x = centerX + kScoreX}));
  holder->y = screenTop + holder->contentHeight() / 2 + kScoreTop;
  scoreText = holder->insert(
      QVStyle->newUpdatableText(hudTextStyle(15), {.x = kScoreText.x, .y = kScoreText.y, .align = Alignment::kCentre}));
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
  const Ref<HudGoal> goal = newHudGoal(level, holder->contentWidth());
  if (level.type == GoalKind::kGoalMatch || level.type == GoalKind::kGoalShape) {
    shorten(*holder, "hud_goal", goal->contentBounds().xMax);
  }
  goalGroup = gameObject_insert(holder->insert(goal));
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
  for (int i = 0; i < std::min(totalStars, kMostStars); ++i) {
    stars[static_cast<std::size_t>(i)]->setImageState(i < filled);
  }
}

void Hud::movesChangedListener(const MovesChange& change) {
  movesText->setValue(change.moves);
  if (change.bonusPointsPerExtraMove) showBonus(*change.bonusPointsPerExtraMove);
}

void Hud::restartGameListener() {
  starsChangedListener(0, kMostStars);
  goalGroup->reset();
}

/// Points for a move that was left: they rise out of a small burst, behind the number and those before them.
void Hud::showBonus(int points) {
  const Point place = {random(-20, 20), random(-10, 10)};
  const TextStyle white = outlined({.font = "gamefont", .size = 20, .color = {1}}, 1.5, rgb(200, 84, 0));
  const auto text = movesHolder->insert(
      kAboveGlass, QVStyle->newText(white, {.label = "+" + std::to_string(points), .x = place.x, .y = place.y}));
  text->xScale = text->yScale = 0.4;
  QVTransitionImproved->to(*text, {.alpha = 0, .time = kBonusTime, .transition = Easing::kInQuint});
  QVTransitionImproved->to(
      *text, {.y = kBonusRise, .xScale = 1, .yScale = 1, .time = kBonusTime, .onComplete = [](DisplayObject& shown) {
                shown.detach();
              }});

  const auto burst = movesHolder->insert(kAboveGlass, SpriteFusion->newSprite());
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
