#include "QVPlayerLevelManager.h"

#include <algorithm>
#include <cmath>

#include "QVSettings.h"
#include "QVTable.h"

namespace {

constexpr char kCurrentLevel[] = "currentLevel";
constexpr char kCurrentExperience[] = "currentExperience";
constexpr char kCurrentExperienceDelta[] = "currentExperienceDelta";
constexpr char kExperienceDeltaToLevelUp[] = "experienceDeltaToLevelUp";
constexpr char kExperienceForLevel[] = "experienceForLevel";

/// A number that is not finite cannot be stored.
Value storable(double number) { return std::isfinite(number) ? Value(number) : Value(); }

}  // namespace

QVPlayerLevelManager::QVPlayerLevelManager(const Params& params) : params(params) {
  const auto stored = QVSettings->read(params.key).as<Record>();
  savedInfo = stored ? *stored : newRecord();
  if (!stored) write();
  describe(savedInfo);
}

Record QVPlayerLevelManager::newRecord() const {
  const Record thresholds{{std::to_string(params.initialLevel), params.initialExperience},
                          {std::to_string(params.initialLevel + 1), params.initialExperienceToLevelUp}};
  return {{kCurrentLevel, params.initialLevel},
          {kCurrentExperience, params.initialExperience},
          {kCurrentExperienceDelta, 0},
          {kExperienceDeltaToLevelUp, params.initialExperienceToLevelUp - params.initialExperience},
          {kExperienceForLevel, thresholds}};
}

/// Notes beside the player's level what it was reckoned by.
void QVPlayerLevelManager::describe(Record record) const {
  Record table;
  for (const auto& [level, step] : params.progressionTable) table.set(std::to_string(level), step);
  const bool isLimited = params.maxLevel < std::numeric_limits<int>::max();
  record.set("initialLevel", params.initialLevel);
  record.set("minLevel", params.minLevel);
  record.set("maxLevel", isLimited ? Value(params.maxLevel) : Value());
  record.set("initialExperience", params.initialExperience);
  record.set("initialExperienceToLevelUp", params.initialExperienceToLevelUp);
  record.set("experienceProgression",
             Record{{"type", nameOf(params.progression)},
                    {"params", Record{{"base", params.base},
                                      {"ceiling", storable(params.ceiling)},
                                      {"progressionTable", table.isEmpty() ? Value() : Value(table)}}}});
}

void QVPlayerLevelManager::write() { QVSettings->write(params.key, savedInfo); }

Record QVPlayerLevelManager::reset() {
  const Record previous = std::exchange(savedInfo, newRecord());
  describe(savedInfo);
  write();
  return previous;
}

// --- what it is ----------------------------------------------------------------------------------------------------

int QVPlayerLevelManager::getLevel() const { return savedInfo[kCurrentLevel].get(params.initialLevel); }
double QVPlayerLevelManager::getCurrentExperience() const {
  return savedInfo[kCurrentExperience].get(params.initialExperience);
}
double QVPlayerLevelManager::getExperienceDelta() const { return savedInfo[kCurrentExperienceDelta].get(0.0); }
double QVPlayerLevelManager::getExperienceDeltaToLevelUp() const {
  return savedInfo[kExperienceDeltaToLevelUp].get(0.0);
}

double QVPlayerLevelManager::getExperienceForLevel(int level) {
  const Record thresholds = savedInfo[kExperienceForLevel].get(Record());
  if (const auto remembered = thresholds[std::to_string(level)].as<double>()) return *remembered;
  const double threshold = climbTo(level, thresholds);
  savedInfo.set(kExperienceForLevel, thresholds);
  write();
  return threshold;
}

double QVPlayerLevelManager::calculateExperienceForLevel(int level) const {
  Record thresholds = copy(savedInfo[kExperienceForLevel].get(Record()));
  thresholds.set(std::to_string(level), nullptr);
  return climbTo(level, thresholds);
}

