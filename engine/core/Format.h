#pragma once

#include <string>
#include <string_view>

#include "Value.h"

/// Fills a format text that is known only while the program runs: "%d", "%5d", "%02d", "%.02f", "%x", "%s" and "%%".
/// "%d" cuts fractions off toward zero. A conversion without a fitting argument stays in the text as it is, and so does
/// a percent sign before a blank: "10% discount".
std::string formatText(std::string_view format, Arguments arguments);

template <class... Given>
std::string formatText(std::string_view format, const Given&... arguments) {
  const Value all[] = {Value(arguments)..., Value()};
  return formatText(format, Arguments(all, sizeof...(arguments)));
}
