/*
 * Converts between seconds since 1970 and calendar fields by way of the C library's `std::tm`.
 * fromParts() and toParts() hold the shifts between the two ways of counting, and the public
 * functions differ in which library call they put between them.
 */
#include "Calendar.h"

#include <array>
#include <cmath>
#include <ctime>

namespace {

// `tm` counts years from 1900 and months from 0: 124 and 2 mean March 2024.
CalendarTime fromParts(const std::tm& parts) {
  return {.year = parts.tm_year + 1900,
          .month = parts.tm_mon + 1,
          .day = parts.tm_mday,
          .hour = parts.tm_hour,
          .minute = parts.tm_min,
          .second = parts.tm_sec,
          .weekday = parts.tm_wday + 1,
          .yearDay = parts.tm_yday + 1,
          .isDaylightSaving = parts.tm_isdst > 0};
}

std::tm toParts(const CalendarTime& time) {
  std::tm parts{};
  parts.tm_year = time.year - 1900;
  parts.tm_mon = time.month - 1;
  parts.tm_mday = time.day;
  parts.tm_hour = time.hour;
  parts.tm_min = time.minute;
  parts.tm_sec = time.second;
  // 0 stands for a weekday that isn't given, and must not become -1.
  parts.tm_wday = time.weekday > 0 ? time.weekday - 1 : 0;
  parts.tm_yday = time.yearDay > 0 ? time.yearDay - 1 : 0;
  // Lets mktime() find out whether daylight saving applies; the field in `time` is not consulted.
  parts.tm_isdst = -1;
  return parts;
}

// Rounds down before 1970 as well: -0.5 belongs to second -1, where a bare cast would give 0.
std::time_t whole(double seconds) { return static_cast<std::time_t>(std::floor(seconds)); }

}  // namespace

CalendarTime localTime(double seconds) {
  const std::time_t time = whole(seconds);
  std::tm parts{};
  localtime_r(&time, &parts);
  return fromParts(parts);
}

CalendarTime universalTime(double seconds) {
  const std::time_t time = whole(seconds);
  std::tm parts{};
  gmtime_r(&time, &parts);
  return fromParts(parts);
}

double secondsOfLocal(const CalendarTime& time) {
  std::tm parts = toParts(time);
  return static_cast<double>(std::mktime(&parts));
}

double secondsOfUniversal(const CalendarTime& time) {
  std::tm parts = toParts(time);
  return static_cast<double>(timegm(&parts));
}

std::string dateText(const std::string& format, const CalendarTime& time) {
  if (format.empty()) return {};
  std::tm parts = toParts(time);
  std::array<char, 512> text{};
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wformat-nonliteral"
  // Yields 0 if the result and its terminating zero don't fit into 512 bytes, and the text is then
  // empty.
  const std::size_t length = std::strftime(text.data(), text.size(), format.c_str(), &parts);
#pragma GCC diagnostic pop
  return {text.data(), length};
}
