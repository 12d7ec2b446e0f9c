#include "QVCredits.h"

#include <cmath>

#include "Console.h"
#include "QVConfiguration.h"
#include "QVTableToDisk.h"

namespace {

constexpr char kCreditsFile[] = "QVCreditsFile.json";

/// Nothing when the stored value is no quantity.
std::optional<std::int64_t> quantityOf(const Value& stored) {
  const auto number = stored.as<double>();
  return number ? Value(std::floor(*number)).as<std::int64_t>() : std::nullopt;
}

}  // namespace

Credits::Credits() : credits(QVTableToDisk->read(kCreditsFile).value_or(Record())) {
  init();
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "suspend" || event.type == "exit") saveCredits();
  });
}

void Credits::init() {
  const auto configuration = gameConfiguration<QVCreditsConfig>("QVCreditsConfig");
  if (!configuration) return app().console.print("WARNING : QVCredits : init - QVCreditsConfig not found!");
  for (const auto& [name, quantity] : configuration->initialCredits) {
    if (!quantityOf(credits[name])) credits.set(name, quantity);
  }
  saveCredits();
}

std::int64_t Credits::getCredits(const std::string& name) const { return quantityOf(credits[name]).value_or(0); }

void Credits::setCredits(const std::string& name, std::int64_t quantity, bool notSave) {
  credits.set(name, quantity);
  if (!notSave) saveCredits();
}

std::int64_t Credits::addCredits(const std::string& name, std::int64_t quantity, bool notSave) {
  const std::int64_t sum = getCredits(name) + quantity;
  setCredits(name, sum, notSave);
  return sum;
}

std::int64_t Credits::removeCredits(const std::string& name, std::int64_t quantity, bool notSave) {
  return addCredits(name, -quantity, notSave);
}

void Credits::deleteCredits(const std::string& name, bool notSave) {
  credits.set(name, nullptr);
  if (!notSave) saveCredits();
}

void Credits::saveCredits() { QVTableToDisk->write(credits, kCreditsFile); }
