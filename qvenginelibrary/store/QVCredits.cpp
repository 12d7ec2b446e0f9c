#include "QVCredits.h"

#include <algorithm>
#include <cmath>

#include "Console.h"
#include "QVConfiguration.h"

namespace {

constexpr char kCreditsFile[] = "QVCreditsFile.json";

/// A quantity stops there, and at the same below 0.
constexpr double kLargest = 0x1p63 - 1024;

std::int64_t toQuantity(double number) {
  return static_cast<std::int64_t>(std::clamp(std::floor(number), -kLargest, kLargest));
}

/// Nothing when the stored value is no quantity.
std::optional<std::int64_t> quantityOf(const Value& stored) {
  const auto number = stored.as<double>();
  return number && !std::isnan(*number) ? std::optional(toQuantity(*number)) : std::nullopt;
}

}  // namespace

Credits::Credits() : credits(kCreditsFile) {
  init();
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "suspend" || event.type == "exit") saveCredits();
  });
}

void Credits::init() {
  const auto configuration = gameConfiguration<QVCreditsConfig>("QVCreditsConfig");
  if (!configuration) return app().console.print("WARNING : QVCredits : init - QVCreditsConfig not found!");
  for (const auto& [name, quantity] : configuration->initialCredits) {
    if (!quantityOf(credits.content[name])) credits.content.set(name, quantity);
  }
  saveCredits();
}

std::int64_t Credits::getCredits(const std::string& name) const {
  return quantityOf(credits.content[name]).value_or(0);
}

void Credits::setCredits(const std::string& name, std::int64_t quantity, bool notSave) {
  credits.content.set(name, quantity);
  if (!notSave) saveCredits();
}

std::int64_t Credits::addCredits(const std::string& name, std::int64_t quantity, bool notSave) {
  return change(name, static_cast<double>(quantity), notSave);
}

std::int64_t Credits::removeCredits(const std::string& name, std::int64_t quantity, bool notSave) {
  return change(name, -static_cast<double>(quantity), notSave);
}

std::int64_t Credits::change(const std::string& name, double difference, bool notSave) {
  const std::int64_t changed = toQuantity(static_cast<double>(getCredits(name)) + difference);
  setCredits(name, changed, notSave);
  return changed;
}

void Credits::deleteCredits(const std::string& name, bool notSave) {
  credits.content.set(name, nullptr);
  if (!notSave) saveCredits();
}
