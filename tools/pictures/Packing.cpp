/*
 * Packs rectangles by trying many orders until one fits. pack() first removes the fixed items from
 * the free space, then gives each attempt an order and a copy of that space. packInOrder() places
 * the items one by one, and FreeSpace shrinks after each. The random numbers start from a constant
 * seed, which makes the result repeatable.
 */
#include "Packing.h"

#include <algorithm>
#include <limits>
#include <random>
#include <utility>

namespace {

constexpr int kAttempts = 20000;

// Rectangles that merely touch don't overlap.
bool overlap(const Rectangle& left, const Rectangle& right) {
  return left.x < right.x + right.width && right.x < left.x + left.width && left.y < right.y + right.height &&
         right.y < left.y + left.height;
}

/// The empty space, as all the largest rectangles that fit into it (they overlap each other).
class FreeSpace {
 public:
  FreeSpace(int width, int height) : spaces{{0, 0, width, height}} {}

  void take(const Rectangle& taken) {
    std::vector<Rectangle> left;
    for (const Rectangle& space : spaces) {
      if (!overlap(space, taken)) {
        left.push_back(space);
        continue;
      }
      const int right = space.x + space.width, bottom = space.y + space.height;
      const int takenRight = taken.x + taken.width, takenBottom = taken.y + taken.height;
      // What remains are up to four strips, each as long as the space allows. Taking 4x3 from the
      // corner of a 10x10 space leaves 6x10 on the right and 10x7 below, which share a corner.
      if (taken.x > space.x) left.push_back({space.x, space.y, taken.x - space.x, space.height});
      if (takenRight < right) left.push_back({takenRight, space.y, right - takenRight, space.height});
      if (taken.y > space.y) left.push_back({space.x, space.y, space.width, taken.y - space.y});
      if (takenBottom < bottom) left.push_back({space.x, takenBottom, space.width, bottom - takenBottom});
    }
    spaces.clear();
    for (std::size_t i = 0; i < left.size(); ++i) {
      bool isCovered = false;
      for (std::size_t j = 0; j < left.size() && !isCovered; ++j) {
        // Drops spaces that lie within another one. Of equal spaces the first stays; without the
        // comparison of j and i they would remove each other.
        isCovered = i != j && left[j].contains(left[i]) && (j < i || !left[i].contains(left[j]));
      }
      if (!isCovered) spaces.push_back(left[i]);
    }
  }

  /// Puts the item where it leaves the narrowest strip beside it, or as far up as possible.
  bool place(Rectangle& item, bool prefersTop) const {
    // The largest int also stands for "nothing fits" at the end.
    auto best = std::pair(std::numeric_limits<int>::max(), 0);
    for (const Rectangle& space : spaces) {
      const int besideX = space.width - item.width, besideY = space.height - item.height;
      if (besideX < 0 || besideY < 0) continue;
      const auto cost = prefersTop ? std::pair(space.y + item.height, space.x)
                                   : std::pair(std::min(besideX, besideY), std::max(besideX, besideY));
      if (cost >= best) continue;
      best = cost;
      item.x = space.x;
      item.y = space.y;
    }
    return best.first != std::numeric_limits<int>::max();
  }

 private:
  std::vector<Rectangle> spaces;
};

// `space` is a copy, so a failed attempt leaves the caller's space untouched. The items may keep
// places from a failed attempt; the next one overwrites them.
bool packInOrder(std::vector<PackedItem>& items, const std::vector<std::size_t>& order, FreeSpace space, int gap,
                 bool prefersTop) {
  for (const std::size_t index : order) {
    Rectangle spaced = items[index].place;
    spaced.width += gap;
    spaced.height += gap;
    if (!space.place(spaced, prefersTop)) return false;
    space.take(spaced);
    items[index].place.x = spaced.x;
    items[index].place.y = spaced.y;
  }
  return true;
}

}  // namespace

bool pack(std::vector<PackedItem>& items, int width, int height, int gap) {
  // Items are placed with the gap added on their right and bottom. The area grows by the same
  // amount, so that an item can still reach the edge: with a gap of 2, one 100 wide fits a width
  // of 100 as 102 in 102.
  FreeSpace space(width + gap, height + gap);
  std::vector<std::size_t> order;
  for (std::size_t i = 0; i < items.size(); ++i) {
    const Rectangle& place = items[i].place;
    if (items[i].isFixed) {
      space.take({place.x - gap, place.y - gap, place.width + 2 * gap, place.height + 2 * gap});
    } else {
      order.push_back(i);
    }
  }

  // Large ones first usually works; where it is tight, a little disorder finds the way.
  std::mt19937 random(1);
  std::vector<double> weights(items.size());
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    // The first six attempts are orderly and combine three measures of size with two ways of
    // placing. Later ones vary in disorder from 0.1 to 0.91.
    const double disorder = attempt < 6 ? 0 : 0.1 + 0.9 * (attempt % 10) / 10.0;
    for (const std::size_t i : order) {
      const double itemWidth = items[i].place.width, itemHeight = items[i].place.height;
      // The small share of the width decides between items of equal height.
      const double sizes[] = {std::max(itemWidth, itemHeight), itemHeight + itemWidth / 1000, itemWidth + itemHeight};
      const double chance = static_cast<double>(random()) / static_cast<double>(std::mt19937::max());
      weights[i] = sizes[attempt / 2 % 3] * (1 - disorder * chance);
    }
    std::stable_sort(order.begin(), order.end(),
                     [&](std::size_t left, std::size_t right) { return weights[left] > weights[right]; });
    if (packInOrder(items, order, space, gap, attempt % 2 == 1)) return true;
  }
  return false;
}
