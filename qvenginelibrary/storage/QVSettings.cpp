#include "QVSettings.h"

#include "Json.h"
#include "QVConfiguration.h"
#include "QVTableToDisk.h"

namespace {
constexpr char kSettingsFile[] = "QVSettingsFile.json";
}

SettingsStore::SettingsStore()
    : settings(QVTableToDisk->read(kSettingsFile).value_or(Record())),
      defaults(gameConfiguration<QVSettingsConfig>("QVSettingsConfig").value_or(QVSettingsConfig()).defaults) {
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "suspend" || event.type == "exit") save();
  });
}

Value SettingsStore::read(const std::string& key) const {
  const Value& stored = settings[key];
  return stored.isAbsent() ? defaults[key] : stored;
}

void SettingsStore::write(const std::string& key, Value value, bool dontSave) {
  if (value.isRecord()) encodeJson(Record{{key, value}});  // raises an error for what could never be stored
  settings.set(key, std::move(value));
  if (!dontSave) save();
}

void SettingsStore::save() { QVTableToDisk->write(settings, kSettingsFile); }
