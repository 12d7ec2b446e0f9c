#include "PopupGameOverWin.h"

#include "CoinsHolder.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVRating.h"
#include "QVTransitionImproved.h"
#include "Sheets.h"

namespace {

constexpr double kTitleY = -165, kLetteringY = -168;
constexpr double kBestY = 1;
constexpr double kCoinsY = 45, kCoinWidth = 34, kCoinGap = 8;
constexpr double kRetryX = -70, kNextX = 59, kButtonsY = 120;

constexpr double kStarInterval = 500, kTurnTime = 2000;

}  // namespace

PopupGameOverWin::PopupGameOverWin(ContentStack& host, const Params& params)
    : PopupGameOver(host, params, kSFXGameOverWin), level(params.level), firstWin(params.result.firstWin) {
  const auto retry = [this] {
    QVAudio->playSound(kSFXButton);
    finish();
    QVNotification->notify(kRestartNotification);
  };
  const auto next = [this, mapShouldAnimate = params.result.mapShouldAnimate] {
    QVAudio->playSound(kSFXButton);
    finish();
    QVNotification->notify(kNextLevelNotification, mapShouldAnimate);
  };
  insertTitle();
  insertStars(params.result.stars.value_or(0));
  insert(QVStyle->newText("pauseText2", {.label = "Best: " + std::to_string(params.result.highScore), .y = kBestY}));
  insertCoins(params.result.coins.value_or(0));
  insert(QVStyle->newButton("pauseRetry", {.x = kRetryX, .y = kButtonsY, .id = "btRetry", .onRelease = retry}));
  insert(QVStyle->newButton("popupNextButton", {.x = kNextX, .y = kButtonsY, .id = "btNext", .onRelease = next}));
}

void PopupGameOverWin::insertTitle() {
  insert(QVStyle->newImage({.name = "title_holder", .imageSheet = kPopupSheet, .y = kTitleY}));
  const TextStyle black{.font = "gamefont", .size = 20, .color = {0}};
  insert(QVStyle->newText(black, {.label = "LEVEL " + std::to_string(level), .y = kLetteringY}));
}

/// Those that were earned spring up with a sound and go on turning.
void PopupGameOverWin::insertStars(int earned) {
  for (int i = 1; i <= kMostStars; ++i) {
    const double delay = kStarInterval * i;
    if (i > earned) {
      const auto star = insertStar(i, "star_off");
      startTransition(QVTransitionImproved->from(*star, {.alpha = 0, .time = kStarTime, .delay = delay}));
      continue;
    }
    const auto star = insertStar(i, "star_on");
    const auto playSound = [i] { QVAudio->playSound(kSFXGameOverStars[static_cast<std::size_t>(i - 1)]); };
    startTransition(QVTransitionImproved->from(*star, {.xScale = 0.0001,
                                                       .yScale = 0.0001,
                                                       .time = kStarTime,
                                                       .delay = delay,
                                                       .transition = Easing::kOutElastic,
                                                       .onStart = playSound}));
    startTransition(QVTransitionImproved->to(
        *star, {.rotation = 360, .time = kTurnTime, .delay = kStarInterval, .loopCount = kForever}));
  }
}

/// The coin and the amount have their middle in that of the box.
void PopupGameOverWin::insertCoins(int coins) {
  const auto amount = insert(QVStyle->newText("hudMoves", {.label = std::to_string(coins), .y = kCoinsY}));
  amount->x = (kCoinWidth + kCoinGap) / 2;
  insert(newTurningCoin(-(amount->width() + kCoinGap) / 2 - kCoinInPicture, kCoinsY));
}

void PopupGameOverWin::onShown() {
  if (firstWin) QVRating->logEvent("levelWin", level);
}
