#include "ScreenSettings.h"

#include <algorithm>

#include "Background.h"
#include "OutlinedText.h"
#include "Places.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVLocalNotifications.h"
#include "QVShop.h"
#include "QVStyle.h"
#include "Shapes.h"
#include "Sheets.h"

namespace {

constexpr double kBackX = 41, kBackY = 40;  // from the corner
constexpr double kHeaderY = 70;             // from the top
constexpr double kLetteringY = -3;          // from the middle of the ribbon
constexpr double kRestoreY = 120;           // from the middle, as all that follows

constexpr double kRowsHeight = 160, kRowHeight = 50;  // of all rows at the most, around the middle; of each
constexpr double kLabelX = 20;                        // its right end
constexpr double kSwitchX = 50;

constexpr double kPanelY = 35, kPanelWidth = 240, kPanelHeight = 250;  // behind the rows and the button below them

// The panel hangs on two poles, however far the middle of the screen is from its top.
constexpr double kPoleX = 80, kPoleEnd = 6;  // on both sides; under the frame of the panel
constexpr struct {
  double width;
  Colour colour;
} kPoleLayers[] = {{9, rgb(43, 12, 69)}, {4, rgb(202, 143, 244)}};

// Who sits on its upper edge.
constexpr double kSitting = 17;
constexpr struct {
  const char* picture;
  double x;
} kSpectators[] = {{"green_01", -35}, {"blue_01", 0}, {"orange_01", 35}};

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
  insertSign();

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

/// A ribbon with a panel that hangs on it.
void ScreenSettings::insertSign() {
  const double headerY = screenTop + kHeaderY, panelTop = centerY + kPanelY - kPanelHeight / 2;
  const double poleHeight = panelTop + kPoleEnd - headerY;
  for (const double x : {centerX - kPoleX, centerX + kPoleX}) {
    for (const auto& [width, colour] : kPoleLayers) {
      insert(make<Rect>(x, headerY + poleHeight / 2, width, poleHeight))->fill = colour;
    }
  }
  insert(QVStyle->newImage({.name = "title_holder", .imageSheet = kPopupSheet, .x = centerX, .y = headerY}));
  insert(QVStyle->newText(outlined("settingsHeader", 1.5, rgb(110, 52, 0)),
                          {.label = "OPTIONS", .x = centerX, .y = headerY + kLetteringY}));
  for (const auto& [picture, x] : kSpectators) {
    insert(
        QVStyle->newImage({.name = picture, .imageSheet = kBlocksSheet, .x = centerX + x, .y = panelTop - kSitting}));
  }
  insert(QVStyle->newBox("defaultBox",
                         {.x = centerX, .y = centerY + kPanelY, .width = kPanelWidth, .height = kPanelHeight}));
}

void ScreenSettings::onBack() {
  QVAudio->playSound(kSFXButtonOut);
  app().scenes.gotoScene(homeScreenScriptFile, {.time = kFade});
}
