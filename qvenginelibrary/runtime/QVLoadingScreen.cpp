#include "QVLoadingScreen.h"

#include <algorithm>
#include <vector>

#include "Image.h"
#include "QVDevices.h"
#include "QVScreenDimensions.h"
#include "QVTable.h"
#include "QVText.h"
#include "Scenes.h"
#include "Screen.h"
#include "Shapes.h"

namespace {

constexpr double kBarBelowCentre = 100;
constexpr double kCornerRadius = 8;
constexpr double kFrameWidth = 204, kFrameHeight = 20;
constexpr double kTrackWidth = 200, kTrackHeight = 15;
constexpr double kFillWidth = 10, kFillX = -98;
constexpr double kTipSize = 11;
constexpr double kFadeTime = 250;
const Colour kFrameColour(0.86), kTrackColour(1), kTipColour(0.29);
constexpr const char* kTips[] = {"Loading..."};

struct LaunchPicture {
  const char* file;
  double width, height;
};
using LaunchPictures = std::vector<LaunchPicture>;

constexpr double kFineScreen = 0.5;  // units per pixel; at most so much on a screen of double density

/// The pictures that may fit the screen, the best one first.
LaunchPictures launchPictures(bool isLandscape, double length, bool fromAnyPhone) {
  const bool isFine = app().screen.unitsPerPixelX <= kFineScreen;
  constexpr LaunchPicture kLong{"Default-568h@2x.png", 320, 568}, kPlain{"Default.png", 320, 480},
      kPhone{"Default~iphone.png", 320, 480}, kFinePhone{"Default@2x~iphone.png", 320, 480};
  if (platform->android || platform->winphone) {
    LaunchPictures pictures{kPlain};
    if (length > 480) pictures.insert(pictures.begin(), kLong);
    if (fromAnyPhone) pictures.push_back(kFinePhone);
    if (fromAnyPhone || !isLandscape) pictures.push_back(kPhone);
    return pictures;
  }
  if (platform->ios && !platform->iPad) {
    if (length == 568) return isLandscape && !fromAnyPhone ? LaunchPictures{kLong} : LaunchPictures{kLong, kFinePhone};
    return {isFine ? kFinePhone : kPhone};
  }
  if (isLandscape) {
    return {{isFine ? "Default-Landscape@2x~ipad.png" : "Default-Landscape~ipad.png", 480, 360}};
  }
  if (isFine) {
    return {{"Default-Portrait@2x~ipad.png", 360, 480},
            {"Default@2x~ipad.png", 360, 480},
            {"Default@2x~iphone.png", 360, 480}};
  }
  return {{"Default-Portrait~ipad.png", 360, 480}, {"Default~ipad.png", 360, 480}, {"Default~iphone.png", 360, 480}};
}

}  // namespace

Ref<Image> launchImage(bool fromAnyPhone) {
  const bool isLandscape = screenWidth > screenHeight;
  for (const LaunchPicture& picture :
       launchPictures(isLandscape, isLandscape ? screenWidth : screenHeight, fromAnyPhone)) {
    Ref<Image> image = Image::fromFile(picture.file, picture.width, picture.height);
    if (!image) continue;
    image->x = centerX;
    image->y = centerY;
    if (isLandscape && picture.width < picture.height) image->rotation = -90;
    // Few screens have its exact proportions: black edges would show.
    const double cover = std::max({1.0, screenWidth / image->contentWidth(), screenHeight / image->contentHeight()});
    image->xScale *= cover;
    image->yScale *= cover;
    return image;
  }
  return nullptr;
}

namespace {

/// Puts the bar into the group and fades it in. Gives back what fills it.
Ref<Rect> insertBar(Group& group, const LoadingScreenParams& params) {
  auto bar = group.insert(make<Group>());
  bar->x = params.barX.value_or(centerX);
  bar->y = params.barY.value_or(centerY + kBarBelowCentre);
  auto frame = bar->insert(make<Rect>(0, 0, kFrameWidth, kFrameHeight, kCornerRadius));
  frame->fill = kFrameColour;
  auto track = bar->insert(make<Rect>(0, 0, kTrackWidth, kTrackHeight, kCornerRadius));
  track->fill = kTrackColour;
  auto fill = bar->insert(make<Rect>(kFillX, 0, kFillWidth, kTrackHeight, kCornerRadius));
  fill->fill = kFrameColour;
  auto text = bar->insert(QVText->newText({.text = sortElem(kTips), .font = params.textFont, .fontSize = kTipSize}));
  text->fill = kTipColour;

  bar->alpha = 0;
  app().transitions.to(*bar, {.alpha = 1, .time = kFadeTime});
  return fill;
}

}  // namespace

LoadingScreen::~LoadingScreen() { hideLoadingScreen(); }

void LoadingScreen::gotoSceneWithLoading(const std::string& targetScreen, const LoadingScreenParams& params) {
  if (!platform->ios && !platform->android && !platform->winphone) {
    app().scenes.gotoScene(targetScreen, {.params = params.sceneParams});
    return;
  }
  showLoadingScreen(params);
  target = targetScreen;
  targetParams = params.sceneParams;
  app().guard([&] { app().scenes.loadScene(targetScreen); });  // one that fails is the change's to deal with
}

void LoadingScreen::showLoadingScreen(const LoadingScreenParams& params) {
  hideLoadingScreen();
  auto built = make<Group>();  // shown when it is whole: a font may be missing
  if (const Ref<Image> image = launchImage()) built->insert(image);
  const Ref<Rect> fill = insertBar(*built, params);
  group = app().stage.insert(built);
  moving = app().transitions.to(*fill, {.x = 0, .time = params.loadTime});
  growing = app().transitions.to(
      *fill, {.width = kTrackWidth, .time = params.loadTime, .onComplete = [this] { enterTarget(); }});
}

void LoadingScreen::enterTarget() {
  if (target.empty()) return;
  app().scenes.gotoScene(target, {.params = targetParams});
  hideLoadingScreen();
}

void LoadingScreen::hideLoadingScreen() {
  if (!group) return;
  growing->cancel();
  moving->cancel();
  std::exchange(group, nullptr)->destroy();
  target.clear();
  targetParams = {};
}
