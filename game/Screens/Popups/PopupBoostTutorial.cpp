#include "PopupBoostTutorial.h"

#include <algorithm>

#include "BoostSlot.h"

namespace {

constexpr double kBoxY = -80, kMessageY = -85;

}  // namespace

PopupBoostTutorial::PopupBoostTutorial(ContentStack& host, const Params& params)
    : Popup(host), levelIndex(params.levelIndex) {
  insertShade([this] { finish(); });
  insertBox("", {.y = kBoxY, .width = 280, .height = 150});
  insert(QVStyle->newLineSpacedText("PopupDescription", {.label = params.message, .y = kMessageY}));
  insert(newBoostSlot(*std::ranges::find(kBoostPlaces, params.boostType, &BoostPlace::type)));
}

void PopupBoostTutorial::onStart() {
  if (LevelRecord* level = GameLevelsManager->getLevelForIndex(levelIndex)) level->progress().setTutorialShown();
}
