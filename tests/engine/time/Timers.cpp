// When timers fire, how often and in which order.
#include "Timers.h"

#include "Allocations.h"
#include "TestApplication.h"

namespace {

class TimersInFrames : public TestApplication {
 protected:
  Ref<Timer> schedule(double delay, TimerCallback callback, int firings = 1) {
    return application->timers.schedule(delay, std::move(callback), firings);
  }
  Ref<Timer> note(const std::string& what, double delay, int firings = 1) {
    return schedule(
        delay, [this, what] { diary += what; }, firings);
  }
  std::string takeDiary() { return std::exchange(diary, {}); }
  std::string diary;
};

}  // namespace

TEST_F(TimersInFrames, FireByDueTimeThenByCreation) {
  note("c", 10);
  note("a", 2);
  note("d", 10);
  note("b", 9.5);
  application->step(16);
  EXPECT_EQ(diary, "abcd");
}

TEST_F(TimersInFrames, NeverFireInTheFrameThatMadeThem) {
  schedule(0, [this] {
    diary += "a";
    note("b", 0);
  });
  EXPECT_EQ(takeDiary(), "");
  application->step(16);
  EXPECT_EQ(takeDiary(), "a");
  application->step(16);
  EXPECT_EQ(takeDiary(), "b");
}

TEST_F(TimersInFrames, RepeatWithoutDriftAndWithoutBursts) {
  std::vector<double> times;
  schedule(
      25, [&](TimerEvent& event) { times.push_back(event.time); }, 0);
  for (int i = 0; i < 10; ++i) application->step(10);
  EXPECT_EQ(times, (std::vector<double>{30, 50, 80, 100}));
  times.clear();
  application->step(1000);  // one long frame
  application->step(10);
  application->step(20);
  EXPECT_EQ(times, (std::vector<double>{1100, 1130}));
}

TEST_F(TimersInFrames, CountTheirFirings) {
  const struct {
    int firings;
    const char* expected;
  } kCases[] = {{3, "123"}, {1, "1"}, {0, "123456"}, {-2, "1"}};
  for (const auto& [firings, expected] : kCases) {
    const auto timer = schedule(
        1, [this](TimerEvent& event) { diary += std::to_string(event.count); }, firings);
    for (int i = 0; i < 6; ++i) application->step(10);
    EXPECT_EQ(takeDiary(), expected);
    timer->cancel();
  }
}

TEST_F(TimersInFrames, MayBeCancelledAnyTime) {
  Ref<Timer> other = note("b", 5);
  schedule(
      1,
      [&](TimerEvent& event) {
        event.source->cancel();
        event.source->cancel();
        other->cancel();
        diary += "a";
      },
      0);
  for (int i = 0; i < 3; ++i) application->step(10);
  other->cancel();
  EXPECT_EQ(diary, "a");

  // Whole crowds of them leave without waiting for their time.
  for (int i = 0; i < 1000; ++i) note("x", 1e9)->cancel();
  EXPECT_LT(application->timers.pendingCount(), 200u);
}

TEST_F(TimersInFrames, KeepTheirRestWhilePaused) {
  const auto timer = note("a", 100);
  application->step(60);
  timer->pause();
  timer->pause();
  application->step(1000);
  timer->resume();
  timer->resume();
  application->step(30);
  EXPECT_EQ(takeDiary(), "");
  application->step(10);
  EXPECT_EQ(takeDiary(), "a");

  // Paused by its own function, it has its whole delay before it.
  const auto repeating = schedule(
      50,
      [this](TimerEvent& event) {
        diary += "b";
        event.source->pause();
      },
      0);
  application->step(50);
  application->step(500);
  repeating->resume();
  application->step(40);
  EXPECT_EQ(takeDiary(), "b");
  application->step(10);
  EXPECT_EQ(takeDiary(), "b");
}

TEST_F(TimersInFrames, AllocateNothingWhileTheyTick) {
  int ticks = 0;
  for (int i = 0; i < 20; ++i) {
    schedule(
        i, [&ticks] { ++ticks; }, 0);
  }
  advance(200);
  const std::size_t before = allocationCount();
  advance(200);
  EXPECT_EQ(allocationCount(), before);
  EXPECT_GT(ticks, 200);
}
