#include "NextLife.h"

#include <cmath>

#include "Format.h"
#include "GiftsManager.h"
#include "Sheets.h"

namespace {

constexpr double kPictureX = -40, kTimeX = 55;

std::string timeToUpdateText(int hearts, int maxHearts, double time) {
  if (hearts >= maxHearts) return "00:00";
  return formatText("%2.2d:%2.2d", std::floor(time / 60), std::floor(std::fmod(time, 60)));
}

}  // namespace

NextLife::NextLife() : heartsNextText(insert(QVStyle->newText("newLifeText", {.x = kTimeX}))) {
  insert(QVStyle->newImage({.name = "icon_newlifein", .imageSheet = kPopupSheet, .x = kPictureX}));
  timeToUpdateCallback();
}

void NextLife::timeToUpdateCallback() {
  heartsNextText->setText(
      timeToUpdateText(GiftsManager->numberOfGifts(), GiftsManager->numberOfMaxGifts(), GiftsManager->timeToUpdate()));
}

void NextLife::onStart() {
  listen(kTimeToUpdateGiftNotification, &NextLife::timeToUpdateCallback);
  listen(kNumberOfGiftsNotification, &NextLife::timeToUpdateCallback);
}
