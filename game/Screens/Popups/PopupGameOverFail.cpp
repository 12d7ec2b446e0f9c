#include "PopupGameOverFail.h"

#include "GiftsManager.h"
#include "Places.h"
#include "PopupHeartsOffer.h"
#include "QVAds.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVTransitionImproved.h"
#include "Sheets.h"

namespace {

constexpr double kTitleY = -165;
constexpr double kRowY = 35;
constexpr double kSadZibbsX = -90, kLifeX = 95;  // in the row
constexpr double kMarkRight = 18, kMarkUp = 18;  // from the middle of the life
constexpr double kMapX = -65, kRetryX = 65, kButtonsY = 120;

constexpr double kStarsDelay = 500;
constexpr double kMarkDelay = 600, kMarkTime = 800;

}  // namespace

PopupGameOverFail::PopupGameOverFail(ContentStack& host, const Params& params)
    : PopupGameOver(host, params, kSFXGameOverFail) {
  for (int i = 1; i <= kMostStars; ++i) {
    startTransition(
        QVTransitionImproved->from(*insertStar(i, "star_off"), {.alpha = 0, .time = kStarTime, .delay = kStarsDelay}));
  }
  insert(QVStyle->newHolder("BoxTitleHolder",
                            {.label = "LEVEL " + std::to_string(params.level) + " FAILED", .x = 0, .y = kTitleY}));
  insertLostLife();
  insert(QVStyle->newButton("pauseMenu",
                            {.x = kMapX, .y = kButtonsY, .id = "btClose", .onRelease = [this] { openMap(); }}));
  insert(QVStyle->newButton("loseGameRetry",
                            {.x = kRetryX, .y = kButtonsY, .id = "btRetry", .onRelease = [this] { retry(); }}));
}

void PopupGameOverFail::insertLostLife() {
  const auto row = insertRow("coinShopButtonBox", kRowY);
  row->insert(QVStyle->newImage({.name = "icon_sadzizivud", .imageSheet = kPopupSheet, .x = kSadZibbsX}));
  TextStyle style = configQVStyle->text.at("coinsShopText");
  style.size = 16;
  row->insert(QVStyle->newText(style, {.label = "You lost a life!"}));
  row->insert(QVStyle->newImage({.name = "icon_lifelostsingle", .imageSheet = kPopupSheet, .x = kLifeX}));
  lifeLostMinusMark = row->insert(QVStyle->newImage(
      {.name = "icon_lifelost_number", .imageSheet = kPopupSheet, .x = kLifeX + kMarkRight, .y = -kMarkUp}));
  lifeLostMinusMark->isVisible = false;
}

void PopupGameOverFail::onStart() {
  PopupGameOver::onStart();
  if (GiftsManager->numberOfGifts() == 0) QVAds->showInterstitialIfNoCredits("GameOverScreen");
}

void PopupGameOverFail::onShown() {
  lifeLostMinusMark->isVisible = true;
  startTransition(QVTransitionImproved->from(
      *lifeLostMinusMark,
      {.xScale = 0.001, .yScale = 0.001, .time = kMarkTime, .delay = kMarkDelay, .transition = Easing::kOutElastic}));
}

/// An advert must not come upon the screen that follows.
void PopupGameOverFail::onStop() { QVAds->ignorePendingInterstitial(); }

void PopupGameOverFail::retry() {
  if (GiftsManager->numberOfGifts() <= 0) {
    stack.push<PopupHeartsOffer>();
    return;
  }
  QVAudio->playSound(kSFXButton);
  finish();
  QVNotification->notify(kRestartNotification);
}

void PopupGameOverFail::openMap() {
  QVAudio->playSound(kSFXButtonOut);
  finish();
  QVNotification->notify(kExitGameNotification, mapScreenScriptFile);
}
