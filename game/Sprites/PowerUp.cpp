#include "PowerUp.h"

#include "QVStyle.h"
#include "QVTransitionImproved.h"
#include "Sheets.h"

PowerUp::PowerUp(BoostType type) : name(type) {
  if (type == BoostType::kBoostType1) {
    const auto flames = insert(QVStyle->newSprite(
        {.imageSheet = kGameSheet,
         .sequences = {{.name = "blaster", .frames = numberedImageNames("blaster%02d", 1, 7), .time = 400}}}));
    flames->play();
  } else if (type == BoostType::kBoostType2) {
    turnForEver("wiper01", 360, 6000);
    turnForEver("wiper02", -360, 4000);
  }
}

void PowerUp::turnForEver(const char* blade, double degrees, double time) {
  const auto image = insert(QVStyle->newImage({.name = blade, .imageSheet = kGameSheet}));
  startTransition(QVTransitionImproved->to(*image, {.rotation = degrees, .time = time, .loopCount = kForever}));
}
