#include "Zibb.h"

#include "QVScreenDimensions.h"
#include "QVStyle.h"
#include "QVTable.h"
#include "QVTransitionImproved.h"
#include "Random.h"
#include "Sheets.h"

namespace {

constexpr const char* kPictures[] = {"purple_02", "aqua_02", "blue_02", "green_02", "orange_02", "red_02", "white_02"};
constexpr double kAlpha = 0.7;

constexpr int kStep = 50;     // the farthest that it goes at once, along each axis
constexpr int kTurn = 60;     // degrees
constexpr double kBob = 0.8;  // downwards, and back
constexpr double kBobTime = 70;
constexpr int kBobs = 9;

double random(int lowest, int highest) { return static_cast<double>(app().random.whole(lowest, highest)); }

/// Back to the screen when it has left that, else anywhere.
double stepFrom(double place, double first, double last) {
  if (place > last) return -kStep;
  if (place < first) return kStep;
  return random(-kStep, kStep);
}

}  // namespace

Zibb::Zibb(GameObjectNotifications gameObjectNotifications)
    : LivingGroup(std::move(gameObjectNotifications)),
      image(insert(QVStyle->newImage({.name = sortElem(kPictures), .imageSheet = kBlocksSheet}))) {
  alpha = kAlpha;
}

void Zibb::onStart() {
  wander();
  turn();
  bobAfter(random(1000, 2000));
}

void Zibb::wander() {
  transitionTo(*this,
               {.x = stepFrom(x, screenLeft, screenRight),
                .y = stepFrom(y, screenTop, screenBottom),
                .time = random(600, 800),
                .delay = random(1500, 9000),
                .delta = true,
                .transition = Easing::kInOutSine,
                .onComplete = [this] { wander(); }},
               "transtionAnimation");
}

void Zibb::turn() {
  transitionTo(*this,
               {.rotation = random(-kTurn, kTurn),
                .time = random(600, 800),
                .delay = random(5000, 8000),
                .delta = true,
                .transition = Easing::kInOutSine,
                .onComplete = [this] { turn(); }},
               "rotationAnimation");
}

void Zibb::bobAfter(double delay) {
  startTransition("shakeAnimation",
                  QVTransitionImproved->to(*image, {.y = kBob,
                                                    .time = kBobTime,
                                                    .delay = delay,
                                                    .delta = true,
                                                    .transition = Easing::kInOutSine,
                                                    .loopCount = 2 * kBobs - 1,
                                                    .loopDirection = LoopDirection::kBounce,
                                                    .onComplete = [this] { bobAfter(random(1500, 4000)); }}));
}
