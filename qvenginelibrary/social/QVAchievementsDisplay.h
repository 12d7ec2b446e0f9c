#pragma once

#include <deque>
#include <optional>

#include "QVAchievementsManager.h"
#include "QVStyle.h"
#include "QVTransition.h"
#include "QVUtil.h"

/// The one way in which banners come and go; with any other number they do so at once.
inline constexpr int kAchievementsDisplayAnimationTypeMove = 1;

/// How a banner comes or goes. What is absent stays as usual.
struct BannerAnimation {
  int animationType = kAchievementsDisplayAnimationTypeMove;
  double animationTime = 1000;  ///< milliseconds
  std::optional<double> animationDelay{}, x{}, y{};
  Callback<DisplayObject&> onStart{}, onComplete{};
};

/// Where a text of the banner stands, and how it looks.
struct BannerText {
  Key style = 1;
  double xOffset = 0, yOffset = 0;
  std::optional<ReferencePoint> referencePoint{};  ///< in place of the anchors
  double anchorX = 0.5, anchorY = 0.5;
  double width = 0, height = 0;
  Alignment align = Alignment::kLeft;
};

struct AchievementsDisplayParams {
  double notificationX = centerX, notificationY = screenTop - 25;  ///< where a banner waits
  const StyleSheet* stylesheet = nullptr;                          ///< asked first; it must outlive the display
  Key boxStyle = 1;
  double boxWidth = 200, boxHeight = 50;
  BannerText title{}, description{};
  double imageXOffset = 0, imageYOffset = 0;
  std::optional<ReferencePoint> referencePoint{};  ///< of texts and picture together
  double anchorX = 0.5, anchorY = 0.5;
  double notificationXOffset = 0, notificationYOffset = 0;
  BannerAnimation animateIn{}, animateOut{};
  bool displayNotification = true;
  Ref<AchievementsManager> achievementsManager{};  ///< absent is the game's shared one, if there is one
};

/// Tells the player of each achievement by a banner at the top of the screen, one after the other. Meanwhile the game
/// network keeps its own banners away.
class AchievementsDisplay : public Group, public TransitionControls {
 public:
  using Params = AchievementsDisplayParams;
  explicit AchievementsDisplay(Params params);

  void displayAchievements(const Achievements& achievements);
  void displayAchievement(const Ref<Achievement>& achievement);
  /// Sends the banner away that shows now.
  void hideAchievement();
  /// Achievements that come while it is off are never shown.
  void setDisplayNotification(bool isOn);
  /// Takes no notice of achievements any more.
  void onStop();

  // --- the steps of it ---

  /// A banner that nobody has inserted yet.
  Ref<Group> newNotificationForAchievement(const Achievement& achievement) const;
  /// Moves an object as a banner comes or goes. The callback follows its end.
  void animate(DisplayObject& object, const Key& id, const BannerAnimation& animation, const Callback<>& callback = {});

  // Those that wait for their banner.
  void enqueueAchievement(const Ref<Achievement>& achievement) { queue.push_back(achievement); }
  Ref<Achievement> dequeueAchievement();  ///< nothing when none waits
  void checkAchievementsQueue();          ///< shows the next one

 private:
  void insertText(Group& content, const BannerText& look, const std::string& label, const Record& options) const;
  void removeNotification();

  const Params params;
  ListenerId listener = ListenerId::kNone;
  bool displayNotification = true;
  std::deque<Ref<Achievement>> queue;
  Ref<Group> notification;  ///< the banner that shows now
};
