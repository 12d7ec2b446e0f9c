#include "PopupTutorial.h"

#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVSettings.h"
#include "Sheets.h"

namespace {

constexpr double kGuideX = 105, kGuideY = 180;

}  // namespace

PopupTutorial::PopupTutorial(ContentStack& host, Params) : Popup(host) {
  insertShade();
  box = insertBox("TUTORIAL", {.width = 300, .height = 380});
  // The pages are larger than the box, and nothing beside that turns them.
  box->background->addListener("touch", *this, [this](const TouchEvent& touch) {
    if (touch.phase != TouchPhase::kBegan) return false;
    QVAudio->playSound(kSFXButton);
    turnPage();
    return true;
  });
  const auto guide = insert(QVStyle->newSprite(
      {.imageSheet = kTutorialSheet2,
       .x = kGuideX,
       .y = kGuideY,
       .sequences = {
           {.name = "characterIdleSequence", .frames = numberedImageNames("tutorialzibb%02d", 1, 5), .time = 800}}}));
  guide->play();
  turnPage();
}

void PopupTutorial::turnPage() {
  if (currentTutorial) currentTutorial->destroy();
  const std::vector<ImageParams>& pages = configQVStyle->tutorial;
  if (page == pages.size()) {
    QVSettings->write("didShowTutorial", true);
    finish();
    return;
  }
  currentTutorial = box->insert(QVStyle->newImage(pages[page++]));
}
