#include "Emitter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Application.h"

namespace {

const std::vector<Point> kArrow = {{-8, 0}, {8, 0}, {0, -24}, {-8, 0}};
constexpr double kArrowWidth = 3;

}  // namespace

Point towards(double degrees) {
  const double angle = degrees * std::numbers::pi / 180;
  return {std::sin(angle), -std::cos(angle)};
}

Emitter::Emitter(std::string name, const Colour& markerColour)
    : name(std::move(name)), arrow(insert(make<OpenLine>(kArrow, kArrowWidth, markerColour))) {}

Emitter::Attached* Emitter::find(const std::string& type) {
  const auto found = std::ranges::find_if(attached, [&](const Attached& one) { return one.type->name == type; });
  return found == attached.end() ? nullptr : &*found;
}

void Emitter::followTarget() {
  const Ref<DisplayObject> target = followObject.lock();
  if (!target || target->isDestroyed()) return;
  Point place = {target->x + followXOff, target->y + followYOff};
  if (target->parent()) place = target->parent()->localToContent(place);
  if (parent()) place = parent()->contentToLocal(place);
  x = place.x;
  y = place.y;
  if (followRotation) rotation = target->rotation + followRotationOffset;
}

void Emitter::playSound(double now) {
  if (!sound || soundChannel != 0 || now - startTime <= soundDelay) return;
  if (soundOptionChannel > 0) app().audio.stop(soundOptionChannel);
  soundChannel = app().audio.play(sound, {.channel = soundOptionChannel, .loops = soundLoops}).channel;
}
