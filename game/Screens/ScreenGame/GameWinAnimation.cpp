#include "GameWinAnimation.h"

#include "GameNotifications.h"
#include "ParticlePreset.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVScreenDimensions.h"
#include "QVStyle.h"
#include "Sheets.h"

namespace {

constexpr double kStart = -0.6;  // of the height of the screen, from its middle
constexpr double kDropTime = 500, kHoldTime = 1000, kLeaveTime = 500;

}  // namespace

GameWinAnimation::GameWinAnimation()
    : LivingGroup({.pause = kPauseNotification, .resume = kResumeNotification}),
      particlesGroup(insert(make<Group>())),
      image(insert(QVStyle->newImage({.name = "msg_win", .imageSheet = kGameSheet}))) {
  x = centerX;
  y = centerY;
}

void GameWinAnimation::onStop() {
  if (ParticleShine.isLoaded()) ParticleShine->deleteEmitters();
}

void GameWinAnimation::play(Callback<> onComplete) {
  QVAudio->playSound(kSFXLevelClear);
  image->y = kStart * screenHeight;
  const auto leave = [this, onComplete] {
    transitionTo(*image, {.x = screenWidth,
                          .time = kLeaveTime,
                          .delay = kHoldTime,
                          .delta = true,
                          .transition = Easing::kInQuad,
                          .onComplete = onComplete});
  };
  transitionTo(*image, {.y = 0, .time = kDropTime, .transition = Easing::kOutBounce, .onComplete = leave});
}
