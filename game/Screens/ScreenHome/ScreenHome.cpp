#include "ScreenHome.h"

#include "AdConstants.h"
#include "Constants.h"
#include "HomePicture.h"
#include "MapPath.h"
#include "Music.h"
#include "Places.h"
#include "QVAds.h"
#include "QVAnalytics.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVBackKeyListeners.h"
#include "QVFB.h"
#include "QVGooglePlus.h"
#include "QVMoreGames.h"
#include "QVNotification.h"
#include "QVSettings.h"
#include "QVStyle.h"
#include "Sheets.h"
#include "Textures.h"

namespace {

// From the edges of the screen.
constexpr double kCornerX = 41, kCornerY = 40;
constexpr double kMoreGamesX = 50, kMoreGamesY = 105;
constexpr double kPlusOneX = 130, kPlusOneY = 65;

constexpr double kPlayFade = 800, kSettingsFade = 400;
constexpr double kSpringTime = 400;

bool isFirstPlay() { return QVSettings->read("firstPlay").get(false); }

void logButton(const char* button) { QVAnalytics->logEvent("HomeButtons", {{"button", button}}); }

}  // namespace

/// Loads the screens that Play leads to, so that they open at once.
ScreenHome::ScreenHome() {
  for (const char* next : {mapScreenScriptFile, gameScreenScriptFile}) {
    if (app().modules.isKnown(next)) app().scenes.loadScene(next);
  }
}

/// The loading screen may have shown the picture already; it goes on as it is.
void ScreenHome::build(const Value& params) {
  const Ref<HomePicture> shown = params.get(Ref<HomePicture>());
  root->insertApart(shown ? shown : make<HomePicture>())->gameObject_start();

  insertButton("homeMoreGamesButton", {.x = screenLeft + kMoreGamesX,
                                       .y = screenBottom - kMoreGamesY,
                                       .id = "btMoreGames",
                                       .onRelease = [this] { openMoreGames(); }});
  insertButton("playButton", {.x = centerX, .y = centerY, .id = "btPlay", .onRelease = [this] { play(); }});
  insertButton("homeSettingsButton",
               {.x = screenLeft + kCornerX, .y = screenBottom - kCornerY, .id = "btSettings", .onRelease = [this] {
                  openSettings();
                }});
  insertButton("homeFacebookButton",
               {.x = screenRight - kCornerX, .y = screenBottom - kCornerY, .id = "btFacebook", .onRelease = [this] {
                  openMakersPage();
                }});
  showPlusOneButton();
}

/// It springs up as the screen appears.
void ScreenHome::insertButton(const char* style, const ButtonParams& params) {
  const Ref<WidgetButton> button = insert(QVStyle->newButton(style, params));
  root->transitionFrom(*button,
                       {.xScale = 0.001, .yScale = 0.001, .time = kSpringTime, .transition = Easing::kOutBack});
}

void ScreenHome::onEnter() {
  changeMusic(kBGMMenu);  // before an advert whose video would silence it for good
  if (QVSettings->read(kLastLevelReached).get(0) >= kMinLevelforInterstitial) {
    QVAds->showInterstitialIfNoCredits("HomeScreen");
  }
  if (isFirstPlay()) {
    expect({kLevelSheets});
    app().textures.readAhead(kLevelTutorialSheet);
  } else {
    expect({kMapSheets});
    readPathsAround(QVSettings->read(kLastLevelReached, 1));
  }
  listen(kMoreGamesClosedNotification, &ScreenHome::showPlusOneButton);
}

void ScreenHome::onExit() {
  QVAds->ignorePendingInterstitial();
  QVNotification->notify(kStopHome);
  QVGooglePlus->removePlusOneButton();
}

void ScreenHome::onBack() { QVBackKeyListeners->confirmExit(); }

void ScreenHome::showPlusOneButton() {
  QVGooglePlus->newPlusOneButton({.x = screenRight - kPlusOneX,
                                  .y = screenBottom - kPlusOneY,
                                  .size = PlusOneButton::ButtonSizeTall,
                                  .annotationType = PlusOneButton::AnnotationTypeBubble});
}

// --- where the buttons lead -----------------------------------------------------------------------------------------

/// The first time, straight into a game.
void ScreenHome::play() {
  QVAudio->playSound(kSFXButtonPlay);
  const char* next = isFirstPlay() ? gameScreenScriptFile : mapScreenScriptFile;
  if (app().modules.isKnown(next)) app().scenes.gotoScene(next, {.time = kPlayFade});
}

void ScreenHome::openSettings() {
  QVAudio->playSound(kSFXButtonIn);
  logButton("Settings");
  app().scenes.gotoScene(settingsScreenScriptFile, {.time = kSettingsFade});
}

void ScreenHome::openMoreGames() {
  QVAudio->playSound(kSFXButtonIn);
  logButton("MoreGames");
  QVGooglePlus->removePlusOneButton();
  QVMoreGames->open();
}

void ScreenHome::openMakersPage() {
  QVAudio->playSound(kSFXButtonIn);
  QVFB->openQarvelFBPage();
}
