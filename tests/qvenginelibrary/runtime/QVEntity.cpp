#include "QVEntity.h"

#include "LibraryModules.h"
#include "QVNotification.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

class Mine : public Group, public QVEntity {
 public:
  explicit Mine(std::string& heard) : log(heard) {}

  int ticks = 0;
  std::function<void()> react = [] {};

 protected:
  void onInit() override {
    startTimer(
        "fuse", 100, [this] { ++ticks; }, 0);
    transitionTo(*this, {.x = x + 1000, .time = 1000}, "way");
    tell("init ");
  }
  void onPause() override { tell("pause "); }
  void onResume() override { tell("resume "); }
  void onFinish() override { tell("finish "); }
  void onDestroy() override { finish(); }

 private:
  void tell(const char* what) {
    log += what;
    react();
  }
  std::string& log;
};

class Entities : public TestApplication {
 protected:
  Entities() { addLibraryModules(); }

  Ref<Mine> newMine() { return app().stage.insert(make<Mine>(log)); }
  std::string takeLog() { return std::exchange(log, {}); }
  std::string log;
};

TEST_F(Entities, FollowTheLevel) {
  const Ref<Mine> mine = newMine();
  QVNotification->notify("kPauseNotification");
  EXPECT_EQ(takeLog(), "");
  mine->init();
  mine->init();
  advance(200, 10);
  QVNotification->notify("kPauseNotification", "whatever");
  const double place = mine->x;
  const int ticks = mine->ticks;
  EXPECT_GT(place, 150);
  EXPECT_GT(ticks, 0);
  advance(500, 10);
  EXPECT_EQ(mine->x, place);
  EXPECT_EQ(mine->ticks, ticks);
  QVNotification->notify("kResumeNotification");
  advance(200, 10);
  EXPECT_GT(mine->x, place);
  EXPECT_GT(mine->ticks, ticks);
  EXPECT_EQ(takeLog(), "init pause resume ");

  QVNotification->notify("kRestartNotification");
  QVNotification->notify("kPauseNotification");
  QVNotification->notify("kResumeNotification");
  EXPECT_EQ(takeLog(), "finish init pause resume ");
  for (const char* end :
       {"kGameOverNotification", "kExitGameNotification", "kResumeNotification", "kRestartNotification"}) {
    QVNotification->notify(end);
  }
  EXPECT_EQ(takeLog(), "finish ");
  const double last = mine->x;
  mine->init();
  advance(500, 10);
  EXPECT_EQ(mine->x, last);
  EXPECT_EQ(takeLog(), "");
}

TEST_F(Entities, MayBeTakenAwayInTheirOwnFunctions) {
  const struct {
    const char *notification, *log;
  } kCases[] = {
      {"kPauseNotification", "pause finish "},
      {"kResumeNotification", "resume finish "},
      {"kRestartNotification", "finish "},
      {"kGameOverNotification", "finish "},
  };
  for (const bool isHeld : {true, false}) {
    for (const auto& [notification, expected] : kCases) {
      Ref<Mine> mine = newMine();
      const Ref<Mine> other = newMine();
      mine->init();
      other->init();
      takeLog();
      other->finish();
      mine->react = [mine = mine.get()] { mine->destroy(); };
      takeLog();
      const Weak<Mine> seen = mine;
      if (!isHeld) mine = nullptr;
      QVNotification->notify(notification);
      EXPECT_EQ(takeLog(), expected) << notification;
      QVNotification->notify("kPauseNotification");
      advance(200);
      EXPECT_EQ(takeLog(), "") << notification;
      EXPECT_EQ(seen.get() != nullptr, isHeld);
    }
  }
}

TEST_F(Entities, MayFinishWhileTheyBegin) {
  const Ref<Mine> mine = newMine();
  mine->react = [&] { mine->finish(); };
  mine->init();
  QVNotification->notify("kRestartNotification");
  EXPECT_EQ(takeLog(), "init finish ");
  EXPECT_TRUE(mine->isFinished());
}

}  // namespace
