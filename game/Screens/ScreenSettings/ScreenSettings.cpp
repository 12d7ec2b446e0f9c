#include "ScreenSettings.h"

#include "Constants.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVBackKeyListeners.h"
#include "QVLocalNotifications.h"
#include "QVShop.h"
#include "QVStyle.h"

namespace {

constexpr double kBackX = 41, kBackY = 40;  // from the corner
constexpr double kHeaderY = 70;             // from the top
constexpr double kRestoreY = 120;           // from the middle, as all that follows

constexpr double kFirstRowY = -50, kRowHeight = 50;
constexpr double kLabelX = 20;  // its right end
constexpr double kSwitchX = 50;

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
  const char* label;
  bool (*isOn)();
  void (*turn)(bool isOn);
} kRows[] = {
    {"MUSIC:", [] { return QVAudio->getEnableBgm(); }, switchMusic},
    {"SOUNDS:", [] { return QVAudio->getEnableSfx(); }, switchSounds},
    {"ALERTS:", [] { return QVLocalNotifications->getEnableLocalNotifications(); }, switchAlerts},
};

Ref<StateButton> newSwitch(double y, bool isOn, void (*turn)(bool isOn)) {
  const auto flip = [turn](ButtonEvent& touch) {
    const Ref<StateButton> flipped = touch.button.stateButton.lock();
    flipped->goToNextState();
    turn(flipped->currentState() == true);
  };
  return QVStyle->newStateButton({.x = centerX + kSwitchX,
                                  .y = y,
                                  .states = {{.state = true, .style = "checkboxOn", .onRelease = flip},
                                             {.state = false, .style = "checkboxOff", .onRelease = flip}},
                                  .initialState = isOn});
}

}  // namespace

void ScreenSettings::create(const Value&) {
  background =
      view->insert(newBackground(ColorTheme::kPurple, {.insertTopCorners = true, .insertBottomCorners = true}));
  background->gameObject_start();

  view->insert(QVStyle->newButton(
      "backButton",
      {.x = screenLeft + kBackX, .y = screenBottom - kBackY, .id = "btBack", .onRelease = [this] { goBack(); }}));
  view->insert(QVStyle->newText("settingsHeader", {.label = "OPTIONS", .x = centerX, .y = screenTop + kHeaderY}));

  double y = centerY + kFirstRowY;
  for (const auto& [label, isOn, turn] : kRows) {
    view->insert(QVStyle->newText("settingsOptions", {.label = label, .x = centerX + kLabelX, .y = y, .anchorX = 1}));
    view->insert(newSwitch(y, isOn(), turn));
    y += kRowHeight;
  }

  view->insert(QVStyle->newButton("restorePurchasesButton",
                                  {.x = centerX, .y = centerY + kRestoreY, .id = "btRestore", .onRelease = [] {
                                     QVAudio->playSound(kSFXButtonBuy);
                                     QVShop->restore();
                                   }}));
}

void ScreenSettings::enter(const Value&) {
  QVBackKeyListeners->addBackKeyListener(*this, [this] { goBack(); });
}

void ScreenSettings::exit() {
  background->gameObject_stop();
  QVBackKeyListeners->removeBackKeyListener();
}

void ScreenSettings::overlayBegan(const std::string&) { QVBackKeyListeners->removeBackKeyListener(); }
void ScreenSettings::overlayEnded(const std::string&) { enter({}); }

void ScreenSettings::goBack() {
  QVAudio->playSound(kSFXButtonOut);
  app().scenes.gotoScene(homeScreenScriptFile, {.time = kFade});
}
