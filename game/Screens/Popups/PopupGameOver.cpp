#include "PopupGameOver.h"

#include "QVAudio.h"
#include "Sheets.h"

namespace {

constexpr double kBoxAlpha = 0.8;
constexpr double kStarsY = -92, kStarsWidth = 60, kMiddleStarRise = 20;
constexpr double kScoreY = -27;

}  // namespace

PopupGameOver::PopupGameOver(ContentStack& host, const Params& params, const SoundInfo& jingle)
    : Popup(host), jingle(jingle) {
  insertShade();
  insertBox("", kFrame)->alpha = kBoxAlpha;
  insert(QVStyle->newText("pauseText1", {.label = std::to_string(params.result.score), .y = kScoreY}));
}

void PopupGameOver::onStart() { QVAudio->playSound(jingle); }

Ref<Image> PopupGameOver::insertStar(int number, const char* picture) {
  return insert(QVStyle->newImage({.name = picture,
                                   .imageSheet = kPopupSheet,
                                   .x = (number - 2) * kStarsWidth,
                                   .y = kStarsY - (number == 2 ? kMiddleStarRise : 0)}));
}
