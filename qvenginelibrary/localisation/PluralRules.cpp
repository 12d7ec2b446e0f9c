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
std::string_view danish(double n) { return n == 1 || (!isWhole(n) && n < 2) ? "one" : "other"; }
std::string_view withZero(double n) { return n == 0 ? "zero" : n == 1 ? "one" : "other"; }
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
std::string_view sorbian(double n) { return isWhole(n) ? slovenian(n) : "other"; }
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
std::string_view filipino(double n) {
  const double end = last(n, 10);
  return end == 4 || end == 6 || end == 9 ? "other" : "one";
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
std::string_view breton(double n) {
  const double end = last(n, 10), tens = std::floor(last(n, 100) / 10);
  if (end == 0 && n != 0 && last(n, 1e6) == 0) return "many";
  if (tens == 1 || tens == 7 || tens == 9) return "other";
  return end == 1 ? "one" : end == 2 ? "two" : end == 3 || end == 4 || end == 9 ? "few" : "other";
}
std::string_view manx(double n) {
  if (!isWhole(n)) return "many";
  return last(n, 10) == 1 ? "one" : last(n, 10) == 2 ? "two" : last(n, 20) == 0 ? "few" : "other";
}
std::string_view cornish(double n) {
  if (n <= 1) return withZero(n);
  const double end = last(n, 20);
  if (end == 2 || last(n, 1e6) == 1e5) return "two";
  if (last(n, 1000) == 0) {
    const double thousands = last(n, 1e5) / 1000;
    return isBetween(thousands, 1, 20) || (thousands > 0 && last(thousands, 20) == 0) ? "two" : "other";
  }
  return end == 3 ? "few" : end == 1 ? "many" : "other";
}
std::string_view tachelhit(double n) { return n <= 1 ? "one" : isBetween(n, 2, 10) ? "few" : "other"; }
std::string_view tamazight(double n) { return n == 0 || n == 1 || isBetween(n, 11, 99) ? "one" : "other"; }
std::string_view langi(double n) { return n == 0 ? "zero" : n < 2 ? "one" : "other"; }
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
    {" bm bo dz hnj id ig ii in ja jbo jv jw kde kea km ko lkt lo ms my nqo osa sah ses sg su th to tpi vi wo yo yue "
     "zh ",
     sameForAll},
    {" am as bn doi fa gu hi kn pcm zu ", oneForZeroToOne},
    {" ff fr hy kab pt ", oneForBelowTwo},
    {" ak bh bho guw ln mg nso pa si ti wa ", oneForZeroAndOne},
    {" da ", danish},
    {" ksh ", withZero},
    {" he iu iw naq sat se sma smi smj smn sms ", withTwo},
    {" be ru uk ", eastSlavic},
    {" bs hr sh sr ", southSlavic},
    {" pl ", polish},
    {" cs sk ", czech},
    {" sl ", slovenian},
    {" dsb hsb ", sorbian},
    {" lt ", lithuanian},
    {" lv prg ", latvian},
    {" mo ro ", romanian},
    {" is mk ", icelandic},
    {" ceb fil tl ", filipino},
    {" ar ars ", arabic},
    {" ga ", irish},
    {" gd ", scottish},
    {" cy ", welsh},
    {" br ", breton},
    {" gv ", manx},
    {" kw ", cornish},
    {" shi ", tachelhit},
    {" tzm ", tamazight},
    {" lag ", langi},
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
