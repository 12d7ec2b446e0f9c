#include "ButtonSkeleton.h"

namespace {

constexpr char kPressing[] = "pressing", kPressed[] = "pressed";
constexpr char kReleasing[] = "releasing", kReleased[] = "released";

void queueSteadyLook(QVSkeleton& skeleton, const std::string& animation) {
  if (animation == kPressing) skeleton.addAnimationByName(kPressed, true);
  if (animation == kReleasing) skeleton.addAnimationByName(kReleased, true);
}

QVSkeleton::Params completed(QVSkeleton::Params params) {
  if (!params.onAnimationStart) params.onAnimationStart = queueSteadyLook;
  return params;
}

}  // namespace

ButtonBaseSkeleton::ButtonBaseSkeleton(Params params)
    : ButtonSkin(params.gameObjectNotifications), skeleton(insert(make<QVSkeleton>(completed(params.skeleton)))) {
  x = params.x;
  y = params.y;
  config = {.width = params.width.value_or(skeleton->width()),
            .height = params.height.value_or(skeleton->height()),
            .graphics = params.graphics,
            .action = params.action};

  const auto play = [this](Callback<TouchEvent&>& hook, const char* animation, bool isLooping = false) {
    if (!hook) hook = [this, animation, isLooping] { skeleton->setAnimationByName(animation, isLooping); };
  };
  play(config.graphics.pressing, kPressing);
  play(config.graphics.pressed, kPressed, !params.dontLoopPressed);
  play(config.graphics.releasing, kReleasing);
  play(config.graphics.released, kReleased, !params.dontLoopReleased);
}

void ButtonBaseSkeleton::onStart() {
  TouchEvent none;
  none.target = this;
  config.graphics.released(none);
}
