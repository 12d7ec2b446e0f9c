// The program's two clocks.
#include "Clock.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

TEST(Clock, OfAFakeWorldMovesOnlyWhenMoved) {
  Clock clock(true);
  EXPECT_EQ(clock.now(), 0);
  EXPECT_EQ(clock.wall(), Clock::kFakeStart);
  clock.beginFrame(5000);
  EXPECT_EQ(clock.now(), 5000);
  EXPECT_EQ(clock.wall(), Clock::kFakeStart);
  clock.moveWall(1.5);
  EXPECT_EQ(clock.wall(), Clock::kFakeStart + 1.5);
  EXPECT_EQ(clock.wallSeconds(), Clock::kFakeStart + 1);
}

TEST(Clock, CountsLongGapsShort) {
  Clock clock(false);
  clock.measure();
  std::this_thread::sleep_for(std::chrono::milliseconds(250));
  EXPECT_EQ(clock.measure(), Clock::kLongestGap);
  double next = Clock::kLongestGap;
  for (int i = 0; i < 100 && next == Clock::kLongestGap; ++i) next = clock.measure();  // a busy machine may pause here
  EXPECT_LT(next, Clock::kLongestGap);
}
