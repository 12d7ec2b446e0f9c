#include "QVTrialsManager-v1.h"

#include "LibraryModules.h"
#include "QVCredits.h"
#include "QVSettings.h"
#include "TestApplication.h"

namespace {

constexpr char kTrials[] = "kCreditTrial";

struct TrialsManagerV1Test : TestApplication {
  TrialsManagerV1Test() { addLibraryModules(); }
};

TEST_F(TrialsManagerV1Test, TrialsComeBackWithTime) {
  QVTrialsManager_v1->init({});
  EXPECT_EQ(QVTrialsManager_v1->timeToUpdate(), 10);
  const struct {
    std::int64_t before;
    double seconds;
    std::int64_t after;
    double timeToUpdate, timeToFullTrials;
  } kCases[] = {
      {3, 9, 3, 1, 470},                           // not yet
      {3, 10, 4, 10, 460},   {3, 35, 6, 10, 440},  // the rest of a period is dropped
      {49, 25, 50, 10, 0},   {50, 9, 50, 1, 0},    // while it is full, the clock runs on
      {50, 12, 50, 10, 0},   {60, 25, 60, 10, 0},  // and nothing is taken away
      {-2, 10, -1, 10, 510}, {3, -5, 3, 15, 470},
  };
  for (const auto& expected : kCases) {
    SCOPED_TRACE(std::to_string(expected.before) + " and " + std::to_string(expected.seconds) + " s");
    QVCredits->setCredits(kTrials, expected.before);
    QVSettings->write("kTrialsManagerKey", Record{{"lastUpdateTime", app().clock.wallSeconds() - expected.seconds}});
    QVTrialsManager_v1->check();
    EXPECT_EQ(QVCredits->getCredits(kTrials), expected.after);
    EXPECT_EQ(QVTrialsManager_v1->isMaxed(), expected.after >= 50);
    EXPECT_EQ(QVTrialsManager_v1->timeToUpdate(), expected.timeToUpdate);
    EXPECT_EQ(QVTrialsManager_v1->timeToFullTrials(), expected.timeToFullTrials);
  }
}

TEST_F(TrialsManagerV1Test, ItsParametersAreThoseOfTheLastInit) {
  EXPECT_THROW(QVTrialsManager_v1->check(), Error);
  QVTrialsManager_v1->init({});
  app().clock.moveWall(7);
  QVTrialsManager_v1->init({.trialsCredit = "lives", .trialsForUpdate = -2, .maxTrials = 5, .updateTime = 60});
  EXPECT_EQ(QVTrialsManager_v1->timeToUpdate(), 53);
  QVTrialsManager_v1->update(3);
  EXPECT_EQ(QVCredits->getCredits("lives"), -6);
  EXPECT_EQ(QVCredits->getCredits(kTrials), 0);
}

}  // namespace
