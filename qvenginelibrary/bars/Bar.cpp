#include "Bar.h"

#include <cmath>

#include "QVStyle.h"

Ref<Image> Bar::insertPicture(Group& layer, const std::optional<ImageParams>& picture) {
  if (!picture) return nullptr;
  const Ref<Image> image = layer.insert(QVStyle->newImage(*picture));
  image->x = image->y = 0;
  return image;
}

void Bar::moveTo(DisplayObject& part, std::initializer_list<BarTarget> targets, const BarMove& move) {
  if (isDestroyed()) return;
  if (!move.animated) {
    for (const BarTarget& target : targets) target.number.of(part) = target.value;
    return move.onComplete();
  }
  TweenParams tween{.transition = move.transition, .onComplete = move.onComplete};
  double distance = 0;
  for (const auto& [number, value, units] : targets) {
    tween.*number.tweened = value;
    distance = std::hypot(distance, (value - number.of(part)) * units);
  }
  tween.time = move.time.value_or(move.speed == 0 ? 0 : distance / move.speed);
  const Ref<Tween> started = QVTransitionImproved->to(part, tween);
  move.id ? startTransition(*move.id, started) : startTransition(started);
}
