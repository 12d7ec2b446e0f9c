#pragma once

#include "Handle.h"
#include "QVAchievementsManager.h"

/// Unlocks on the game network what the player has completed, from its load on.
class AchievementsReporter : public Counted {
 public:
  AchievementsReporter();

  void init();
  void shutdown();

 private:
  void report(const AchievementsEvent& event);
};

inline constexpr Handle<AchievementsReporter> QVAchievementsReporter{"qvenginelibrary.QVAchievementsReporter"};
