#pragma once

#include <string>

/// The fields of a date and a time, as people say them: months and days from 1, `weekday` 1 for Sunday.
struct CalendarTime {
  int year = 1970, month = 1, day = 1, hour = 12, minute = 0, second = 0;
  int weekday = 0, yearDay = 0;  ///< only read
  bool isDaylightSaving = false;
};

CalendarTime localTime(double seconds);
CalendarTime universalTime(double seconds);
/// Seconds since 1970. Fields beyond their range run over: day 32 is in the next month, minute 75 in the next hour.
double secondsOfLocal(const CalendarTime& time);
double secondsOfUniversal(const CalendarTime& time);
/// By the conversions of `strftime`: "%Y-%m-%d".
std::string dateText(const std::string& format, const CalendarTime& time);
