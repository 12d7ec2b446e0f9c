#include "PluralRules.h"

#include <cmath>
#include <string>

namespace {

bool isWhole(double n) { return n == std::floor(n); }
bool isBetween(double n, double first, double last) { return isWhole(n) && n >= first && n <= last; }
double last(double n, double modulus) { return std::fmod(n, modulus); }

std::string_view sameForAll(double) { return "other"; }
std::string_view oneForExactlyOne(double n) { return n == 1 ? "one" : "other"; }
std::string_view oneForZeroToOne(double n) { return n <= 1 ? "one" : "other"; }
std::string_view oneForBelowTwo(double n) { return n < 2 ? "one" : "other"; }
std::string_view oneForZeroAndOne(double n) { return n == 0 || n == 1 ? "one" : "other"; }
std::string_view withTwo(double n) { return n == 1 ? "one" : n == 2 ? "two" : "other"; }

std::string_view eastSlavic(double n) {
  if (!isWhole(n)) return "other";
  if (last(n, 10) == 1 && last(n, 100) != 11) return "one";
  if (isBetween(last(n, 10), 2, 4) && !isBetween(last(n, 100), 12, 14)) return "few";
  return "many";
}
std::string_view southSlavic(double n) {
  const std::string_view form = eastSlavic(n);
  return form == "many" ? "other" : form;
}
std::string_view polish(double n) {
  if (n == 1) return "one";
  const std::string_view form = eastSlavic(n);
  return form == "one" ? "many" : form;
}
std::string_view czech(double n) {
  if (!isWhole(n)) return "many";
  return n == 1 ? "one" : isBetween(n, 2, 4) ? "few" : "other";
}
std::string_view slovenian(double n) {
  const double end = last(n, 100);
  if (!isWhole(n)) return "few";
  return end == 1 ? "one" : end == 2 ? "two" : isBetween(end, 3, 4) ? "few" : "other";
}
std::string_view lithuanian(double n) {
  if (!isWhole(n)) return "many";
  if (isBetween(last(n, 100), 11, 19) || last(n, 10) == 0) return "other";
  return last(n, 10) == 1 ? "one" : "few";
}
std::string_view latvian(double n) {
  if (!isWhole(n)) return "other";
  if (last(n, 10) == 0 || isBetween(last(n, 100), 11, 19)) return "zero";
  return last(n, 10) == 1 ? "one" : "other";
}
std::string_view romanian(double n) {
  if (n == 1) return "one";
  return !isWhole(n) || n == 0 || isBetween(last(n, 100), 1, 19) ? "few" : "other";
}
std::string_view icelandic(double n) {
  return !isWhole(n) || (last(n, 10) == 1 && last(n, 100) != 11) ? "one" : "other";
}
std::string_view arabic(double n) {
  if (!isWhole(n)) return "other";
  if (n <= 2) return n == 0 ? "zero" : n == 1 ? "one" : "two";
  const double end = last(n, 100);
  return end >= 11 ? "many" : end >= 3 ? "few" : "other";
}
std::string_view irish(double n) {
  if (n == 1 || n == 2) return n == 1 ? "one" : "two";
  return isBetween(n, 3, 6) ? "few" : isBetween(n, 7, 10) ? "many" : "other";
}
std::string_view scottish(double n) {
  if (n == 1 || n == 11) return "one";
  if (n == 2 || n == 12) return "two";
  return isBetween(n, 3, 10) || isBetween(n, 13, 19) ? "few" : "other";
}
std::string_view welsh(double n) {
  return n == 0 ? "zero" : n == 1 ? "one" : n == 2 ? "two" : n == 3 ? "few" : n == 6 ? "many" : "other";
}
std::string_view maltese(double n) {
  if (n == 1 || n == 2) return n == 1 ? "one" : "two";
  const double end = last(n, 100);
  return n == 0 || isBetween(end, 3, 10) ? "few" : isBetween(end, 11, 19) ? "many" : "other";
}

// By the rules of the Unicode CLDR. English is not in the list: what is not there goes by it.
constexpr struct {
  std::string_view languages;  ///< a blank on both sides of each
  std::string_view (*form)(double);
} kRules[] = {
    {" bm bo dz id ig ii ja jv kde kea km ko lkt lo ms my nqo sah ses sg th to vi wo yo zh ", sameForAll},
    {" am as bn fa gu hi kn zu ", oneForZeroToOne},
    {" ff fr hy kab pt ", oneForBelowTwo},
    {" ak bh guw ln mg nso pa ti wa ", oneForZeroAndOne},
    {" he iu kw naq se sma smi smj smn sms ", withTwo},
    {" be ru uk ", eastSlavic},
    {" bs hr sh sr ", southSlavic},
    {" pl ", polish},
    {" cs sk ", czech},
    {" sl ", slovenian},
    {" lt ", lithuanian},
    {" lv prg ", latvian},
    {" mo ro ", romanian},
    {" is mk ", icelandic},
    {" ar ", arabic},
    {" ga ", irish},
    {" gd ", scottish},
    {" cy ", welsh},
    {" mt ", maltese},
};

}  // namespace

std::string_view pluralForm(std::string_view language, double count) {
  const double n = std::abs(count);
  const std::string word = " " + std::string(language) + " ";
  for (const auto& [languages, form] : kRules) {
    if (languages.find(word) != std::string_view::npos) return form(n);
  }
  return oneForExactlyOne(n);
}
