#include "QVDevices.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <optional>

#include "QVString.h"

namespace {

constexpr double kTabletInches = 7;
constexpr int kLastWithoutHighPrecision = 4;  // iPhone4,1 and older

/// The number that the first digits at or after a place in the text form.
std::optional<int> numberFrom(const std::string& text, std::size_t start = 0) {
  const std::size_t first = text.find_first_of("0123456789", start);
  if (first == std::string::npos) return std::nullopt;
  const std::size_t end = text.find_first_not_of("0123456789", first);
  return std::stoi(text.substr(first, std::min<std::size_t>(end - first, 9)));
}

/// The generation in a processor text such as "iPhone5,2".
std::optional<int> generation(const std::string& architecture, const std::string& family) {
  const std::size_t found = architecture.find(family);
  if (found == std::string::npos) return std::nullopt;
  const std::size_t digits = found + family.size();
  if (digits >= architecture.size() || !std::isdigit(static_cast<unsigned char>(architecture[digits]))) return {};
  return numberFrom(architecture, digits);
}

}  // namespace

Platform::Platform() {
  const SystemFacts& facts = app().facts;
  name = lowerCase(facts.platformName);
  android = name == "android";
  ios = name == "iphone os";
  win = name == "win";
  mac = name == "mac os x";
  winphone = name == "winphone";
  iPad = facts.model == "iPad" || facts.model == "iPad Simulator";
  kindle = facts.model.starts_with("KF") || facts.model == "Kindle Fire";
  const double diagonal = std::hypot(facts.displayWidthInches.value_or(1), facts.displayHeightInches.value_or(1));
  tablet = android ? diagonal >= kTabletInches : iPad;
  simulator = facts.environment == "simulator";
  auto phone = generation(facts.architecture, "iPhone");
  if (!phone) phone = generation(facts.architecture, "iPod");
  shouldEnableHighP = phone ? *phone > kLastWithoutHighPrecision : !android;
  majorVersion = numberFrom(facts.systemVersion).value_or(0);
}
