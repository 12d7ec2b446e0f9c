#pragma once

#include <limits>
#include <map>
#include <optional>
#include <string>

#include "EnumNames.h"
#include "Events.h"

/// By how much more experience each level needs than the one before.
enum class ExperienceProgression {
  kGeometricProgression,  // `base` times the last step
  kLinearProgression,     // `base` more than the last step
  kConstantProgression,   // always `base`
  kTabledProgression      // what the table says, else the last step
};
inline constexpr const char* kExperienceProgressionNames[] = {"kGeometricProgression", "kLinearProgression",
                                                              "kConstantProgression", "kTabledProgression"};
constexpr Names<ExperienceProgression> namesOf(ExperienceProgression) { return kExperienceProgressionNames; }

/// The player's level, which rises with experience. Everything is kept in the settings, and every change is told to the
/// whole program by a `PlayerLevelEvent`. The total of experience is never lost: a large gain raises several levels.
class QVPlayerLevelManager : public Counted {
 public:
  struct Params {
    std::string key = "QVPlayerLevelManager";  ///< the setting that keeps it
    int initialLevel = 1, minLevel = 0;
    int maxLevel = std::numeric_limits<int>::max();
    double initialExperience = 0;
    double initialExperienceToLevelUp = 1500;
    ExperienceProgression progression = ExperienceProgression::kGeometricProgression;
    double base = 1.32;
    double ceiling = std::numeric_limits<double>::infinity();  ///< no step is larger
    std::map<int, double> progressionTable{};                  ///< the step to a level
  };

  explicit QVPlayerLevelManager(const Params& params);
  QVPlayerLevelManager() : QVPlayerLevelManager(Params()) {}

  int getLevel() const;
  /// Leaves the experience as it is. A level beyond the limits is ignored.
  void setLevel(int level);
  /// Raises the experience to what the next level needs.
  void increaseLevel();
  bool isMaxed() const { return getLevel() >= params.maxLevel; }

  /// The total at which the player reaches a level. Once worked out it stays, even when the parameters change.
  double getExperienceForLevel(int level);
  /// The total for a level by today's parameters, which isn't kept.
  double calculateExperienceForLevel(int level) const;
  double getExperienceToLevelUp() { return getExperienceForLevel(getLevel() + 1); }
  /// The whole way from this level to the next.
  double getExperienceDeltaToLevelUp() const;
  double getCurrentExperience() const;
  /// What was gained on this level.
  double getExperienceDelta() const;
  /// `experienceDelta` is what the event tells as gained.
  void setCurrentExperience(double experience, double experienceDelta = 0);
  void increaseExperience(double experienceGain);

  /// Starts anew, and answers the record of before.
  Record reset();

  void dispatchLevelManagerEvent(const std::string& phase, std::optional<double> increasedExperience = {});
  void dispatchLevelUpEvent() { dispatchLevelManagerEvent("levelIncrease"); }
  void dispatchExperienceChangedEvent(double increasedExperience) {
    dispatchLevelManagerEvent("experienceIncrease", increasedExperience);
  }

  const Params params;

 private:
  Record newRecord() const;
  void describe(Record record) const;
  double climbTo(int level, Record thresholds) const;
  double stepTo(int level, double lastStep) const;
  void write();

  Record savedInfo;  // the live record of the settings
};

struct PlayerLevelEvent : Event {
  explicit PlayerLevelEvent(QVPlayerLevelManager& manager) : Event("playerLevel"), target(&manager) {}

  std::string phase;  ///< "levelIncrease" or "experienceIncrease"
  Ref<QVPlayerLevelManager> target;
  int currentLevel = 0;
  double currentExperience = 0, currentExperienceDelta = 0;
  double experienceToLevelUp = 0, experienceDeltaToLevelUp = 0;
  std::optional<double> increasedExperience;  ///< only of "experienceIncrease"
};
