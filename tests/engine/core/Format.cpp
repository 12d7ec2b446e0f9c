#include "Format.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

struct Case {
  const char* format;
  std::vector<Value> arguments;
  const char* expected;
};

}  // namespace

TEST(Format, FillsTextsThatAreKnownOnlyAtRunTime) {
  const Case cases[] = {
      {"%d", {12.9}, "12"},
      {"%d", {-12.9}, "-12"},
      {"%02d:%02d", {3, 7}, "03:07"},
      {"%5d|", {42}, "   42|"},
      {"%.02f", {1.005e3}, "1005.00"},
      {"%x %04X %o", {255, 255, 8}, "ff 00FF 10"},
      {"%.1E", {1500}, "1.5E+03"},
      {"%c%c", {65, 7}, "A%c"},
      {"%s of %s", {"one", 2}, "one of 2"},
      {"%s", {0.5}, "0.5"},
      {"100%% of %d", {5}, "100% of 5"},
      // Nothing is made up for what is missing, and nothing is read that is not there.
      {"%d and %d", {1}, "1 and %d"},
      {"%d", {"text"}, "%d"},
      {"%d", {std::numeric_limits<double>::quiet_NaN()}, "%d"},
      {"%d", {1e300}, "%d"},
      {"%n%p%a", {1, 2, 3}, "%n%p%a"},
      {"%", {1}, "%"},
      {"50% more", {}, "50% more"},
      {"10% discount on %s", {"all"}, "10% discount on all"},
      {"%s", {"%d %n"}, "%d %n"},
  };
  for (const auto& [format, arguments, expected] : cases) {
    EXPECT_EQ(formatText(format, Arguments(arguments)), expected) << format;
  }
}

TEST(Format, BoundsWidthAndPrecision) {
  EXPECT_LE(formatText("%999999999d", 1).size(), 1000u);
  EXPECT_LE(formatText("%.999999999f", 1e300).size(), 1000u);
}
