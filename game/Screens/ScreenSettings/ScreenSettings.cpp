#include "ScreenSettings.h"

#include <algorithm>

#include "Background.h"
#include "Places.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVLocalNotifications.h"
#include "QVShop.h"
#include "QVStyle.h"

namespace {

constexpr double kBackX = 41, kBackY = 40;  // from the corner
constexpr double kHeaderY = 70;             // from the top
constexpr double kRestoreY = 120;           // from the middle, as all that follows

constexpr double kRowsHeight = 160, kRowHeight = 50;  // of all rows at the most, around the middle; of each
constexpr double kLabelX = 8;                         // its right end
constexpr double kSwitchX = 54;

constexpr double kFade = 400;

void playSwitch(bool isOn) { QVAudio->playSound(isOn ? kSFXButtonIn : kSFXButtonOut); }

void switchMusic(bool isOn) {
  QVAudio->setEnableBgm(isOn);
  QVAudio->playSound(kSFXButton);
  QVAudio->playSound(kBGMMenu);
  playSwitch(isOn);
}

void switchSounds(bool isOn) {
  QVAudio->setEnableSfx(isOn);
  playSwitch(isOn);
}

void switchAlerts(bool isOn) {
  QVLocalNotifications->setEnableLocalNotifications(isOn);
  QVAudio->playSound(kSFXButton);
  playSwitch(isOn);
  if (!isOn) QVLocalNotifications->unregisterAll();
}

constexpr struct {
  const char *label, *id;
  bool (*isOn)();
  void (*turn)(bool isOn);
} kRows[] = {
    {"MUSIC:", "btMusic", [] { return QVAudio->getEnableBgm(); }, switchMusic},
    {"SOUNDS:", "btSounds", [] { return QVAudio->getEnableSfx(); }, switchSounds},
    {"ALERTS:", "btAlerts", [] { return QVLocalNotifications->getEnableLocalNotifications(); }, switchAlerts},
};

Ref<StateButton> newSwitch(const char* id, double y, bool isOn, void (*turn)(bool isOn)) {
  const auto flip = [turn](ButtonEvent& touch) {
    const Ref<StateButton> flipped = touch.button.stateButton.lock();
    flipped->goToNextState();
    turn(flipped->currentState() == true);
  };
  return QVStyle->newStateButton({.x = centerX + kSwitchX,
                                  .y = y,
                                  .states = {{.state = true, .style = "checkboxOn", .id = id, .onRelease = flip},
                                             {.state = false, .style = "checkboxOff", .id = id, .onRelease = flip}},
                                  .initialState = isOn});
}

}  // namespace

void ScreenSettings::build(const Value&) {
  insert(newBackground(ColorTheme::kPurple, {.insertTopCorners = true, .insertBottomCorners = true}));

  insert(QVStyle->newButton(
      "backButton",
      {.x = screenLeft + kBackX, .y = screenBottom - kBackY, .id = "btBack", .onRelease = [this] { onBack(); }}));
  insert(QVStyle->newText("settingsHeader", {.label = "OPTIONS", .x = centerX, .y = screenTop + kHeaderY}));

  const double rowHeight = std::min(kRowHeight, kRowsHeight / std::size(kRows));
  double y = centerY - rowHeight * (std::size(kRows) - 1) / 2;
  for (const auto& [label, id, isOn, turn] : kRows) {
    insert(QVStyle->newText("settingsOptions", {.label = label, .x = centerX + kLabelX, .y = y, .anchorX = 1}));
    insert(newSwitch(id, y, isOn(), turn));
    y += rowHeight;
  }

  insert(QVStyle->newButton("restorePurchasesButton",
                            {.x = centerX, .y = centerY + kRestoreY, .id = "btRestore", .onRelease = [] {
                               QVAudio->playSound(kSFXButtonBuy);
                               QVShop->restore();
                             }}));
}

void ScreenSettings::onBack() {
  QVAudio->playSound(kSFXButtonOut);
  app().scenes.gotoScene(homeScreenScriptFile, {.time = kFade});
}
