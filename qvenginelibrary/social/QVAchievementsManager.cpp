#include "QVAchievementsManager.h"

#include <algorithm>

#include "QVAnalytics.h"
#include "QVSettings.h"
#include "QVTableToDisk.h"

namespace {

using enum AchievementTest;

// What is saved of an achievement, and of each of its conditions.
constexpr char kCompleted[] = "completed", kOpen[] = "open";
constexpr char kConditions[] = "conditions", kSteps[] = "sequentialConditions";
constexpr char kAccumulatedValue[] = "accumulatedValue", kLastValue[] = "lastValue";

/// The record under a key, which is made if there is none.
Record recordIn(Record holder, const Key& key) {
  if (const auto present = holder[key].as<Record>()) return *present;
  Record made;
  holder.set(key, made);
  return made;
}

// --- conditions ----------------------------------------------------------------------------------------------------

double numberFor(const Value& value) {
  const auto number = value.as<double>();
  check(number.has_value(), "ERROR : QVAchievementsManager : postEvent - the value of the event must be a number");
  return *number;
}

bool isMet(const AchievementCondition& condition, const Value& reached) {
  if (condition.evalFunc == evalEqual) return reached == condition.value;
  if (condition.evalFunc == evalNotEqual) return reached != condition.value;
  const double value = numberFor(reached), goal = numberFor(condition.value);
  switch (condition.evalFunc) {
    case evalGreater:
      return value > goal;
    case evalLower:
      return value < goal;
    case evalLowerOrEqual:
      return value <= goal;
    default:
      return value >= goal;
  }
}

void update(const AchievementCondition& condition, Record saved, const Value& value) {
  if (condition.cumulative) saved.set(kAccumulatedValue, saved[kAccumulatedValue].get(0.0) + numberFor(value));
  if (!condition.cumulative) saved.set(kLastValue, value);
  saved.set(kCompleted, isMet(condition, saved[condition.cumulative ? kAccumulatedValue : kLastValue]));
}

void clean(const AchievementConditions& conditions, const Record& saved) {
  for (const auto& [event, condition] : conditions) {
    Record progress = recordIn(saved, event);
    if (condition.persists) continue;
    progress.set(kAccumulatedValue, 0);
    progress.set(kCompleted, false);
  }
}

bool areComplete(const AchievementConditions& conditions, const Value& saved) {
  return std::ranges::all_of(conditions, [&](const auto& entry) { return saved[entry.first][kCompleted].holds(); });
}

// --- achievements --------------------------------------------------------------------------------------------------

bool listensTo(const Achievement& achievement, const std::string& event) {
  const auto isIn = [&](const AchievementConditions& conditions) { return conditions.contains(event); };
  return isIn(achievement.config.conditions) || std::ranges::any_of(achievement.config.sequentialConditions, isIn);
}

void cleanAll(const Achievement& achievement) {
  clean(achievement.config.conditions, recordIn(achievement.savedInfo, kConditions));
  const Record steps = recordIn(achievement.savedInfo, kSteps);
  int number = 0;
  for (const AchievementConditions& step : achievement.config.sequentialConditions) {
    clean(step, recordIn(steps, ++number));
  }
}

/// Answers whether all steps are complete. An event reaches a step only when those before it are; the others begin
/// anew.
bool updateSteps(const Achievement& achievement, const std::string& event, const Value& value) {
  const Record saved = recordIn(achievement.savedInfo, kSteps);
  bool isReached = true;
  int number = 0;
  for (const AchievementConditions& step : achievement.config.sequentialConditions) {
    const Record progress = recordIn(saved, ++number);
    if (!isReached) {
      clean(step, progress);
      continue;
    }
    const auto condition = step.find(event);
    if (condition != step.end()) update(condition->second, recordIn(progress, event), value);
    isReached = areComplete(step, progress);
  }
  return isReached;
}

/// Answers whether this completes it.
bool update(const Achievement& achievement, const std::string& event, const Value& value) {
  const AchievementConditions& conditions = achievement.config.conditions;
  const Record saved = recordIn(achievement.savedInfo, kConditions);
  const auto condition = conditions.find(event);
  if (condition != conditions.end()) update(condition->second, recordIn(saved, event), value);
  return updateSteps(achievement, event, value) && areComplete(conditions, saved);
}

// --- percentages ---------------------------------------------------------------------------------------------------

double percentOf(const AchievementConditions& conditions, const Value& saved, bool onlyPersisting) {
  double sum = 0;
  int count = 0;
  for (const auto& [event, condition] : conditions) {
    if (onlyPersisting && !condition.persists) continue;
    sum += AchievementsManager::getConditionCompletePercent(condition, saved[event]);
    ++count;
  }
  return count > 0 ? sum / count : 0;
}

double percentOf(const std::vector<AchievementConditions>& steps, const Value& saved, bool onlyPersisting) {
  double sum = 0;
  int number = 0;
  for (const AchievementConditions& step : steps) sum += percentOf(step, saved[++number], onlyPersisting);
  return number > 0 ? sum / number : 0;
}

double percentOf(const Achievement& achievement, bool onlyPersisting) {
  const auto& [id, level, conditions, steps, info, achievementID] = achievement.config;
  double sum = 0;
  int parts = 0;
  if (!conditions.empty()) {
    sum += percentOf(conditions, achievement.savedInfo[kConditions], onlyPersisting);
    ++parts;
  }
  if (!steps.empty()) {
    sum += percentOf(steps, achievement.savedInfo[kSteps], onlyPersisting);
    ++parts;
  }
  return parts > 0 ? sum / parts : 100;
}

}  // namespace

