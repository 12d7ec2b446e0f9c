#include "QVRealWorldClocks.h"

#include <gmock/gmock.h>

#include "RealWorldTime.h"

using testing::DoubleNear;
using testing::ElementsAre;

namespace {

using QVRealWorldClocksTest = RealWorldTime;

TEST_F(QVRealWorldClocksTest, ClocksGoOnWhileTheProgramIsClosed) {
  const auto fractionOf = [](const QVRealWorldClocks& clocks, const char* name) {
    return QVRealWorldClocks::getValuesOf(*clocks.getClock(name)).elapsedFraction;
  };
  {
    const auto clocks = make<QVRealWorldClocks>();
    clocks->gameObject_start();
    clocks->setClock("tea", 4 * kHour * kMilliseconds);
    clocks->setClock("egg", 4 * kHour * kMilliseconds);
    clocks->pauseClock("egg");
    clocks->gameObject_stop();
  }
  closeFor(kHour);
  const auto clocks = make<QVRealWorldClocks>();
  take();
  clocks->gameObject_start();
  EXPECT_THAT(take(), ElementsAre("egg", "tea"));
  advance(2100, 100);
  EXPECT_THAT(take(), ElementsAre("egg", "tea", "egg", "tea"));
  EXPECT_THAT(fractionOf(*clocks, "tea"), DoubleNear(0.25, 0.001));
  EXPECT_EQ(fractionOf(*clocks, "egg"), 0);

  clocks->pauseClock("egg", now() + kHour);  // it is paused already
  clocks->resumeClock("egg");
  EXPECT_THAT(fractionOf(*clocks, "egg"), DoubleNear(0, 0.001));
  clocks->scaleClock("tea", 0.5);
  EXPECT_THAT(fractionOf(*clocks, "tea"), DoubleNear(0.25, 0.001));
  EXPECT_THAT(clocks->getClock("tea")->endTime - now(), DoubleNear(1.5 * kHour, 5));
  clocks->translateClock("tea", -kHour);
  EXPECT_THAT(clocks->getClock("tea")->endTime - now(), DoubleNear(0.5 * kHour, 5));
  clocks->clearClock("tea");
  EXPECT_FALSE(clocks->getClock("tea"));
  clocks->resumeClock("tea");  // nothing to resume
}

TEST_F(QVRealWorldClocksTest, CanEndWithAClock) {
  auto clocks = make<QVRealWorldClocks>();
  clocks->gameObject_start();
  QVNotification->register_("tea", [&] { clocks = nullptr; });
  clocks->setClock("tea", kHour * kMilliseconds);
  EXPECT_EQ(clocks, nullptr);
}

TEST_F(QVRealWorldClocksTest, AClockWithoutLength) {
  const auto fractionAt = [&](double start) {
    return QVRealWorldClocks::clampElapsedFraction(
        QVRealWorldClocks::getValuesOf({.startTime = start, .endTime = start}).elapsedFraction);
  };
  EXPECT_EQ(fractionAt(now()), 1);
  EXPECT_EQ(fractionAt(now() + 1), 0);
  EXPECT_EQ(fractionAt(now() - 1), 1);
}

}  // namespace
