#pragma once

#include "QVSettings.h"

/// A choice of the player between on and off, which the settings remember.
class StoredSwitch {
 public:
  StoredSwitch(const char* settingsKey, bool initially) : key(settingsKey), isOn(stored(initially)) {}

  explicit operator bool() const { return isOn; }
  /// Answers whether there is something to do: it was the other way round, or `force` is set.
  bool set(bool enabled, bool force) {
    if (enabled == isOn && !force) return false;
    isOn = enabled;
    QVSettings->write(key, enabled);
    return true;
  }

 private:
  bool stored(bool initially) const { return QVSettings->read(key).get(initially); }

  const char* key;
  bool isOn;
};
