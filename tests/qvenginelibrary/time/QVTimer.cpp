#include "QVTimer.h"

#include <ctime>

#include "LibraryModules.h"
#include "TestApplication.h"

namespace {

struct QVTimerTest : TestApplication {
  QVTimerTest() { addLibraryModules(); }

  TimerCallback count(int& calls) {
    return [&calls] { ++calls; };
  }
  /// Milliseconds until the counter rises, found frame by frame.
  double waitFor(const int& calls) {
    const int before = calls;
    double waited = 0;
    while (calls == before && waited < 10000) advance(10, 10), waited += 10;
    return waited;
  }
};

struct Player : Counted, TimerControls {};

TEST_F(QVTimerTest, CallsAsOftenAsAsked) {
  const struct { int repeats, callsIn5Seconds; } kCases[] = {{1, 1}, {3, 3}, {0, 5}, {-2, 1}};
  for (const auto& expected : kCases) {
    int calls = 0;
    auto timer = delayedCall(1000, count(calls), expected.repeats);
    advance(990, 10);
    EXPECT_EQ(calls, 0);
    advance(4020, 10);
    EXPECT_EQ(calls, expected.callsIn5Seconds);
    EXPECT_EQ(timer->hasEnded(), expected.repeats != 0);
    timer->resume();
    timer->cancel();
  }
}

TEST_F(QVTimerTest, ATruthValueSaysWhetherACallIsCancelledWithAll) {
  struct Listener : Counted {
    void timerEnd(TimerEvent&) { ++calls; }
    int calls = 0;
  };
  const auto listener = make<Listener>();
  int calls = 0;
  delayedCall(100, count(calls), false);
  QVTimer->delayedCall(100, count(calls), false);
  delayedCall(100, listener, false);
  const auto player = make<Player>();
  player->startTimer("named", 100, count(calls), false);
  player->startTimer(100, count(calls), false);
  player->startTimer(100, count(calls));
  QVTimer->cancelAll();
  advance(1000, 10);
  EXPECT_EQ(calls, 4);
  EXPECT_EQ(listener->calls, 1);
}

TEST_F(QVTimerTest, APauseNeitherLosesNorAddsATick) {
  int calls = 0;
  auto timer = delayedCall(1000, count(calls), 3);
  advance(400, 10);
  timer->pause();
  advance(500, 10);
  timer->pause();
  advance(5000, 10);
  EXPECT_EQ(calls, 0);
  timer->resume();
  timer->resume();
  EXPECT_EQ(waitFor(calls), 600);
  EXPECT_EQ(waitFor(calls), 1000);
  EXPECT_EQ(waitFor(calls), 1000);
  EXPECT_TRUE(timer->hasEnded());
}

TEST_F(QVTimerTest, PausedAndResumedFromItsOwnCall) {
  int calls = 0;
  auto timer = delayedCall(
      1000,
      [&](TimerEvent& event) {
        ++calls;
        event.source->pause();
        event.source->resume();
      },
      3);
  EXPECT_EQ(waitFor(calls), 1000);
  EXPECT_EQ(waitFor(calls), 1000);
  EXPECT_EQ(waitFor(calls), 1000);
  advance(5000);
  EXPECT_EQ(calls, 3);
  EXPECT_TRUE(timer->hasEnded());
}

TEST_F(QVTimerTest, SpeedScalesDelaysAndNotWhatIsLeft) {
  QVPausableTimer->speed = PausableTimer::SLOW;
  int calls = 0;
  auto timer = delayedCall(1000, count(calls));
  advance(500, 10);
  timer->pause();
  timer->resume();
  EXPECT_EQ(waitFor(calls), 1500);

  timer = delayedCall(1000, count(calls));
  advance(500, 10);
  timer->pause();
  QVPausableTimer->speed = PausableTimer::FAST;
  timer->resume();
  EXPECT_EQ(waitFor(calls), 380);  // 750 by half, at the next frame
}

TEST_F(QVTimerTest, EventsSayWhoseTheyAre) {
  std::string log;
  const auto note = [&](TimerEvent& event) {
    log += event.name + std::to_string(event.count) + event.userData.toText() + " ";
  };
  QVPausableTimer->newTimer(100, note, 2, {.name = "clock", .userData = 7, .onEnd = [&] { log += "end"; }});
  QVPausableTimer->newTimer(400, note, 0);
  advance(1000);
  EXPECT_EQ(log, "clock17 clock27 end1nil 2nil ");
}

TEST_F(QVTimerTest, TheEnginesOwnTimersArePausableToo) {
  EXPECT_FALSE(app().timers.schedule(10, {}, 1).as<PausableTimerHandle>());
  QVTimer->cancel(nullptr);  // loads it
  int calls = 0;
  const auto kept = delayedCall(100, count(calls), false);
  const auto timer = app().timers.schedule(100, count(calls), 1);
  EXPECT_TRUE(timer.as<PausableTimerHandle>());
  QVTimer->cancelAll();
  advance(200);
  EXPECT_EQ(calls, 1);
}

TEST_F(QVTimerTest, AllTimersTogether) {
  int calls = 0;
  for (int i = 0; i < 100; ++i) delayedCall(100, count(calls));
  QVPausableTimer->pauseAllTimers();
  advance(500);
  EXPECT_EQ(calls, 0);
  QVPausableTimer->resumeAllTimers();
  advance(500);
  EXPECT_EQ(calls, 100);
  delayedCall(100, count(calls));
  QVPausableTimer->cancelAllTimers();
  advance(500);
  EXPECT_EQ(calls, 100);
}

TEST_F(QVTimerTest, AnErrorInACallCostsNoTick) {
  int calls = 0;
  delayedCall(
      100,
      [&] {
        ++calls;
        throw Error("broken");
      },
      3);
  advance(1000);
  EXPECT_EQ(calls, 3);
}

TEST_F(QVTimerTest, NamedTimers) {
  auto player = make<Player>();
  int first = 0, second = 0, unnamed = 0;
  player->startTimer("a", 1000, count(first));
  player->pauseTimer("a");
  player->startTimer("a", 1000, count(second));
  player->startTimer(1000, count(unnamed));
  player->resumeTimer("a");
  player->resumeTimer("never used");
  advance(600, 10);
  player->pauseAllTimers();
  player->startTimer(1000, count(unnamed));  // under another number than the paused one
  advance(2000);
  EXPECT_EQ(second, 0);
  EXPECT_EQ(unnamed, 1);
  player->resumeAllTimers();
  EXPECT_EQ(waitFor(second), 400);
  EXPECT_EQ(first, 0);
  EXPECT_EQ(unnamed, 2);

  player->startTimer("a", 100, count(second), 0);
  player->startTimer("b", 100, count(second), 0);
  player->pauseTimer("b");
  player->stopAllTimers();
  player->resumeAllTimers();
  advance(1000);
  EXPECT_EQ(second, 1);
}

TEST_F(QVTimerTest, TimersEndWithTheirObjectWhichLastsForTheCall) {
  int calls = 0;
  auto player = make<Player>();
  const Weak<Player> watched = player;
  player->startTimer("late", 200, count(calls), 0);
  player->startTimer("end", 100, [&] {
    player = nullptr;
    calls += watched ? 1 : 100;
  });
  advance(1000);
  EXPECT_FALSE(watched);
  EXPECT_EQ(calls, 1);
}

TEST_F(QVTimerTest, ADelayThatIsNoNumberStopsNoOther) {
  int calls = 0;
  const double nothing = 0;
  delayedCall(100, count(calls), 0);
  delayedCall(nothing / nothing, [] {});
  const auto odd = delayedCall(
      1000, [] {}, 0);
  QVPausableTimer->speed = 0;
  odd->pause();
  odd->resume();
  QVPausableTimer->speed = PausableTimer::NORMAL;
  advance(1000, 10);
  EXPECT_EQ(calls, 10);
}

TEST_F(QVTimerTest, AReplacedTimerMayTakeItsOwnerAlong) {
  struct Holder : Counted {
    Ref<Player> player;
  };
  auto holder = make<Holder>();
  Player& player = *(holder->player = make<Player>());
  const Weak<Player> watched = holder->player;
  player.startTimer("beat", 100, [holder] { (void)holder; });
  holder = nullptr;
  player.startTimer("beat", 100, [] {});
  EXPECT_FALSE(watched);
}

TEST_F(QVTimerTest, ThousandsOfNamesCostNoMoreEach) {
  static_assert(!std::is_copy_constructible_v<TimerControls> && !std::is_copy_assignable_v<Player>);
  const auto cost = [](int timers) {
    const auto player = make<Player>();
    const std::clock_t before = std::clock();
    for (int i = 0; i < timers; ++i) player->startTimer("timer" + std::to_string(i), 1000, [] {});
    return static_cast<double>(std::clock() - before) / timers;
  };
  double few = cost(1000), many = cost(20000);
  for (int i = 0; i < 4; ++i) {  // the best of them: on a busy machine any may be held up
    few = std::min(few, cost(1000));
    many = std::min(many, cost(20000));
  }
  EXPECT_LT(many, 8 * few);
}

}  // namespace