/// Adds the thresholds that are missing on the way to the others.
double QVPlayerLevelManager::climbTo(int level, Record thresholds) const {
  const auto remembered = [&](int of) { return thresholds[std::to_string(of)].as<double>(); };
  const auto climb = [&](int next, double below, double reached) {
    const double threshold = reached + stepTo(next, reached - below);
    thresholds.set(std::to_string(next), storable(threshold));
    return threshold;
  };
  // The player may have begun below the level at which one begins today.
  const auto lastButOne = remembered(level - 2), last = remembered(level - 1);
  if (lastButOne && last) return climb(level, *lastButOne, *last);
  if (level <= params.initialLevel) return params.initialExperience;

  double below = params.initialExperience;
  double reached = remembered(params.initialLevel + 1).value_or(params.initialExperienceToLevelUp);
  for (int next = params.initialLevel + 2; next <= level; ++next) {
    const auto known = remembered(next);
    const double threshold = known ? *known : climb(next, below, reached);
    below = std::exchange(reached, threshold);
  }
  return reached;
}

double QVPlayerLevelManager::stepTo(int level, double lastStep) const {
  switch (params.progression) {
    case ExperienceProgression::kGeometricProgression:
      return std::min(params.ceiling, lastStep * params.base);
    case ExperienceProgression::kLinearProgression:
      return std::min(params.ceiling, lastStep + params.base);
    case ExperienceProgression::kConstantProgression:
      return params.base;
    case ExperienceProgression::kTabledProgression:
      break;
  }
  const auto tabled = params.progressionTable.find(level);
  return tabled == params.progressionTable.end() ? lastStep : tabled->second;
}

// --- how it changes ------------------------------------------------------------------------------------------------

void QVPlayerLevelManager::setLevel(int level) {
  if (level > params.maxLevel || level < params.minLevel) return;
  savedInfo.set(kCurrentLevel, level);
  write();
}

void QVPlayerLevelManager::increaseLevel() {
  const int next = getLevel() + 1;
  if (isMaxed() || next < params.minLevel) return;
  const double threshold = getExperienceForLevel(next);
  savedInfo.set(kCurrentExperience, threshold);
  savedInfo.set(kCurrentExperienceDelta, 0);
  savedInfo.set(kExperienceDeltaToLevelUp, storable(getExperienceForLevel(next + 1) - threshold));
  setLevel(next);
  dispatchLevelUpEvent();
}

/// A level that needs no more experience than the one below it is not passed in the same go: there might be no end.
void QVPlayerLevelManager::setCurrentExperience(double experience, double experienceDelta) {
  if (!std::isfinite(experience)) return;
  const Ref<QVPlayerLevelManager> alive(this);  // a listener may let go of it
  double passed = -std::numeric_limits<double>::infinity();
  for (double threshold = getExperienceToLevelUp(); experience >= threshold && threshold > passed && !isMaxed();
       threshold = getExperienceToLevelUp()) {
    increaseLevel();
    experienceDelta = experience - threshold;
    experience = getCurrentExperience() + experienceDelta;  // a listener may have added some
    passed = threshold;
  }
  savedInfo.set(kCurrentExperienceDelta, getExperienceDelta() + experience - getCurrentExperience());
  savedInfo.set(kCurrentExperience, experience);
  write();
  dispatchExperienceChangedEvent(experienceDelta);
}

void QVPlayerLevelManager::increaseExperience(double experienceGain) {
  if (experienceGain >= 0) setCurrentExperience(getCurrentExperience() + experienceGain, experienceGain);
}

void QVPlayerLevelManager::dispatchLevelManagerEvent(const std::string& phase,
                                                     std::optional<double> increasedExperience) {
  PlayerLevelEvent event(*this);
  event.phase = phase;
  event.currentLevel = getLevel();
  event.currentExperience = getCurrentExperience();
  event.currentExperienceDelta = getExperienceDelta();
  event.experienceToLevelUp = getExperienceToLevelUp();
  event.experienceDeltaToLevelUp = getExperienceDeltaToLevelUp();
  event.increasedExperience = increasedExperience;
  app().events.dispatch(event);
}
