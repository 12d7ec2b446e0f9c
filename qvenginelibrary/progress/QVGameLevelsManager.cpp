#include "QVGameLevelsManager.h"

#include "QVSettings.h"

namespace {
constexpr char kCurrentLevel[] = "currentLevel";
constexpr char kLevels[] = "levels";
constexpr char kLocked[] = "locked";
}  // namespace

LevelsProgress::LevelsProgress(std::string settingsKey, int initialLevel, int levelCount)
    : key(std::move(settingsKey)), progress(QVSettings->read(key, Record())), levels(progress[kLevels].get(Record())) {
  const int current = progress[kCurrentLevel].get(0);
  if (current < 1 || current > levelCount) progress.set(kCurrentLevel, initialLevel);
  progress.set(kLevels, levels);
}

int LevelsProgress::currentLevel() const { return progress[kCurrentLevel].get(0); }

void LevelsProgress::setCurrentLevel(int index) {
  progress.set(kCurrentLevel, index);
  save();
}

std::optional<Record> LevelsProgress::savedInfos(int index) const { return levels[index].as<Record>(); }

bool LevelsProgress::prepare(int index, const Record& initial, bool isLocked) {
  Record saved = levels[index].get(initial);
  if (!saved[kLocked].isBool()) saved.set(kLocked, isLocked);
  levels.set(index, saved);
  return saved[kLocked].holds();
}

void LevelsProgress::setLocked(int index, bool isLocked) {
  if (auto saved = savedInfos(index)) saved->set(kLocked, isLocked);
  save();
}

void LevelsProgress::save() const { QVSettings->write(key, progress); }
