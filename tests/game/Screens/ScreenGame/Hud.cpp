#include "Hud.h"

#include <gtest/gtest.h>

#include "GameModules.h"
#include "LibraryModules.h"
#include "Modules.h"
#include "TestApplication.h"
#include "TouchablePlace.h"

namespace {

struct HudTest : TestApplication {
  HudTest() {
    addLibraryModules();
    addGameModules();
    app().modules.load("QVStyleConfig");
  }
};

TEST_F(HudTest, ARestartOpensAGoalThatWasReached) {
  const auto hud = app().stage.insert(make<Hud>(LevelRecord{.type = GoalKind::kGoalOoze}));
  hud->addEventListeners();
  hud->gameObject_start();
  const auto leave = [](double ooze) { QVNotification->notify(kGoalNotification, {.ooze = ooze}); };
  const auto isReached = [] { return findTopmost<HudGoal>(app().stage)->child(3)->isVisible; };
  for (const double ooze : {2, 0}) {
    leave(ooze);
    advance(500);
    EXPECT_EQ(isReached(), ooze == 0);
  }
  leave(2);
  QVNotification->notify(kRestartNotification);
  EXPECT_FALSE(isReached());
}

}  // namespace
