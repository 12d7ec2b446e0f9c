/*
 * Answers settings by key from the remote container once it has loaded, and otherwise from default
 * files that are merged into one record at first use. Texts, numbers and tables also fall back to
 * their default when the remote value is absent. Tables are handed out as a proxy whose lookup
 * compares a member's kind with that of its default.
 */
#include "QVTagsManager.h"

#include "QVConfiguration.h"
#include "QVServiceHooks.h"
#include "QVTable.h"
#include "QVTableToFile.h"

namespace {

constexpr char kWrongDefault[] = "Default value for '%s' with wrong type. Expected '%s', got '%s'";
constexpr char kWrongMember[] = "QVTagsManager: Wrong table in GTM table for '%s'. Expected '%s' got '%s'";

/// The remote values; nothing while they are not there.
TagContainer* remote() { return QVGTM->hasLoaded() ? &*QVGTM : nullptr; }

Record readDefaults() {
  Record merged;
  const auto configuration = gameConfiguration<QVTagsManagerConfig>("QVTagsManagerConfig");
  for (const std::string& file : configuration.value_or(QVTagsManagerConfig()).fileList) {
    if (const auto values = QVTableToFile->read(file, Directory::kResource)) merge(merged, *values);
  }
  return merged;
}

}  // namespace

const Value& TagsManager::defaultOf(const std::string& key, std::string_view expectedKind) {
  if (!defaults) defaults = readDefaults();
  const Value& found = (*defaults)[key];
  check(found.kind() == expectedKind, formatText(kWrongDefault, key, expectedKind, found.kind()));
  return found;
}

std::string TagsManager::getString(const std::string& key) {
  const auto text = remote() ? remote()->getString(key) : std::nullopt;
  // An empty remote text counts as missing. The default is looked up, and its kind checked, only
  // in that case.
  return text && !text->empty() ? *text : defaultOf(key, "string").get("");
}

double TagsManager::getNumber(const std::string& key) {
  const auto number = remote() ? remote()->getNumber(key) : std::nullopt;
  return number ? *number : defaultOf(key, "number").get(0.0);
}

std::optional<bool> TagsManager::getBoolean(const std::string& key) {
  return remote() ? remote()->getBoolean(key) : defaultOf(key, "boolean").as<bool>();
}

Ref<TableProxy> TagsManager::getTable(const std::string& key) {
  // Looked up before the remote table, so a missing default raises an error even when a remote one
  // exists.
  const Value standard = defaultOf(key, "table");
  const Value remoteTable = getTableWithoutDefault(key);
  const Value values = remoteTable.isAbsent() ? standard : remoteTable;
  return make<TableProxy>(standard.get(Record()), [standard, values](const Key& member) {
    const Value &wanted = standard[member], &found = values[member];
    // A member without a default passes unchecked. If the default is a number and the remote
    // member is a text or absent, that is reported and the number is returned.
    if (wanted.isAbsent() || std::string_view(wanted.kind()) == found.kind()) return found;
    reportFailure(kWrongMember, member.toText(), wanted.kind(), found.kind());
    return wanted;
  });
}

std::optional<Record> TagsManager::getTableWithoutDefault(const std::string& key) {
  return remote() ? remote()->getTable(key) : std::nullopt;
}