double AchievementsManager::getConditionCompletePercent(const AchievementCondition& condition, const Value& saved) {
  if (saved[kCompleted].holds()) return 100;
  const auto goal = condition.value.as<double>();
  if (!goal) return 0;
  const double reached = saved[kAccumulatedValue].get(saved[kLastValue].get(0.0));
  if (condition.evalFunc == evalLower) return reached > -1 ? 100 * *goal / (reached + 1) : 0;
  if (condition.evalFunc == evalLowerOrEqual) return reached > 0 ? 100 * *goal / reached : 0;
  return *goal > 0 ? 100 * reached / *goal : 0;
}

double AchievementsManager::getConditionsCompletePercent(const AchievementConditions& conditions, const Value& saved) {
  return percentOf(conditions, saved, false);
}

double AchievementsManager::getSequentialConditionsCompletePercent(const std::vector<AchievementConditions>& steps,
                                                                   const Value& saved) {
  return percentOf(steps, saved, false);
}

double AchievementsManager::getAchievementCompletePercent(const Achievement& achievement) {
  return percentOf(achievement, false);
}

double AchievementsManager::getPersistAchievementCompletePercent(const Achievement& achievement) {
  return percentOf(achievement, true);
}

// --- what is saved -------------------------------------------------------------------------------------------------

AchievementsManager::AchievementsManager(Params params) : config(std::move(params)) {
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "suspend" || event.type == "exit") save();
  });
  load();
  clean();
  save();
}

/// Identifiers are texts here. In the file, those that count from 1 make a list.
void AchievementsManager::load() {
  savedAchievementsInfo = Record();
  for (const auto& [id, saved] : QVTableToDisk->read(config.json).value_or(Record()).entries()) {
    savedAchievementsInfo.set(id.toText(), saved);
  }
  loadedAchievements.clear();
  currentAchievements.reset();
  for (AchievementParams achievement : config.achievements) {
    if (achievement.id.empty()) achievement.id = std::to_string(loadedAchievements.size() + 1);
    const Record saved = recordIn(savedAchievementsInfo, achievement.id);
    loadedAchievements.push_back(make<Achievement>(std::move(achievement), saved));
  }
}

