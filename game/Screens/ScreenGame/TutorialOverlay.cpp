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

/// Makes it as narrow as its number of lines allows, so that no word stands alone in the last one.
void balance(Text& text) {
  constexpr double kStep = 5;
  const double height = text.height();
  double width = text.width();
  while (width > kStep && text.height() <= height) text.setWidth(width -= kStep);
  text.setWidth(width + kStep);
}

}  // namespace

TutorialOverlay::TutorialOverlay(const LevelTutorial& tutorial) {
  isHitTestable = true;  // before it can be seen, too: whoever plays at once needs no explanation
  const auto backdrop = insert(make<Rect>(centerX, centerY, screenWidth, screenHeight));
  backdrop->isVisible = false;
  backdrop->isHitTestable = true;
  backdrop->addListener("touch", *this, [this] { leave(); });

  const double rise = (screenHeight - kNormalHeight) / 2;  // of the panels
  for (const LevelTutorial::Picture& picture : tutorial.images) {
    const double y =
        picture.panelY != 0 ? picture.panelY - rise : picture.y * screenHeight / kNormalHeight + picture.boardY;
    const auto image = insert(QVStyle->newImage(
        {.name = picture.name, .imageSheet = kTutorialSheet2, .x = centerX + picture.x, .y = centerY + kMiddleY + y}));
    image->xScale = picture.xScale;
    image->yScale = picture.yScale;
    image->rotation = picture.rotation;
  }
  if (!tutorial.text.empty()) insertText(tutorial.text);

  alpha = 0;
  transitionTo(*this, {.alpha = 1, .time = kFadeTime, .delay = kFadeInDelay}, "fade");
}

void TutorialOverlay::insertText(const std::string& text) {
  const auto box = insert(QVStyle->newImage({.name = "tutorial_box", .imageSheet = kTutorialSheet2, .x = centerX}));
  box->y = screenBottom - box->height();
  const auto words = insert(QVStyle->newMultilineText(
      "PopupDescription", {.label = text, .x = box->x, .y = box->y, .width = kTextWidth, .align = Alignment::kCentre}));
  balance(*words->main);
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
