#include "GameLoseAnimation.h"

#include "GameNotifications.h"
#include "ImageSheets.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVTransitionImproved.h"
#include "Sheets.h"

namespace {

constexpr double kAppearTime = 300, kShrinkTime = 8000, kTurnTime = 5000;
constexpr double kCompleteDelay = 3000;  // after the hole has appeared
constexpr double kHoleStart = 12, kHoleScale = 8, kHoleAlpha = 0.8, kMessageStart = 0.0001;

Ref<Image> pictureIn(LivingGroup& group, const char* name) {
  const Ref<Image> picture = imageFromImageSheet(kGameSheet, name);
  return picture ? group.insert(picture) : picture;
}

}  // namespace

GameLoseAnimation::GameLoseAnimation()
    : LivingGroup({.pause = kPauseNotification, .resume = kResumeNotification}),
      backgroundImage(pictureIn(*this, "blackhole_lose")),
      image(pictureIn(*this, "msg_timesup")) {}

void GameLoseAnimation::play(Callback<> onComplete) {
  QVAudio->playSound(kSFXLevelFail);
  if (onComplete) startTimer(kAppearTime + kCompleteDelay, [onComplete] { onComplete(); });
  if (backgroundImage) {
    backgroundImage->xScale = backgroundImage->yScale = kHoleStart;
    backgroundImage->alpha = 0;
    const auto shrink = [](DisplayObject& hole) {
      QVTransitionImproved->to(hole, {.xScale = 1, .yScale = 1, .alpha = kHoleAlpha, .time = kShrinkTime});
    };
    QVTransitionImproved->to(*backgroundImage, {.xScale = kHoleScale,
                                                .yScale = kHoleScale,
                                                .alpha = 1,
                                                .time = kAppearTime,
                                                .transition = Easing::kInQuad,
                                                .onComplete = shrink});
    QVTransitionImproved->to(*backgroundImage, {.rotation = 360, .time = kTurnTime, .loopCount = kForever});
  }
  if (image) {
    image->xScale = image->yScale = kMessageStart;
    image->alpha = 0;
    QVTransitionImproved->to(
        *image, {.xScale = 1, .yScale = 1, .alpha = 1, .time = kAppearTime, .transition = Easing::kInQuad});
  }
}
