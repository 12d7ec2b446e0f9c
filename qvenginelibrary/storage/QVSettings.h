#pragma once

#include <string>

#include "Handle.h"

/// What the game's settings are before anybody changed them.
struct QVSettingsConfig {
  Record defaults{};
};

/// The small things that the game remembers, by key, in "QVSettingsFile.json". They are saved whole: at the end of
/// every step of the program with a `write` that does not put it off, and when the program is suspended or ends.
///
///     QVSettings->write("kLastLevelReached", 5);
///     const int reached = QVSettings->read("kLastLevelReached", 1);
///
/// Records are handed out live: what is changed in one is stored by the next save.
class SettingsStore : public Counted {
 public:
  SettingsStore();

  /// The stored value, else the substitute. One of another kind than the substitute counts as none.
  template <class T>
  T read(const std::string& key, T substitute) const {
    const Value& stored = settings[key];
    return stored.isAbsent() ? substitute : stored.get(std::move(substitute));
  }
  std::string read(const std::string& key, const char* substitute) const { return settings[key].get(substitute); }
  /// The stored value, else what `QVSettingsConfig` gives, else absent.
  Value read(const std::string& key) const;

  /// An absent value takes the key away; one that can't be stored, as it holds itself, is refused with an error. With
  /// `dontSave`, the value waits for the next save.
  void write(const std::string& key, Value value, bool dontSave = false);
  void save();
  /// All settings, live.
  Record get() const { return settings; }

 private:
  Record settings;
  Record defaults;
};

inline constexpr Handle<SettingsStore> QVSettings{"qvenginelibrary.QVSettingsFile"};
