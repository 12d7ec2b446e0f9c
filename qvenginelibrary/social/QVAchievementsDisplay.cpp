#include "QVAchievementsDisplay.h"

namespace {

constexpr char kEvent[] = "achievements", kTransition[] = "notificationTransition";

// Where banners come to and where they go, as far as nobody says something else.
constexpr double kShownY = 25, kHiddenY = -25, kRest = 500;

void complete(BannerAnimation& animation, double delay, double y) {
  animation.animationDelay = animation.animationDelay.value_or(delay);
  animation.x = animation.x.value_or(centerX);
  animation.y = animation.y.value_or(screenTop + y);
}
AchievementsDisplayParams completed(AchievementsDisplayParams params) {
  complete(params.animateIn, 0, kShownY);
  complete(params.animateOut, kRest, kHiddenY);
  return params;
}

/// The style in the sheet that is asked first, or else its identifier.
template <class Style>
StyleOf<Style> styleIn(const StyleSheet* sheet, StyleSection<Style> StyleSheet::*section, const Key& id) {
  if (!sheet) return id;
  const auto found = (sheet->*section).find(id);
  return found == (sheet->*section).end() ? StyleOf<Style>(id) : StyleOf<Style>(found->second);
}

Point anchorOf(const std::optional<ReferencePoint>& point, double anchorX, double anchorY) {
  return point ? convertReferencePointConstantsToAnchor(*point) : Point{anchorX, anchorY};
}

}  // namespace

AchievementsDisplay::AchievementsDisplay(Params given) : params(completed(std::move(given))) {
  setDisplayNotification(params.displayNotification);
  listener = app().events.addListener(kEvent, *this, [this](const AchievementsEvent& event) {
    if (displayNotification && event.phase == AchievementsEvent::Phase::completed)
      displayAchievements(event.achievements);
  });
}

void AchievementsDisplay::setDisplayNotification(bool isOn) {
  displayNotification = isOn;
  AchievementsManager* const shared = QVAchievementsManager.find();
  AchievementsManager* const manager = params.achievementsManager ? params.achievementsManager.get() : shared;
  if (manager) manager->setShowBanner(!isOn);
}

// --- one banner after the other ------------------------------------------------------------------------------------

void AchievementsDisplay::displayAchievements(const Achievements& achievements) {
  for (const Ref<Achievement>& achievement : achievements) displayAchievement(achievement);
}

void AchievementsDisplay::displayAchievement(const Ref<Achievement>& achievement) {
  if (notification) return enqueueAchievement(achievement);
  notification = insert(newNotificationForAchievement(*achievement));
  notification->x = params.notificationX;
  notification->y = params.notificationY;
  animate(*notification, kTransition, params.animateIn, [this] { hideAchievement(); });
}

void AchievementsDisplay::hideAchievement() {
  if (notification) animate(*notification, kTransition, params.animateOut, [this] { removeNotification(); });
}

void AchievementsDisplay::removeNotification() {
  notification->destroy();
  notification = nullptr;
  checkAchievementsQueue();
}

Ref<Achievement> AchievementsDisplay::dequeueAchievement() {
  if (queue.empty()) return nullptr;
  const Ref<Achievement> first = queue.front();
  queue.pop_front();
  return first;
}

void AchievementsDisplay::checkAchievementsQueue() {
  if (const auto next = dequeueAchievement()) displayAchievement(next);
}

void AchievementsDisplay::animate(DisplayObject& object, const Key& id, const BannerAnimation& animation,
                                  const Callback<>& callback) {
  if (animation.animationType != kAchievementsDisplayAnimationTypeMove) return callback();
  transitionTo(object,
               {.x = animation.x,
                .y = animation.y,
                .time = animation.animationTime,
                .delay = animation.animationDelay.value_or(0),
                .onStart = animation.onStart,
                .onComplete =
                    [callback, onComplete = animation.onComplete](DisplayObject& moved) {
                      onComplete(moved);
                      callback();
                    }},
               id);
}

// --- what is on a banner -------------------------------------------------------------------------------------------

Ref<Group> AchievementsDisplay::newNotificationForAchievement(const Achievement& achievement) const {
  const AchievementInfo& info = achievement.config.info;
  const auto box = QVStyle->newBox(styleIn(params.stylesheet, &StyleSheet::box, params.boxStyle),
                                   {.x = 0, .y = 0, .width = params.boxWidth, .height = params.boxHeight});
  const auto content = box->insert(make<Group>());
  insertText(*content, params.title, info.title, info.titleOptions);
  insertText(*content, params.description, info.description, info.descriptionOptions);
  if (info.image) {
    const auto image = content->insert(QVStyle->newImage(*info.image));
    image->x = params.imageXOffset;
    image->y = params.imageYOffset;
  }
  const Point anchor = anchorOf(params.referencePoint, params.anchorX, params.anchorY);
  content->anchorChildren = true;
  content->anchorX = anchor.x;
  content->anchorY = anchor.y;
  content->x = params.notificationXOffset;
  content->y = params.notificationYOffset;
  return box;
}

void AchievementsDisplay::insertText(Group& content, const BannerText& look, const std::string& label,
                                     const Record& options) const {
  if (label.empty()) return;
  const Point anchor = anchorOf(look.referencePoint, look.anchorX, look.anchorY);
  content.insert(
      QVStyle->newText(styleIn(params.stylesheet, &StyleSheet::text, look.style), {.label = label,
                                                                                   .x = look.xOffset,
                                                                                   .y = look.yOffset,
                                                                                   .width = look.width,
                                                                                   .height = look.height,
                                                                                   .align = look.align,
                                                                                   .anchorX = anchor.x,
                                                                                   .anchorY = anchor.y,
                                                                                   .localize = true,
                                                                                   .labelOptions = options}));
}

void AchievementsDisplay::onStop() { app().events.removeListener(listener); }
