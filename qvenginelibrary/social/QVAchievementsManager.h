#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "EnumNames.h"
#include "Handle.h"
#include "StyleSheet.h"

/// How what has happened is compared with the goal.
enum class AchievementTest { evalEqual, evalNotEqual, evalGreater, evalGreaterOrEqual, evalLower, evalLowerOrEqual };

struct AchievementCondition {
  Value value{};  ///< the goal: a number, or for equality anything
  AchievementTest evalFunc = AchievementTest::evalGreaterOrEqual;
  bool cumulative = false;  ///< the values of all events are added up; else the latest one counts
  bool persists = false;    ///< lasts beyond the end of the program
};
using AchievementConditions = std::map<std::string, AchievementCondition>;  ///< by event

/// What a banner shows. The texts are keys of the string tables.
struct AchievementInfo {
  std::string title{}, description{};
  Record titleOptions{}, descriptionOptions{};
  std::optional<ImageParams> image{};
};

struct AchievementParams {
  std::string id{};  ///< empty is its place in the list, from 1
  int level = 0;
  AchievementConditions conditions{};                         ///< all must hold
  std::vector<AchievementConditions> sequentialConditions{};  ///< one step after the other
  AchievementInfo info{};
  std::string achievementID{};  ///< on the game network
};

/// One achievement with what the player has done for it.
class Achievement : public Counted {
 public:
  Achievement(AchievementParams params, Record saved) : config(std::move(params)), savedInfo(std::move(saved)) {}

  bool isCompleted() const { return savedInfo["completed"].holds(); }
  /// Whether the player could ever work on it.
  bool isOpen() const { return savedInfo["open"].holds(); }

  const AchievementParams config;
  Record savedInfo;
};
using Achievements = std::vector<Ref<Achievement>>;

/// Sent through the application's events: some were completed together, or the player has reached the next level.
struct AchievementsEvent : Event {
  enum class Phase { completed, levelup };
  explicit AchievementsEvent(Phase what, Achievements which = {}, bool isBannerWanted = false)
      : Event("achievements"), phase(what), achievements(std::move(which)), showBanner(isBannerWanted) {}

  Phase phase;
  Achievements achievements;
  bool showBanner;  ///< whether the game network should tell the player
};

struct AchievementsManagerParams {
  std::vector<AchievementParams> achievements{};
  std::string json = "QVAchievementsManagerFile.json";
  std::string currentLevelKey = "QVAchievementsManagerCurrentLevel";  ///< of the settings
  std::size_t achievementsBufferSize = 0;                             ///< how many the player works on at a time
};

/// Knows what a player has to do for each achievement, and what is done. The game tells what happens:
///
///     achievements = make<AchievementsManager>({.achievements = {{.conditions = {{"coins", {.value = 100}}}}},
///                                               .achievementsBufferSize = 3});
///     achievements->postEvent("coins", coins);
///
/// Only the first few that are open in the player's level count. Progress is saved when the program is suspended or
/// ends; that of conditions that don't persist is gone at the next start.
class AchievementsManager : public Counted {
 public:
  using Params = AchievementsManagerParams;
  explicit AchievementsManager(Params params);

  void postEvent(const std::string& event, const Value& value);
  void forceCompleteAchievement(const Ref<Achievement>& achievement);

  int getCurrentLevel() const;
  void setCurrentLevel(int level);
  /// Goes on to the next level when all of this one are complete. `updateCurrentAchievements` then chooses anew.
  void updateLevel();
  int totalLevels() const;

  Achievements getAchievementsForLevel(int level) const;
  /// Those that the player works on, and those that were completed since they were chosen.
  const Achievements& getCurrentAchievements();
  Achievements getCurrentCompletedAchievements();
  void updateCurrentAchievements();

  // In percent, and more where the player has done more.
  static double getConditionCompletePercent(const AchievementCondition& condition, const Value& saved);
  static double getConditionsCompletePercent(const AchievementConditions& conditions, const Value& saved);
  static double getSequentialConditionsCompletePercent(const std::vector<AchievementConditions>& steps,
                                                       const Value& saved);
  static double getAchievementCompletePercent(const Achievement& achievement);
  /// Only of what persists.
  static double getPersistAchievementCompletePercent(const Achievement& achievement);

  void save() const;
  /// Forgets the progress of conditions that don't persist.
  void clean();
  void reset();

  void setShowBanner(bool isWanted) { showBanner = isWanted; }
  bool getShowBanner() const { return showBanner; }

 private:
  void load();
  void complete(const Achievements& achievements);

  const Params config;
  Achievements loadedAchievements;
  Record savedAchievementsInfo;  ///< by identifier, also of achievements that the game no longer has
  std::optional<Achievements> currentAchievements;
  bool showBanner = true;
};

/// The one that the game shares, if it binds one.
inline constexpr Handle<AchievementsManager> QVAchievementsManager{"QVAchievementsManager"};
