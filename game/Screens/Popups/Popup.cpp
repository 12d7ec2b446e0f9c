#include "Popup.h"

#include "Colors.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "Shapes.h"

namespace {

constexpr Colour kShade = rgb(43, 9, 32, 0.8);
constexpr double kTitleY = 15;                // below the upper edge of the box
constexpr double kCloseX = 18, kCloseY = 18;  // inside its corner
constexpr double kRowWidth = 260;
constexpr char kFade[] = "fade", kCovered[] = "covered";

}  // namespace

Popup::Popup(ContentStack& host) : Content(host), stack(host) {
  x = centerX;
  y = centerY;
}

// --- coming and going ------------------------------------------------------------------------------------------------

void Popup::appear() {
  fadeBeneath(0, Easing::kInQuad);
  transitionLocked(*this, {.alpha = 1, .time = kFadeTime, .onComplete = [this] { onShown(); }}, kFade);
}

/// It goes at once, also from beneath others. Only a fade that comes to its end leads on.
void Popup::disappear(Callback<> onGone) {
  const auto leave = [this, onGone] {
    destroy();
    onGone();
  };
  transitionLocked(*this, {.alpha = 0, .time = kFadeTime, .onComplete = leave}, kFade);
}

void Popup::onDeactivate() { fadeBeneath(1, Easing::kOutQuad); }

/// Slowly while the other's shade is faint, so that the screen behind both stays as dark as it is.
void Popup::fadeBeneath(double target, const Easing& easing) {
  const auto place = static_cast<int>(stack.getIndexOfContent(*this));
  const Ref<Popup> beneath = standsIn && place > 1 ? stack.peekContent(place - 1) : nullptr;
  if (beneath) beneath->transitionTo(*beneath, {.alpha = target, .time = kFadeTime, .transition = easing}, kCovered);
}

// --- the frame that all share ----------------------------------------------------------------------------------------

void Popup::coverScreen(const Ref<DisplayObject>& backdrop, const Callback<>& onTouch) {
  backdrop->x = centerX;
  backdrop->y = centerY;
  for (const char* event : {"touch", "tap"}) {
    backdrop->addListener(event, [onTouch] {
      onTouch();
      return true;
    });
  }
  insertInPlace(backdrop);
}

void Popup::insertShade(Callback<> onTouch) {
  const auto shade = make<Rect>(0, 0, screenWidth, screenHeight);
  shade->fill = kShade;
  coverScreen(shade, onTouch);
}

void Popup::insertBackground() { coverScreen(QVStyle->newBackground("popupBackground")); }

Ref<Box> Popup::insertBox(const std::string& title, const Frame& frame) {
  const auto box =
      insert(QVStyle->newBox("defaultBox", {.x = frame.x, .y = frame.y, .width = frame.width, .height = frame.height}));
  standsIn = !title.empty();
  if (standsIn) {
    insert(QVStyle->newHolder(frame.titleStyle, {.label = title, .x = frame.x, .y = frame.top() + kTitleY}));
  }
  return box;
}

Ref<Group> Popup::insertRow(const char* style, double rowY, double rowHeight) {
  return insert(QVStyle->newBorder(style, {.x = 0, .y = rowY, .width = kRowWidth, .height = rowHeight}));
}

Ref<WidgetButton> Popup::insertCloseButton(const Frame& frame) {
  return insert(QVStyle->newButton(
      "popupCloseButton",
      {.x = frame.x + frame.width / 2 - kCloseX, .y = frame.top() + kCloseY, .id = "btClose", .onRelease = [this] {
         QVAudio->playSound(kSFXButtonOut);
         finish();
       }}));
}
