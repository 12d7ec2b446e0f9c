#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "Value.h"
#include "WholeObject.h"

/// What an object has started, by name or by number. The engine keeps what is running; what is paused is kept here.
/// At most one runs under one name. An operation on a name that has nothing to it does nothing. The functions that are
/// called meanwhile may end the object.
template <class Owner, class Handle>
class NamedHandles {
 public:
  explicit NamedHandles(Owner& object) : owner(object) {}
  NamedHandles(const NamedHandles&) = delete;  // a copy would end what belongs to the first owner

  /// Takes in what was just started; without a name it gets a number that was never used before. Gives back either.
  Key add(const Ref<Handle>& handle, std::optional<Key> id = {}) {
    const Ref<Counted> alive = wholeObject(owner);
    if (id) {
      cancel(*id);
    } else {
      id = Key(++lastNumber);
    }
    if (!handle) return *id;
    handle->owner = alive;
    if (entries.size() >= sweepSize) sweep();
    entries.emplace(*id, Entry{++started, handle, {}});
    return *id;
  }

  void pause(const Key& id) { pauseThose(&id); }
  void pauseAll() { pauseThose(nullptr); }
  void resume(const Key& id) { resumeThose(&id); }
  void resumeAll() { resumeThose(nullptr); }
  void cancel(const Key& id) { cancelThose(&id); }
  void cancelAll() { cancelThose(nullptr); }
  /// Forgets all of them and hands them over.
  std::vector<Ref<Handle>> takeAll() { return take(nullptr); }

 private:
  struct Entry {
    std::uint64_t order;
    Weak<Handle> handle;
    Ref<Handle> keptWhilePaused;
  };
  using Entries = std::multimap<Key, Entry>;

  // All of them when there is no id, in the order in which they were started. Their functions may change the list, so
  // it is never walked while they are called.

  auto range(const Key* id) { return id ? entries.equal_range(*id) : std::pair(entries.begin(), entries.end()); }
  std::vector<Ref<Handle>> find(const Key* id, bool isPausing) {
    std::vector<Entry*> found;
    for (auto [entry, end] = range(id); entry != end; ++entry) {
      if (entry->second.handle) found.push_back(&entry->second);
    }
    std::ranges::sort(found, {}, &Entry::order);
    std::vector<Ref<Handle>> handles;
    for (Entry* entry : found) {
      handles.push_back(entry->handle.lock());
      entry->keptWhilePaused = isPausing ? handles.back() : nullptr;
    }
    return handles;
  }
  std::vector<Ref<Handle>> take(const Key* id) {
    std::vector<Ref<Handle>> taken = find(id, false);
    const auto [first, last] = range(id);
    entries.erase(first, last);
    return taken;
  }
  void pauseThose(const Key* id) {
    const Ref<Counted> alive = wholeObject(owner);
    for (const Ref<Handle>& handle : find(id, true)) handle->pause();
  }
  void resumeThose(const Key* id) {
    const Ref<Counted> alive = wholeObject(owner);
    for (const Ref<Handle>& handle : find(id, false)) handle->resume();
  }
  void cancelThose(const Key* id) {
    const Ref<Counted> alive = wholeObject(owner);
    for (const Ref<Handle>& handle : take(id)) handle->cancel();
  }

  /// Forgets those that have ended, now and then.
  void sweep() {
    std::vector<Ref<Handle>> ended;  // what their functions hold goes when the list is whole again
    for (auto entry = entries.begin(); entry != entries.end();) {
      if (entry->second.handle && !entry->second.handle->hasEnded()) {
        ++entry;
      } else {
        ended.push_back(std::move(entry->second.keptWhilePaused));
        entry = entries.erase(entry);
      }
    }
    sweepSize = std::max(kSmallestSweep, 2 * entries.size());
  }

  static constexpr std::size_t kSmallestSweep = 32;

  Owner& owner;
  Entries entries;
  std::size_t sweepSize = kSmallestSweep;
  std::uint64_t started = 0;
  double lastNumber = 0;
};
