#include "QVSettingsDB.h"

#include "Console.h"
#include "QVConfiguration.h"

namespace {
void warnMissing(const std::string& key) {
  app().console.print("ERROR: [QVSettings DB] Key: " + key + " not found. Verify config file.");
}
}  // namespace

QVSettingsDB::QVSettingsDB(Ref<Database> opened, const std::vector<Setting>& configQVSettings) : db(std::move(opened)) {
  db->execute("CREATE TABLE IF NOT EXISTS settings (name TEXT PRIMARY KEY, value TEXT)");
  for (const Setting& setting : configQVSettings) {
    const Value row[] = {setting.key, setting.defaultValue};
    db->run("INSERT OR IGNORE INTO settings (name, value) VALUES (?, ?)", row);
  }
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "exit") db->close();
  });
}

void QVSettingsDB::save(const std::string& key, const Value& value) {
  const Value row[] = {value.toText(), key};
  db->run("UPDATE settings SET value = ? WHERE name = ?", row);
  if (configQV->debug && !find(key)) warnMissing(key);
}

std::optional<std::string> QVSettingsDB::load(const std::string& key) {
  std::optional<std::string> value = find(key);
  if (!value) warnMissing(key);
  return value;
}

std::optional<std::string> QVSettingsDB::find(const std::string& key) {
  const Value sought[] = {key};
  const std::vector<Record> rows = db->run("SELECT value FROM settings WHERE name = ?", sought);
  return rows.empty() ? std::nullopt : rows.front()["value"].as<std::string>();
}
