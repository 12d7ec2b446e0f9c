#pragma once

#include <concepts>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Value.h"

/// The fields by which the manager knows a level. The game's own struct has them among others, and in its list of
/// levels gives `locked` and `savedInfos` as a new player finds them. A level may also have a `name`.
template <class Level>
concept ManagedLevel = requires(Level& level) {
  { level.locked } -> std::same_as<bool&>;
  { level.savedInfos } -> std::same_as<Record&>;  // the progress in this level, live in the settings
  { level.index } -> std::same_as<int&>;          // from 1
  { level.previousIndex } -> std::same_as<std::optional<int>&>;
  { level.nextIndex } -> std::same_as<std::optional<int>&>;
};

/// The stored part: which level the player is in, and a record of progress for each.
class LevelsProgress {
 public:
  LevelsProgress(std::string settingsKey, int initialLevel, int levelCount);

  int currentLevel() const;
  void setCurrentLevel(int index);
  /// The saved record of a level, live; nothing for a level that has none.
  std::optional<Record> savedInfos(int index) const;
  /// Gives the level its saved record, which starts as `initial`. Answers whether the level is locked.
  bool prepare(int index, const Record& initial, bool isLocked);
  void setLocked(int index, bool isLocked);
  void save() const;

 private:
  std::string key;
  Record progress;
  Record levels;
};

/// Knows the levels of a game in their order, the current one, and what the player has reached in each.
///
///     QVGameLevelsManager<LevelRecord> manager(levels);
///     manager.setLevel(12);
///     LevelRecord* level = manager.getLevel();
///     level->savedInfos.set("stars", 3);   // stored with the next save of the settings
template <ManagedLevel Level>
class QVGameLevelsManager : public Counted {
 public:
  struct Params {
    std::string key = "QVGameLevelsManager";  ///< where the settings keep the progress
    int initialLevel = 1;
  };

  /// The list stays the caller's and must live longer. What was stored goes before what the list says.
  explicit QVGameLevelsManager(std::vector<Level>& levels, Params given = Params())
      : levels(levels), params(std::move(given)), progress(params.key, params.initialLevel, count()) {
    prepare();
  }

  // The game's own level, not a copy; nothing when there is none.
  Level* getLevel() { return getLevelForIndex(progress.currentLevel()); }
  Level* getLevelForIndex(int index) {
    if (index < 1 || index > count()) return nullptr;
    Level& level = at(index);
    level.index = index;
    if (index > 1) level.previousIndex = index - 1;
    if (index < count()) level.nextIndex = index + 1;
    if (const std::optional<Record> saved = progress.savedInfos(index)) {
      level.locked = (*saved)["locked"].holds();
      level.savedInfos = *saved;
    }
    return &level;
  }
  Level* getLevelForName(const std::string& name) { return getLevelForIndex(levelIndexByName(name).value_or(0)); }
  std::optional<int> levelIndexByName(const std::string& name) const {
    const auto found = names.find(name);
    return found == names.end() ? std::nullopt : std::optional(found->second);
  }

  /// Makes a level the current one, locked or not.
  void setLevel(int index) { progress.setCurrentLevel(index); }
  void setLevel(const std::string& name) {
    const std::optional<int> index = levelIndexByName(name);
    check(index.has_value(), "ERROR : QVGameLevelsManager : setLevel - number expected got nil instead.");
    setLevel(*index);
  }
  /// Answers false when there is no such level, and when it is locked and not to be unlocked.
  bool goToNextLevel(bool unlock = false) { return goTo(progress.currentLevel() + 1, unlock); }
  bool goToPreviousLevel(bool unlock = false) { return goTo(progress.currentLevel() - 1, unlock); }

  void setLevelLockedByIndex(int index, bool locked) {
    progress.setLocked(index, locked);
    if (index >= 1 && index <= count()) at(index).locked = locked;
  }
  void setLevelLockedByName(const std::string& name, bool locked) {
    if (const std::optional<int> index = levelIndexByName(name)) setLevelLockedByIndex(*index, locked);
  }

 private:
  int count() const { return static_cast<int>(levels.size()); }
  Level& at(int index) { return levels[static_cast<std::size_t>(index - 1)]; }
  void prepare() {
    for (int index = 1; index <= count(); ++index) {
      Level& level = at(index);
      level.locked = progress.prepare(index, level.savedInfos, level.locked);
      if constexpr (requires { level.name; }) {
        if (!level.name.empty()) names[level.name] = index;
      }
    }
    progress.save();
  }
  bool goTo(int index, bool unlock) {
    const Level* level = getLevelForIndex(index);
    if (!level || (level->locked && !unlock)) return false;
    if (level->locked) setLevelLockedByIndex(index, false);
    setLevel(index);
    return true;
  }

  std::vector<Level>& levels;
  const Params params;
  LevelsProgress progress;
  std::map<std::string, int> names;
};
