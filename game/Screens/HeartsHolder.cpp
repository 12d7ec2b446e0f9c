#include "HeartsHolder.h"

#include <cmath>

#include "Format.h"
#include "GiftsManager.h"
#include "Sheets.h"

namespace {

constexpr double kFromLeft = 65, kFromTop = 25;
constexpr double kHeartX = -8, kNextX = -1, kNextY = 5;
constexpr double kFullY = -1, kCountingY = -7;  // of the number, with and without the time below it

constexpr char kNoHeart[] = "noHeartSequence", kIdle[] = "heartIdleSequence";

std::string timeText(double seconds) {
  return formatText("%2.2dm%2.2ds", std::floor(seconds / 60), std::fmod(seconds, 60));
}

}  // namespace

HeartsHolder::HeartsHolder(Callback<> onRelease, GameObjectNotifications signals) : LivingGroup(std::move(signals)) {
  x = screenLeft + kFromLeft;
  y = screenTop + kFromTop;
  insert(QVStyle->newButton("heartsShopButton",
                            {.id = "btHearts", .onRelease = [onRelease = std::move(onRelease)] { onRelease(); }}));
  heartsText = insert(QVStyle->newText("heartsHolder", {.label = "0"}));
  heartSprite = insert(QVStyle->newSprite(
      {.imageSheet = kMapHudSheet,
       .x = kHeartX,
       .sequences = {{.name = kNoHeart, .frames = {"hud_life_icon4", "hud_life_icon5"}, .time = 400},
                     {.name = kIdle,
                      .frames = {"hud_life_icon1", "hud_life_icon2", "hud_life_icon3", "hud_life_icon2"},
                      .time = 700}}}));
  heartsNextText = insert(QVStyle->newText("nextHeartText", {.x = kNextX, .y = kNextY}));
  timeToUpdateCallback();
}

void HeartsHolder::timeToUpdateCallback() {
  const int hearts = GiftsManager->numberOfGifts();
  const char* const sequence = hearts > 0 ? kIdle : kNoHeart;
  if (heartSprite->sequence() != sequence) heartSprite->setSequence(sequence);
  heartSprite->play();
  const bool isFull = hearts >= GiftsManager->numberOfMaxGifts();
  heartsText->setText(std::to_string(hearts));
  heartsText->y = isFull ? kFullY : kCountingY;
  heartsNextText->setText(isFull ? "" : timeText(GiftsManager->timeToUpdate()));
}

void HeartsHolder::onStart() {
  timeToUpdateCallback();
  listen(kTimeToUpdateGiftNotification, &HeartsHolder::timeToUpdateCallback);
  listen(kNumberOfGiftsNotification, &HeartsHolder::timeToUpdateCallback);
}
