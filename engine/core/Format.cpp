/*
 * Fills a format text from left to right: plain text is copied, and each conversion is parsed,
 * checked against the next argument and only then filled, numbers through snprintf. The check
 * comes first because snprintf has undefined behaviour when kind and argument don't match. An
 * argument is used up only by a conversion that it fits.
 */
#include "Format.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace {

struct Conversion {
  std::string flags;
  int width = 0;
  // Minus one stands for no precision, which printf also takes as left out; "%.f" gives 0 instead.
  int precision = -1;
  char kind = 0;
  std::size_t length = 0;
};

constexpr int kWidest = 200;
constexpr std::string_view kWholeNumbers = "diouxX", kFractions = "eEfgG";

bool isWhole(const Conversion& conversion) { return kWholeNumbers.find(conversion.kind) != std::string_view::npos; }

int takeNumber(std::string_view text, std::size_t& at) {
  int number = 0;
  while (at < text.size() && text[at] >= '0' && text[at] <= '9') {
    // Capped at each digit, so that a long row can't overflow: "999" goes 9, 99, 200.
    number = std::min(number * 10 + (text[at++] - '0'), kWidest);
  }
  return number;
}

/// Reads what follows a percent sign.
Conversion parse(std::string_view text) {
  Conversion read;
  std::size_t at = 0;
  while (at < text.size() && std::string_view("-+0#").find(text[at]) != std::string_view::npos) {
    if (read.flags.find(text[at]) == std::string::npos) read.flags += text[at];
    ++at;
  }
  read.width = takeNumber(text, at);
  if (at < text.size() && text[at] == '.') read.precision = takeNumber(text, ++at);
  if (at < text.size()) read.kind = text[at++];
  // Counted without the percent sign: "02d" gives the flag 0, width 2, kind d and length 3.
  read.length = at;
  return read;
}

bool isFilled(const Conversion& conversion, const Value& value) {
  if (conversion.kind == 's') return !value.isAbsent();
  // Not-a-number stands for an argument that is no number; it fails each test below, so only "%s"
  // can take such an argument.
  const double number = value.isNumber() ? *value.as<double>() : std::nan("");
  if (conversion.kind == 'c') return number >= ' ' && number <= '~';
  // Keeps the later cast to long long within range.
  if (isWhole(conversion)) return std::abs(number) < 0x1p63;
  return std::isfinite(number) && kFractions.find(conversion.kind) != std::string_view::npos;
}

std::string fillWithText(const Conversion& conversion, std::string text) {
  if (conversion.precision >= 0) text.resize(std::min(text.size(), static_cast<std::size_t>(conversion.precision)));
  const auto width = static_cast<std::size_t>(conversion.width);
  if (text.size() >= width) return text;
  const bool isLeft = conversion.flags.find('-') != std::string::npos;
  text.insert(isLeft ? text.size() : 0, width - text.size(), ' ');
  return text;
}

std::string fillWithNumber(const Conversion& conversion, double number) {
  // Width and precision are passed as arguments: "%02d" becomes "%0*.*lld", and 5 with width 2 and
  // precision -1 gives "05".
  const std::string start = "%" + conversion.flags + "*.*";
  // Holds 1000 characters. The largest double has 309 digits before the point; with 200 after it,
  // the point and a sign that makes 511.
  char buffer[kWidest * 3 + 400];
  int written = 0;
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wformat-nonliteral"
  if (isWhole(conversion)) {
    written = std::snprintf(buffer, sizeof buffer, (start + "ll" + conversion.kind).c_str(), conversion.width,
                            conversion.precision, static_cast<long long>(number));
  } else {
    written = std::snprintf(buffer, sizeof buffer, (start + conversion.kind).c_str(), conversion.width,
                            conversion.precision, number);
  }
#pragma GCC diagnostic pop
  return {buffer, static_cast<std::size_t>(std::clamp(written, 0, static_cast<int>(sizeof buffer) - 1))};
}

std::string fill(const Conversion& conversion, const Value& value) {
  if (conversion.kind == 's') return fillWithText(conversion, value.toText());
  const double number = value.get(0.0);
  if (conversion.kind == 'c') return fillWithText(conversion, {static_cast<char>(number)});
  return fillWithNumber(conversion, number);
}

}  // namespace

std::string formatText(std::string_view format, Arguments arguments) {
  std::string result;
  std::size_t next = 0;
  while (!format.empty()) {
    const std::size_t percent = format.find('%');
    result += format.substr(0, percent);
    if (percent == std::string_view::npos) break;
    format.remove_prefix(percent + 1);
    if (format.starts_with('%')) {
      result += '%';
      format.remove_prefix(1);
      continue;
    }
    const Conversion conversion = parse(format);
    if (next < arguments.size() && isFilled(conversion, arguments[next])) {
      result += fill(conversion, arguments[next++]);
      format.remove_prefix(conversion.length);
    } else {
      // Only the percent sign is written here. What follows is read on as plain text, and the
      // argument waits for the next conversion.
      result += '%';
    }
  }
  return result;
}
