#pragma once

#include <algorithm>
#include <vector>

#include "Ref.h"

/// Objects that are listed without being kept alive. Those that are gone make room for new ones by themselves.
template <class T>
class WeakList {
 public:
  void add(const T& object) {
    if (objects.size() == sweepSize) {
      std::erase_if(objects, [](const Weak<T>& listed) { return !listed; });
      sweepSize = std::max(kSmallestSweep, 2 * objects.size());
    }
    objects.emplace_back(&object);
  }
  /// Whether it was there.
  bool remove(const T& object) {
    return std::erase_if(objects, [&](const Weak<T>& listed) { return listed == &object; }) > 0;
  }
  bool contains(const T& object) const {
    return std::ranges::any_of(objects, [&](const Weak<T>& listed) { return listed == &object; });
  }
  bool isEmpty() const {
    return std::ranges::none_of(objects, [](const Weak<T>& listed) { return static_cast<bool>(listed); });
  }
  void clear() { objects.clear(); }

  /// Those there are now, in the order in which they were added. The list may change while they are walked.
  std::vector<Ref<T>> all() const {
    std::vector<Ref<T>> living;
    for (const Weak<T>& listed : objects) {
      if (listed) living.push_back(listed.lock());
    }
    return living;
  }

 private:
  static constexpr std::size_t kSmallestSweep = 32;
  std::vector<Weak<T>> objects;
  std::size_t sweepSize = kSmallestSweep;
};
