#include "PlayerMark.h"

#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "QVTransitionImproved.h"
#include "Sheets.h"

namespace {

constexpr double kBob = 0.8, kBobTime = 70;
constexpr double kMoveTime = 500;

constexpr double kStarSparkleTime = 600, kIdleSparkleTime = 500;

/// The last picture stays twice as long.
Ref<Sprite> newSparkles(const char* sequence, const char* frames, int count, double time) {
  std::vector<std::string> names = numberedImageNames(frames, 1, count);
  names.push_back(names.back());
  auto sparkles = QVStyle->newSprite(
      {.imageSheet = kMapSheet, .sequences = {{.name = sequence, .frames = names, .time = time, .loopCount = 1}}});
  sparkles->isVisible = false;
  return sparkles;
}

}  // namespace

PlayerMark::PlayerMark()
    : playerMark(insert(QVStyle->newImage({.name = "player", .imageSheet = kMapSheet}))),
      starSparkleSprite(insert(newSparkles("sparkleStarSequence", "lvl_sparkle%d", 6, kStarSparkleTime))),
      idleSparkleSprite(insert(newSparkles("sparkleIdleSequence", "lvl2_sparkle%d", 3, kIdleSparkleTime))) {}

void PlayerMark::startIdleAnimation() {
  playerMark->y = -kBob;
  startTransition("playerIdleAnimation",
                  QVTransitionImproved->to(*playerMark, {.y = kBob,
                                                         .time = kBobTime,
                                                         .transition = Easing::kInOutSine,
                                                         .loopCount = kForever,
                                                         .loopDirection = LoopDirection::kBounce}));
}

void PlayerMark::startNextLevelAnimation(const Walk& walk) {
  if (!walk.wonLevel) return moveOn(walk);
  QVAudio->playSound(kSFXMapLevelClear);
  walk.wonLevel->setState(MapStopState::kComplete);
  sparkle(starSparkleSprite, kStarSparkleTime, [this, walk] { moveOn(walk); });
}

void PlayerMark::moveOn(const Walk& walk) {
  transitionTo(*this,
               {.x = walk.place.x, .y = walk.place.y, .time = kMoveTime, .onComplete = [this, walk] { arrive(walk); }});
}

void PlayerMark::arrive(const Walk& walk) {
  if (walk.isThroughGate) {
    walk.onComplete();
  } else {
    sparkle(idleSparkleSprite, kIdleSparkleTime, [walk] { walk.onComplete(); });
  }
  walk.destination->setState(MapStopState::kActive);
  QVAudio->playSound(kSFXMapLevelUnlock);
}

void PlayerMark::sparkle(const Ref<Sprite>& sparkles, double time, std::function<void()> onEnd) {
  sparkles->isVisible = true;
  sparkles->play();
  startTimer(time, [sparkles, onEnd = std::move(onEnd)] {
    sparkles->isVisible = false;
    onEnd();
  });
}
