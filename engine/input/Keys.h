#pragma once

#include <string>

#include "Events.h"

/// A key: letters are named in lower case, the phone's back key and Escape are "back".
struct KeyEvent : Event {
  KeyEvent(std::string key, std::string given) : Event("key"), keyName(std::move(key)), phase(std::move(given)) {}
  std::string keyName;
  std::string phase;  ///< "down" or "up"
};

/// Sends the keys to the application's "key" listeners. A true answer uses the key up; nothing else happens then.
class Keys {
 public:
  bool feed(const std::string& keyName, const std::string& phase);
  /// Down and up again.
  void press(const std::string& keyName);
};
