#include "PopupPause.h"

#include "GameNotifications.h"
#include "Places.h"
#include "PopupConfirmation.h"
#include "PopupTutorial.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"

namespace {

constexpr double kLevelY = -85, kHighscoreY = -47.5, kResumeY = 15;
constexpr double kMapX = -35, kTutorialX = 35, kLowerY = 95;

}  // namespace

PopupPause::PopupPause(ContentStack& host, const Params& params) : Popup(host), hasLostLife(params.hasLostLife) {
  insertShade();
  insertBox("PAUSE", {.width = 300, .height = 300, .titleStyle = "BoxTitleHolder2"});
  insert(QVStyle->newText("pauseText1", {.label = "Level " + std::to_string(params.levelNumber), .y = kLevelY}));
  insert(QVStyle->newText(
      "pauseText2", {.label = "Highscore: " + std::to_string(params.levelHighscore.value_or(0)), .y = kHighscoreY}));
  insert(QVStyle->newButton("popupResumeButton", {.y = kResumeY, .id = "btResume", .onRelease = [this] { resume(); }}));
  insert(
      QVStyle->newButton("pauseMenu", {.x = kMapX, .y = kLowerY, .id = "btMap", .onRelease = [this] { openMap(); }}));
  insert(QVStyle->newButton("pauseTutorial", {.x = kTutorialX, .y = kLowerY, .id = "btTutorial", .onRelease = [this] {
                                                QVAudio->playSound(kSFXButtonIn);
                                                stack.push<PopupTutorial>();
                                              }}));
}

void PopupPause::resume() {
  QVAudio->playSound(kSFXButtonOut);
  QVNotification->notify(kResumeNotification);
  finish();
}

/// The popup leaves with the level.
void PopupPause::openMap() {
  QVAudio->playSound(kSFXButtonOut);
  const auto leave = [] { QVNotification->notify(kExitGameNotification, mapScreenScriptFile); };
  if (hasLostLife) {
    stack.push<PopupConfirmation>({.onConfirm = leave});
  } else {
    leave();
  }
}
