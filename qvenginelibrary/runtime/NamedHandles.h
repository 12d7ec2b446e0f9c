#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "Value.h"

/// What an object has started, by name or by number. The engine keeps what is running; what is paused is kept here.
/// At most one runs under one name. An operation on a name that has nothing to it does nothing.
template <class Handle>
class NamedHandles {
 public:
  /// Takes in what was just started; without a name it gets a number that was never used before. Gives back either.
  Key add(Ref<Handle> handle, std::optional<Key> id = {}) {
    if (id) {
      cancel(*id);
    } else {
      id = Key(++lastNumber);
    }
    std::erase_if(entries, [](const Entry& entry) { return !entry.handle || entry.handle->hasEnded(); });
    if (handle) entries.push_back({*id, handle, {}});
    return *id;
  }

  void pause(const Key& id) { pauseThose(&id); }
  void pauseAll() { pauseThose(nullptr); }
  void resume(const Key& id) { resumeThose(&id); }
  void resumeAll() { resumeThose(nullptr); }
  void cancel(const Key& id) {
    for (const Ref<Handle>& handle : take(&id)) handle->cancel();
  }
  void cancelAll() {
    for (const Ref<Handle>& handle : takeAll()) handle->cancel();
  }
  /// Forgets all of them and hands them over.
  std::vector<Ref<Handle>> takeAll() { return take(nullptr); }

 private:
  struct Entry {
    Key id;
    Weak<Handle> handle;
    Ref<Handle> keptWhilePaused;
  };

  // All of them when there is no id. Their callbacks may change the list, so it is never walked while they are called.

  std::vector<Ref<Handle>> find(const Key* id) const {
    std::vector<Ref<Handle>> found;
    for (const Entry& entry : entries) {
      if ((!id || entry.id == *id) && entry.handle) found.push_back(entry.handle.lock());
    }
    return found;
  }
  std::vector<Ref<Handle>> take(const Key* id) {
    std::vector<Ref<Handle>> taken = find(id);
    std::erase_if(entries, [&](const Entry& entry) { return !id || entry.id == *id; });
    return taken;
  }
  void pauseThose(const Key* id) {
    for (Entry& entry : entries) {
      if (!id || entry.id == *id) entry.keptWhilePaused = entry.handle.lock();
    }
    for (const Ref<Handle>& handle : find(id)) handle->pause();
  }
  void resumeThose(const Key* id) {
    const std::vector<Ref<Handle>> found = find(id);
    for (Entry& entry : entries) {
      if (!id || entry.id == *id) entry.keptWhilePaused = {};
    }
    for (const Ref<Handle>& handle : found) handle->resume();
  }

  std::vector<Entry> entries;
  double lastNumber = 0;
};
