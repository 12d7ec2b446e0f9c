#include "Popup.h"

#include <utility>

#include "Colors.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "Shapes.h"

namespace {

constexpr Colour kShade = rgb(43, 9, 32, 0.8);
constexpr double kTitleY = 15;                // below the upper edge of the box
constexpr double kCloseX = 18, kCloseY = 18;  // inside its corner
constexpr double kRowWidth = 260;

constexpr char kFade[] = "fade", kBodyFade[] = "body", kShadeFade[] = "shade";
/// Of the fade of a popup over another: first the one is seen, then the other, and never one through the other.
constexpr double kTurnTime = 200;

/// Takes a shade away as the same shade comes over it, so that the screen behind both stays as dark as it is.
double underShade(double elapsed, double duration, double start, double change) {
  const double come = elapsed / duration;
  return start + change * come * (1 - kShade.a) / (1 - come * kShade.a);
}

}  // namespace

Popup::Popup(ContentStack& host) : Content(host), stack(host), body(LivingGroup::insert(make<LivingGroup>())) {
  x = centerX;
  y = centerY;
}

// --- coming and going ------------------------------------------------------------------------------------------------

void Popup::appear() {
  const Ref<Popup> beneath = replaced();
  if (beneath) beneath->giveWay();
  if (std::exchange(stack.staysDark, false)) {
    alpha = 1;
    body->alpha = 0;
    transitionLocked(*body, {.alpha = 1, .time = kFadeTime, .onComplete = [this] { onShown(); }}, kBodyFade);
    return;
  }
  const double delay = beneath ? kTurnTime : 0;
  transitionLocked(*this, {.alpha = 1, .time = kFadeTime - delay, .delay = delay, .onComplete = [this] { onShown(); }},
                   kFade);
}

void Popup::goBack() {
  if (alpha * body->alpha == 1 && isActive()) onBackKey();
}

/// It goes at once, also from beneath others. Only a fade that comes to its end leads on.
void Popup::disappear(Callback<> onGone) {
  const auto leave = [this, onGone] {
    const Ref<ContentStack> alive(&stack);  // whoever hears of it may leave the screen
    destroy();
    stack.staysDark = isLeadingOn;
    onGone();
    stack.staysDark = false;
  };
  if (isLeadingOn) return transitionLocked(*body, {.alpha = 0, .time = kFadeTime, .onComplete = leave}, kBodyFade);
  transitionLocked(*this, {.alpha = 0, .time = kFadeTime - (replaced() ? kTurnTime : 0), .onComplete = leave}, kFade);
}

void Popup::onDeactivate() {
  const Ref<Popup> beneath = replaced();
  if (beneath && !isLeadingOn) beneath->comeBack();
}

void Popup::leadOn(Callback<> openNext) {
  isLeadingOn = true;
  finish(std::move(openNext));
}

/// The one beneath, if this one lies on top and has taken its place.
Ref<Popup> Popup::replaced() const {
  const std::size_t place = stack.getIndexOfContent(*this);
  const bool isReplacing = !letsBeneathShow && place > 1 && place == stack.getAmountContents();
  return isReplacing ? stack.peekContent(-2) : nullptr;
}

void Popup::giveWay() {
  transitionTo(*body, {.alpha = 0, .time = kTurnTime}, kBodyFade);
  if (!shade) return;
  transitionTo(*shade, {.alpha = 0, .time = kFadeTime - kTurnTime, .delay = kTurnTime, .transition = underShade},
               kShadeFade);
}

void Popup::comeBack() {
  transitionLocked(*body, {.alpha = 1, .time = kTurnTime, .delay = kFadeTime - kTurnTime}, kBodyFade);
  if (!shade) return;
  transitionTo(*shade, {.alpha = 1, .time = kFadeTime - kTurnTime, .transition = Easing(underShade).mirror()},
               kShadeFade);
}

// --- the frame that all share ----------------------------------------------------------------------------------------

void Popup::coverScreen(const Ref<DisplayObject>& cover, const Callback<>& onTouch) {
  for (const char* event : {"touch", "tap"}) {
    cover->addListener(event, [onTouch] {
      onTouch();
      return true;
    });
  }
  shade = LivingGroup::insert(1, cover);
  shade->x = centerX - x;
  shade->y = centerY - y;
}

void Popup::insertShade(Callback<> onTouch) {
  const auto cover = make<Rect>(0, 0, screenWidth, screenHeight);
  cover->fill = kShade;
  coverScreen(cover, onTouch);
}

void Popup::insertBackground() { coverScreen(QVStyle->newBackground("popupBackground")); }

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
