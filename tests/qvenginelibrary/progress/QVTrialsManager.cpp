#include "QVTrialsManager.h"

#include <cmath>

#include "LibraryModules.h"
#include "QVCredits.h"
#include "QVSettings.h"
#include "QVTableToDisk.h"
#include "TestApplication.h"

namespace {

constexpr char kGifts[] = "kCreditGifts";
constexpr char kClock[] = "kTrialsManagerDefaultKey";

struct QVTrialsManagerTest : TestApplication {
  QVTrialsManagerTest() {
    startAgain();
    lives->init();
  }
  void startAgain() {
    restart();
    addLibraryModules();
    app().modules.add("QVConfig.QVCreditsConfig", [] {
      return Value(QVCreditsConfig{.initialCredits = {{kGifts, 5}}});
    });
  }
  const Ref<QVTrialsManager> lives = make<QVTrialsManager>({.trialsCredit = kGifts, .maxTrials = 5, .updateTime = 600});
};

TEST_F(QVTrialsManagerTest, LivesComeBackWithTime) {
  const struct {
    std::int64_t before;
    double seconds;
    std::int64_t after;
    double timeToUpdate;
  } kCases[] = {
      {3, 599, 3, 1},                        // not yet
      {3, 600, 4, 600},  {3, 1190, 4, 600},  // the rest of a period is dropped
      {3, 1200, 5, 600}, {4, 7200, 5, 600},  // never beyond the maximum
      {5, 300, 5, 600},                      // a full counter waits for the first life that is spent
      {6, 7200, 6, 600},                     // and takes nothing away
      {3, -100, 3, 700},                     // the calendar was set back
      {-2, 600, 0, 600},
  };
  for (const auto& expected : kCases) {
    SCOPED_TRACE(std::to_string(expected.before) + " and " + std::to_string(expected.seconds) + " s");
    QVCredits->setCredits(kGifts, expected.before);
    const double now = app().clock.wallSeconds();
    QVSettings->write(kClock, Record{{"lastUpdateTime", now}});
    app().clock.setWall(now + expected.seconds);
    lives->check();
    EXPECT_EQ(lives->getCurrentTrials(), expected.after);
    EXPECT_EQ(lives->timeToUpdate(), expected.timeToUpdate);
  }
}

TEST_F(QVTrialsManagerTest, TheClockRunsWhileTheProgramIsClosed) {
  QVCredits->setCredits(kGifts, 1);
  const double closedAt = app().clock.wallSeconds();
  startAgain();
  app().clock.setWall(closedAt + 1200);
  lives->init();
  lives->check();
  EXPECT_EQ(QVCredits->getCredits(kGifts), 3);

  for (const Value& damaged : {Value("late"), Value(Record{{"lastUpdateTime", "late"}}), Value(Record())}) {
    QVSettings->write(kClock, damaged);
    lives->check();
    lives->init();
    EXPECT_EQ(lives->getLastUpdateTime(), app().clock.wallSeconds());
    EXPECT_EQ(QVCredits->getCredits(kGifts), 3);
  }
  QVSettings->write(kClock, Record{{"lastUpdateTime", -1e300}});
  lives->check();
  EXPECT_EQ(QVCredits->getCredits(kGifts), 5);
}

TEST_F(QVTrialsManagerTest, WhatWasSavedIsNotGivenAgainWhenTheProgramIsKilled) {
  const double now = app().clock.wallSeconds();
  QVCredits->setCredits(kGifts, 1);
  QVSettings->write(kClock, Record{{"lastUpdateTime", now - 600}});
  lives->check();
  EXPECT_EQ(QVTableToDisk->read("QVCreditsFile.json").value()[kGifts].get(0), 2);
  EXPECT_EQ(QVTableToDisk->read("QVSettingsFile.json").value()[kClock]["lastUpdateTime"].get(0.0), now);
}

TEST_F(QVTrialsManagerTest, TellsHowLongItTakes) {
  QVCredits->setCredits(kGifts, 3);
  EXPECT_EQ(lives->timeToFullTrials(), 1200);
  EXPECT_EQ(lives->timeToTrials(3), 0);
  EXPECT_TRUE(std::isinf(lives->timeToMinTrials()));
  lives->setTrialsForUpdate(-2);
  EXPECT_EQ(lives->timeToMinTrials(), 900);
  EXPECT_TRUE(std::isinf(lives->timeToMaxTrials()));
  lives->setTrialsForUpdate(0);
  EXPECT_TRUE(std::isinf(lives->timeToMaxTrials()));

  app().clock.setWall(app().clock.wallSeconds() - 100);
  const auto elapsed = lives->checkForNegativeTime(true);
  EXPECT_TRUE(elapsed.isNegative);
  EXPECT_EQ(elapsed.absolute, 100);
  EXPECT_FALSE(lives->checkForNegativeTime().isNegative);
}

}  // namespace
