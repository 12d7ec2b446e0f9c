#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <map>

#include "Value.h"

inline constexpr std::size_t kDefaultCacheSize = 10;

/// Keeps objects that are not needed now, to be used again: the one that waited longest comes first.
template <class T>
class ObjectCache {
 public:
  explicit ObjectCache(std::size_t most = kDefaultCacheSize) : size(most) {}

  /// False when the cache is full: the object stays with the caller.
  bool addObjectToCache(const Ref<T>& object) {
    if (std::ranges::count(objects, object) > 0) return true;
    if (objects.size() >= size) return false;
    objects.push_back(object);
    return true;
  }
  /// Nothing when the cache is empty.
  Ref<T> getObjectFromCache() {
    if (objects.empty()) return {};
    Ref<T> oldest = std::move(objects.front());
    objects.pop_front();
    return oldest;
  }
  /// Lets go of all objects, after a last call for each.
  void cleanupCache(const std::function<void(T& object)>& callback = {}) {
    const std::deque<Ref<T>> held = objects;
    for (const Ref<T>& object : held) {
      if (callback) callback(*object);
    }
    objects.clear();
  }

 private:
  std::size_t size;
  std::deque<Ref<T>> objects;
};

/// Gives an object caches of its own, by id. One that is asked for and missing is made.
template <class T>
class ObjectCaches {
 public:
  /// Takes the place of an earlier one.
  ObjectCache<T>& addCacheForId(const Key& id, std::size_t size = kDefaultCacheSize) {
    return caches.insert_or_assign(id, ObjectCache<T>(size)).first->second;
  }
  ObjectCache<T>& getCacheForId(const Key& id) { return caches.try_emplace(id).first->second; }

  bool addObjectToCacheId(const Key& id, const Ref<T>& object) { return getCacheForId(id).addObjectToCache(object); }
  Ref<T> getObjectFromCacheId(const Key& id) { return getCacheForId(id).getObjectFromCache(); }
  void cleanupCacheId(const Key& id, const std::function<void(T& object)>& callback = {}) {
    if (const auto found = caches.find(id); found != caches.end()) found->second.cleanupCache(callback);
  }
  void cleanupAllCaches(const std::function<void(T& object)>& callback = {}) {
    for (auto& entry : caches) entry.second.cleanupCache(callback);
  }

 private:
  std::map<Key, ObjectCache<T>> caches;
};
