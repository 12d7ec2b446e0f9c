// Dates and times of day.
#include "Calendar.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

namespace {

/// Tests elsewhere go by universal time.
class Calendar : public testing::Test {
 protected:
  static void setZone(const char* zone) {
    setenv("TZ", zone, true);
    tzset();
  }
  ~Calendar() override { setZone("UTC"); }
};

constexpr double kMoment = 1'600'000'000;  // 2020-09-13 12:26:40 UTC, a Sunday

}  // namespace

TEST_F(Calendar, TellsTheFieldsOfAMoment) {
  const CalendarTime time = universalTime(kMoment + 0.9);
  EXPECT_EQ(dateText("%Y-%m-%d %H:%M:%S", time), "2020-09-13 12:26:40");
  EXPECT_EQ(time.weekday, 1);
  EXPECT_EQ(time.yearDay, 257);
  EXPECT_EQ(secondsOfUniversal(time), kMoment);
  EXPECT_EQ(universalTime(-0.5).year, 1969);
}

TEST_F(Calendar, RunsOverIntoTheNextMonth) {
  const struct {
    CalendarTime time;
    const char* expected;
  } kCases[] = {{{.year = 2021, .month = 1, .day = 32, .hour = 23, .minute = 75}, "2021-02-02 00:15"},
                {{.year = 2020, .month = 14, .day = 29, .hour = 0}, "2021-03-01 00:00"},
                {{.year = 2021, .month = 3, .day = 0, .hour = 0, .minute = -1}, "2021-02-27 23:59"},
                {{.year = 2021, .month = 3, .day = 4}, "2021-03-04 12:00"}};
  for (const auto& [time, expected] : kCases) {
    EXPECT_EQ(dateText("%Y-%m-%d %H:%M", universalTime(secondsOfUniversal(time))), expected);
  }
}

TEST_F(Calendar, KnowsSummerTime) {
  setZone("CET-1CEST,M3.5.0,M10.5.0/3");
  const CalendarTime summer = localTime(kMoment);
  EXPECT_EQ(summer.hour, 14);
  EXPECT_TRUE(summer.isDaylightSaving);
  EXPECT_EQ(secondsOfLocal(summer), kMoment);
  const CalendarTime winter = localTime(secondsOfLocal({.year = 2020, .month = 12, .day = 1, .hour = 8}));
  EXPECT_EQ(winter.hour, 8);
  EXPECT_FALSE(winter.isDaylightSaving);
}
