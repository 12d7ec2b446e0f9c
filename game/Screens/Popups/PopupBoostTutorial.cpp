#include "PopupBoostTutorial.h"

#include <algorithm>

#include "BoostSlot.h"

namespace {

constexpr double kTitleY = -155, kBoxY = -80, kMessageY = -85;

}  // namespace

PopupBoostTutorial::PopupBoostTutorial(ContentStack& host, const Params& params)
    : Popup(host), levelIndex(params.levelIndex) {
  letsBeneathShow = true;
  insertShade([this] { finish(); });
  insertBox("", {.y = kBoxY, .width = 280, .height = 150});
  // The title of the popup beneath, which the box would cut in two.
  insert(QVStyle->newHolder("BoxTitleHolder2", {.label = "LEVEL " + std::to_string(levelIndex), .x = 0, .y = kTitleY}));
  insert(QVStyle->newLineSpacedText("PopupDescription", {.label = params.message, .y = kMessageY}));
  insert(newBoostSlot(*std::ranges::find(kBoostPlaces, params.boostType, &BoostPlace::type)));
}

void PopupBoostTutorial::onStart() {
  if (LevelRecord* level = GameLevelsManager->getLevelForIndex(levelIndex)) level->progress().setTutorialShown();
}
