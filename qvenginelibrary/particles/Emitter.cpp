#include "Emitter.h"

#include <algorithm>

namespace {

const std::vector<Point> kArrow = {{-8, 0}, {8, 0}, {0, -24}, {-8, 0}};
constexpr double kArrowWidth = 3;

}  // namespace

Emitter::Emitter(std::string name, const Colour& markerColour)
    : name(std::move(name)), arrow(insert(make<OpenLine>(kArrow, kArrowWidth, markerColour))) {}

Emitter::Attached* Emitter::find(const std::string& type) {
  const auto found = std::ranges::find_if(attached, [&](const Attached& one) { return one.type->name == type; });
  return found == attached.end() ? nullptr : &*found;
}
