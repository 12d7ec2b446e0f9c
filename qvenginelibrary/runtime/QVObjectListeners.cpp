/*
 * Looks for one listener's id among those an object has for an event.
 */
#include "QVObjectListeners.h"

#include <algorithm>

bool isListenerOnObject(const EventSource& object, std::string_view eventName, ListenerId listener) {
  const std::vector<ListenerId> listeners = object.listeners(eventName);
  return std::ranges::find(listeners, listener) != listeners.end();
}