void AchievementsManager::save() const {
  Record document;
  for (const auto& [id, saved] : savedAchievementsInfo.entries()) {
    const auto number = parseNumber(id.text());
    document.set(number && numberText(*number) == id.text() ? Key(*number) : id, saved);
  }
  QVTableToDisk->write(document, config.json);
}

void AchievementsManager::clean() {
  for (const Ref<Achievement>& achievement : loadedAchievements) cleanAll(*achievement);
}

void AchievementsManager::reset() {
  QVTableToDisk->write(Record(), config.json);
  load();
  setCurrentLevel(0);
}

// --- levels --------------------------------------------------------------------------------------------------------

int AchievementsManager::getCurrentLevel() const {
  const Value level = QVSettings->read(config.currentLevelKey);
  if (level.isAbsent()) QVSettings->write(config.currentLevelKey, 0);
  return level.get(0);
}

void AchievementsManager::setCurrentLevel(int level) { QVSettings->write(config.currentLevelKey, level); }

void AchievementsManager::updateLevel() {
  const Achievements ofLevel = getAchievementsForLevel(getCurrentLevel());
  const auto isCompleted = [](const Ref<Achievement>& achievement) { return achievement->isCompleted(); };
  if (ofLevel.empty() || !std::ranges::all_of(ofLevel, isCompleted)) return;
  setCurrentLevel(getCurrentLevel() + 1);
  AchievementsEvent event(AchievementsEvent::Phase::levelup);
  app().events.dispatch(event);
}

int AchievementsManager::totalLevels() const {
  int highest = 0;
  for (const Ref<Achievement>& achievement : loadedAchievements) highest = std::max(highest, achievement->config.level);
  return highest;
}

Achievements AchievementsManager::getAchievementsForLevel(int level) const {
  Achievements found;
  std::ranges::copy_if(loadedAchievements, std::back_inserter(found),
                       [&](const Ref<Achievement>& achievement) { return achievement->config.level == level; });
  return found;
}

const Achievements& AchievementsManager::getCurrentAchievements() {
  if (!currentAchievements) updateCurrentAchievements();
  return *currentAchievements;
}

void AchievementsManager::updateCurrentAchievements() {
  currentAchievements.emplace();
  for (const Ref<Achievement>& achievement : getAchievementsForLevel(getCurrentLevel())) {
    if (currentAchievements->size() >= config.achievementsBufferSize) return;
    if (achievement->isCompleted()) continue;
    achievement->savedInfo.set(kOpen, true);
    currentAchievements->push_back(achievement);
  }
}

Achievements AchievementsManager::getCurrentCompletedAchievements() {
  Achievements completed = getCurrentAchievements();
  std::erase_if(completed, [](const Ref<Achievement>& achievement) { return !achievement->isCompleted(); });
  return completed;
}

// --- what happens --------------------------------------------------------------------------------------------------

void AchievementsManager::postEvent(const std::string& event, const Value& value) {
  Achievements completed;
  for (const Ref<Achievement>& achievement : getCurrentAchievements()) {
    if (achievement->isCompleted() || !listensTo(*achievement, event)) continue;
    if (update(*achievement, event, value)) completed.push_back(achievement);
  }
  if (!completed.empty()) complete(completed);
}

void AchievementsManager::forceCompleteAchievement(const Ref<Achievement>& achievement) { complete({achievement}); }

void AchievementsManager::complete(const Achievements& achievements) {
  for (const Ref<Achievement>& achievement : achievements) {
    achievement->savedInfo.set(kCompleted, true);
    QVAnalytics->sendEventHit(
        {.category = "QV-Achievement", .action = "Complete Achievement", .label = achievement->config.id});
  }
  AchievementsEvent event(AchievementsEvent::Phase::completed, achievements, showBanner);
  app().events.dispatch(event);
}
