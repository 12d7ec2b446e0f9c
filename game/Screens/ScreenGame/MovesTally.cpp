#include "MovesTally.h"

#include <algorithm>

#include "BoardRules.h"
#include "Hud.h"
#include "OutlinedText.h"
#include "QVStyle.h"

namespace {

constexpr double kTextSize = 54;
constexpr double kStart = 0.8, kGrowth = 0.03, kEnd = 1.2, kArrives = 0.2;  // of that

TextStyle gold() {
  return outlined({.font = "gamefont", .size = kTextSize, .color = rgb(255, 222, 70)}, 3, rgb(61, 15, 112));
}

}  // namespace

MovesTally::MovesTally() : text(insert(QVStyle->newText(gold()))) {}

void MovesTally::show(int moves) {
  text->setText("+" + std::to_string(moves * kPointsPerMove));
  leap(*this, *this, "tally", std::min(kStart + kGrowth * moves, kEnd));
}

void MovesTally::flyTo(Point place) {
  transitionTo(*this, {.x = place.x,
                       .y = place.y,
                       .xScale = kArrives,
                       .yScale = kArrives,
                       .time = kFlight,
                       .delay = kSeen,
                       .transition = Easing::kInQuad,
                       .onComplete = [this] { destroy(); }});
}
