#include "Popup.h"

#include "QVAudio.h"
#include "QVAudioConfig.h"

namespace {

constexpr double kTitleY = 15;                // below the upper edge of the box
constexpr double kCloseX = 18, kCloseY = 18;  // inside its corner
constexpr double kRowWidth = 260;

constexpr char kFade[] = "fade";

}  // namespace

Popup::Popup(ContentStack& host) : Content(host), stack(host) {
  x = centerX;
  y = centerY;
}

// --- coming and going ------------------------------------------------------------------------------------------------

void Popup::appear() {
  const auto shown = [this] { onShown(); };
  transitionLocked(*this, {.alpha = 1, .onComplete = shown, .onCancel = shown}, kFade);
}

void Popup::goBack() {
  if (alpha == 1 && isActive()) onBackKey();
}

/// It goes at once, also from beneath others. Only a fade that comes to its end leads on.
void Popup::disappear(Callback<> onGone) {
  const auto leave = [this, onGone] {
    destroy();
    onGone();
  };
  transitionLocked(*this, {.alpha = 0, .onComplete = leave}, kFade);
}

// --- the frame that all share ----------------------------------------------------------------------------------------

void Popup::insertShade(Callback<> onTouch) {
  const auto shade = QVStyle->newBackground("popupBackground");
  shade->x = centerX;
  shade->y = centerY;
  for (const char* event : {"touch", "tap"}) {
    shade->addListener(event, [onTouch] {
      onTouch();
      return true;
    });
  }
  insertInPlace(shade);
}

Ref<Box> Popup::insertBox(const std::string& title, const Frame& frame) {
  const auto box =
      insert(QVStyle->newBox("defaultBox", {.x = frame.x, .y = frame.y, .width = frame.width, .height = frame.height}));
  if (!title.empty()) {
    insert(QVStyle->newHolder(frame.titleStyle, {.label = title, .x = frame.x, .y = frame.top() + kTitleY}));
  }
  return box;
}

Ref<Group> Popup::insertRow(const char* style, double rowY, double rowHeight) {
  return insert(QVStyle->newBorder(style, {.x = 0, .y = rowY, .width = kRowWidth, .height = rowHeight}));
}

Ref<WidgetButton> Popup::insertCloseButton(const Frame& frame) {
  onBackKey = [this] {
    QVAudio->playSound(kSFXButtonOut);
    finish();
  };
  return insert(QVStyle->newButton(
      "popupCloseButton",
      {.x = frame.x + frame.width / 2 - kCloseX, .y = frame.top() + kCloseY, .id = "btClose", .onRelease = onBackKey}));
}
