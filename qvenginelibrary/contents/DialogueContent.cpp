#include "DialogueContent.h"

#include "QVAudio.h"
#include "QVBackKeyListeners.h"
#include "QVTouchLocker.h"

namespace {

constexpr double kTouchMargin = 8;

constexpr double kSmall = 0.001;  // the scale of a box that can't be seen
constexpr double kFadeTime = 200, kFadeOutDelay = 150;
constexpr double kGrowTime = 300, kGrowDelay = 200, kShrinkTime = 150;
constexpr char kFade[] = "alphaTransition", kScale[] = "scaleTransition";

BackgroundStyle backgroundOf(const ContentStylesheet& sheet) {
  const auto own = sheet.background.find("Default");
  if (own != sheet.background.end()) return own->second;
  return {.color = Colour(0, 0, 0, 0.75), .width = screenWidth, .height = screenHeight};
}

template <class T>
T found(const std::map<std::string, T>& section, const std::string& name, T absent) {
  const auto entry = section.find(name);
  return entry == section.end() ? absent : entry->second;
}

}  // namespace

DialogueContent::DialogueContent(QVContentStack& host, ContentStylesheet look)
    : Content(host), stylesheet(std::move(look)), boxGroup(make<LivingGroup>()) {
  lockGlobalTouch(*this, kTouchMargin);
  if (const auto background = QVStyle->newBackground(backgroundOf(stylesheet))) {
    background->x = centerX;
    background->y = centerY;
    insert(background);
  }
  insert(boxGroup);
  boxGroup->x = centerX;
  boxGroup->y = centerY;
  boxGroup->xScale = boxGroup->yScale = kSmall;
  if (stylesheet.buttonSound) QVAudio->loadSound(*stylesheet.buttonSound);
}

// --- what goes into the box ------------------------------------------------------------------------------------------

Point DialogueContent::positionOf(const std::string& name) const { return found(stylesheet.positions, name, {}); }

Ref<TextObject> DialogueContent::insertText(const std::string& name, const std::string& text, double width) {
  const Point place = positionOf(name);
  return boxGroup->insert(QVStyle->newText(name, {.label = text,
                                                  .x = place.x,
                                                  .y = place.y,
                                                  .width = width,
                                                  .align = Alignment::kCentre,
                                                  .styleSheet = stylesheet}));
}

Ref<WidgetButton> DialogueContent::insertButton(const std::string& name, const std::string& label,
                                                Callback<> onRelease) {
  const Point place = positionOf(name + "Button"), scale = found(stylesheet.scales, name + "Button", {1, 1});
  const auto button = boxGroup->insert(QVStyle->newButton(name, {.label = label,
                                                                 .x = place.x,
                                                                 .y = place.y,
                                                                 .id = "bt" + name,
                                                                 .styleSheet = stylesheet,
                                                                 .onRelease = [this, onRelease] {
                                                                   const Ref<Counted> alive(this);
                                                                   playButtonSound();
                                                                   onRelease();
                                                                 }}));
  button->xScale = scale.x;
  button->yScale = scale.y;
  return button;
}

void DialogueContent::playButtonSound() const {
  if (stylesheet.buttonSound) QVAudio->playSound(*stylesheet.buttonSound);
}

// --- coming and going ------------------------------------------------------------------------------------------------

void DialogueContent::appear() {
  transitionTo(*this, {.alpha = 1, .time = kFadeTime}, kFade);
  transitionLocked(*boxGroup,
                   {.xScale = 1,
                    .yScale = 1,
                    .time = kGrowTime,
                    .delay = kGrowDelay,
                    .transition = Easing::kOutBack,
                    .onStart = [this] { onGrow(); },
                    .onComplete = [this] { QVBackKeyListeners->setLocked(*this, false); }},
                   kScale);
  QVBackKeyListeners->setLocked(*this, backKeyWaits);
  takeBackKey();
}

void DialogueContent::disappear(Callback<> onGone) {
  transitionLocked(
      *this, {.alpha = 0, .time = kFadeTime, .delay = kFadeOutDelay, .onComplete = onGone, .onCancel = onGone}, kFade);
  transitionTo(*boxGroup, {.xScale = kSmall, .yScale = kSmall, .time = kShrinkTime}, kScale);
}

void DialogueContent::onDeactivate() {
  QVBackKeyListeners->setLocked(*this, false);
  leaveBackKey();
}

void DialogueContent::takeBackKey() {
  QVBackKeyListeners->insertBackKeyListener(*this, [this] { onBackKey(); });
}
void DialogueContent::leaveBackKey() { QVBackKeyListeners->removeBackKeyListener(*this); }
