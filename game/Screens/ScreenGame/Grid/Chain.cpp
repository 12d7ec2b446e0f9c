#include "Chain.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "QVStyle.h"
#include "Sheets.h"

namespace {

Ref<Sprite> newLink(Point from, Point to) {
  const Ref<Sprite> link = QVStyle->newSprite(
      {.imageSheet = kGameSheet,
       .x = (from.x + to.x) / 2,
       .y = (from.y + to.y) / 2,
       .sequences = {{.name = "kLinkSequence", .frames = numberedImageNames("connection%02d", 1, 4), .time = 400}}});
  link->yScale = std::hypot(to.x - from.x, to.y - from.y) / link->height();
  link->play();
  return link;
}

}  // namespace

bool Chain::contains(const Block& block) const {
  return std::ranges::any_of(linked, [&](const Ref<Block>& one) { return one.get() == &block; });
}

double Chain::direction() const {
  const Block* const previous = previousBlock();
  if (!previous) return 0;
  return std::atan2(lastBlock().row - previous->row, lastBlock().col - previous->col) * 180 / std::numbers::pi;
}

void Chain::add(const Ref<Block>& block) {
  const Ref<Block> previous = linked.empty() ? nullptr : linked.back();
  linked.push_back(block);
  ownTokens.push_back(block->powerUpStack().size());
  if (!previous) return;
  const Ref<Sprite> link = insert(1, newLink(previous->centre(), block->centre()));
  link->rotation = direction() + 90;
  links.push_back(link);
  while (const Ref<PowerUp> token = previous->popPowerUp()) block->pushPowerUp(token);
}

void Chain::stepBack() {
  const Ref<Block> left = linked.back();
  const std::size_t own = ownTokens.back();
  linked.pop_back();
  ownTokens.pop_back();
  if (!links.empty()) {
    links.back()->destroy();
    links.pop_back();
  }
  if (linked.empty()) return;
  while (left->powerUpStack().size() > own) lastBlock().pushPowerUp(left->popPowerUp());
}

void Chain::removeLinks() {
  for (const Ref<Sprite>& link : links) link->destroy();
  links.clear();
}
