#include "ScreenHome.h"

#include <cmath>

#include "AdConstants.h"
#include "Background.h"
#include "Constants.h"
#include "MapPath.h"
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
#include "Random.h"
#include "Sheets.h"
#include "Textures.h"
#include "Zibb.h"

namespace {

constexpr Notification<> kPauseHome{"kPauseHome"}, kResumeHome{"kResumeHome"}, kStopHome{"kStopHome"};

constexpr int kZibbs = 10;

// From the edges of the screen.
constexpr double kZibbsX = 20, kZibbsTop = 190, kZibbsBottom = 80;  // below the title and above the buttons
constexpr double kTitleY = 108;
constexpr double kCornerX = 41, kCornerY = 40;
constexpr double kMoreGamesX = 50, kMoreGamesY = 105;
constexpr double kPlusOneX = 130, kPlusOneY = 65;

constexpr double kPlayFade = 800, kSettingsFade = 400;

GameObjectNotifications homeNotifications() { return {.pause = kPauseHome, .resume = kResumeHome, .stop = kStopHome}; }

/// On a whole unit, both ends included.
double randomPlace(double first, double last) {
  return static_cast<double>(
      app().random.whole(static_cast<int>(std::ceil(first)), static_cast<int>(std::floor(last))));
}

bool isFirstPlay() { return QVSettings->read("firstPlay").get(false); }

void logButton(const char* button) { QVAnalytics->logEvent("HomeButtons", {{"button", button}}); }

}  // namespace

/// Loads the screens that Play leads to, so that they open at once.
ScreenHome::ScreenHome() {
  for (const char* next : {mapScreenScriptFile, gameScreenScriptFile}) {
    if (app().modules.isKnown(next)) app().scenes.loadScene(next);
  }
}

void ScreenHome::build(const Value&) {
  insert(newBackground(
      ColorTheme::kPurple,
      {.insertTopCorners = true, .insertBottomCorners = true, .gameObjectNotifications = homeNotifications()}));
  for (int i = 0; i < kZibbs; ++i) insertZibb();

  insert(QVStyle->newImage({.name = "logo", .imageSheet = kHomeSheet, .x = centerX, .y = screenTop + kTitleY}));
  insert(QVStyle->newButton("homeMoreGamesButton", {.x = screenLeft + kMoreGamesX,
                                                    .y = screenBottom - kMoreGamesY,
                                                    .id = "btMoreGames",
                                                    .onRelease = [this] { openMoreGames(); }}));
  insert(
      QVStyle->newButton("playButton", {.x = centerX, .y = centerY, .id = "btPlay", .onRelease = [this] { play(); }}));
  insert(QVStyle->newButton("homeSettingsButton", {.x = screenLeft + kCornerX,
                                                   .y = screenBottom - kCornerY,
                                                   .id = "btSettings",
                                                   .onRelease = [this] { openSettings(); }}));
  insert(QVStyle->newButton("homeFacebookButton", {.x = screenRight - kCornerX,
                                                   .y = screenBottom - kCornerY,
                                                   .id = "btFacebook",
                                                   .onRelease = [this] { openMakersPage(); }}));
  showPlusOneButton();
}

void ScreenHome::insertZibb() {
  const auto zibb = insert(make<Zibb>(homeNotifications()));
  zibb->x = randomPlace(screenLeft + kZibbsX, screenRight - kZibbsX);
  zibb->y = randomPlace(screenTop + kZibbsTop, screenBottom - kZibbsBottom);
}

void ScreenHome::onEnter() {
  QVAudio->stopSound(kBGMGame);
  QVAudio->playSound(kBGMMenu);  // before an advert whose video would silence it for good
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
