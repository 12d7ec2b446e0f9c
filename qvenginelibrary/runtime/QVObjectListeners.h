#pragma once

#include <string_view>
#include <vector>

#include "Events.h"

// What listens on an object. A listener is known by what `addListener` answered for it.

inline bool hasListenerForEvent(const EventSource& object, std::string_view eventName) {
  return object.hasListeners(eventName);
}
bool isListenerOnObject(const EventSource& object, std::string_view eventName, ListenerId listener);
inline std::vector<ListenerId> getListenersForEvent(const EventSource& object, std::string_view eventName) {
  return object.listeners(eventName);
}
