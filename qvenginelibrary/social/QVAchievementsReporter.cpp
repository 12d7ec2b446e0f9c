#include "QVAchievementsReporter.h"

#include "QVFB.h"
#include "QVGameNetwork.h"

AchievementsReporter::AchievementsReporter() {
  QVFB.load();
  init();
}

void AchievementsReporter::init() { app().events.addListener("achievements", *this, &AchievementsReporter::report); }

void AchievementsReporter::shutdown() {
  app().events.removeListener("achievements", *this, &AchievementsReporter::report);
}

void AchievementsReporter::report(const AchievementsEvent& event) {
  if (event.phase != AchievementsEvent::Phase::completed) return;
  for (const Ref<Achievement>& achievement : event.achievements) {
    const std::string& id = achievement->config.achievementID;
    if (!id.empty()) QVGameNetwork->unlockAchievement(id, {}, event.showBanner);
  }
}
