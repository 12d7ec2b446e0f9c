#include "TutorialOverlay.h"

#include <utility>

#include "QVScreenDimensions.h"
#include "QVStyle.h"
#include "Shapes.h"
#include "Sheets.h"

namespace {

constexpr double kFadeInDelay = 1000, kFadeTime = 500;
constexpr double kMiddleY = 35;        // where the pictures are counted from, below the middle of the screen
constexpr double kNormalHeight = 480;  // of the screen that they are drawn for
constexpr double kTextWidth = 265;
constexpr double kGuideInset = 0.45;  // of its size, from the corner

}  // namespace

TutorialOverlay::TutorialOverlay(const LevelTutorial& tutorial) {
  isHitTestable = true;  // before it can be seen, too: whoever plays at once needs no explanation
  const auto backdrop = insert(make<Rect>(centerX, centerY, screenWidth, screenHeight));
  backdrop->isVisible = false;
  backdrop->isHitTestable = true;
  backdrop->addListener("touch", *this, [this] { leave(); });

  const double growth = screenHeight / kNormalHeight;
  for (const LevelTutorial::Picture& picture : tutorial.images) {
    const double y = centerY + kMiddleY + picture.y * growth + picture.boardY;
    const auto image = insert(
        QVStyle->newImage({.name = picture.name, .imageSheet = kTutorialSheet2, .x = centerX + picture.x, .y = y}));
    image->xScale = picture.xScale;
    image->yScale = picture.yScale * (picture.name == kShade ? growth : 1);  // up to the edge of any screen
    image->rotation = picture.rotation;
  }
  if (!tutorial.text.empty()) insertText(tutorial.text);

  alpha = 0;
  transitionTo(*this, {.alpha = 1, .time = kFadeTime, .delay = kFadeInDelay}, "fade");
}

void TutorialOverlay::insertText(const std::string& text) {
  const auto box = insert(QVStyle->newImage({.name = "tutorial_box", .imageSheet = kTutorialSheet2, .x = centerX}));
  box->y = screenBottom - box->height();
  insert(QVStyle->newMultilineText(
      "PopupDescription", {.label = text, .x = box->x, .y = box->y, .width = kTextWidth, .align = Alignment::kCentre}));
  const auto guide = insert(QVStyle->newSprite(
      {.imageSheet = kTutorialSheet2,
       .sequences = {
           {.name = "characterIdleSequence", .frames = numberedImageNames("tutorialzibb%02d", 1, 5), .time = 800}}}));
  guide->x = screenRight - kGuideInset * guide->width();
  guide->y = screenBottom - kGuideInset * guide->height();
  guide->play();
}

void TutorialOverlay::leave() {
  if (std::exchange(isLeaving, true)) return;
  transitionTo(*this, {.alpha = 0, .time = kFadeTime, .onComplete = [this] { destroy(); }}, "fade");
}
