#pragma once

#include <string>

#include "Events.h"

/// A key, named as phones do: "b", "space", "volumeUp". Their back key and Escape are "back".
struct KeyEvent : Event {
  KeyEvent(std::string key, std::string phase) : Event("key"), keyName(std::move(key)), phase(std::move(phase)) {}
  std::string keyName;
  std::string phase;  ///< "down" or "up"
};

/// Sends the keys to the application's "key" listeners. A true answer uses the key up; nothing else happens then.
class Keys {
 public:
  /// Takes what the system reports. Alerts get it first. Whether somebody used the key up.
  bool feed(const std::string& keyName, const std::string& phase);
  /// Down and up again.
  void press(const std::string& keyName);

  /// The name of one of SDL's key codes.
  static std::string nameOf(int keyCode);
  /// Whether there is a key of that name.
  static bool isName(const std::string& keyName);
};
