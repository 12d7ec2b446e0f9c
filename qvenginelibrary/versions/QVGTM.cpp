/*
 * Starts the native tags plug-in with the identifier configured for this build's store, and
 * fetches tables from it. Whether the start succeeded is settled in the constructor, and
 * hasLoaded() reports that from then on. Tables arrive as JSON text and are kept once they are
 * decoded.
 */
#include "QVGTM.h"

#include "Json.h"
#include "QVConfigSelectorByStore.h"
#include "QVConfiguration.h"
#include "QVServiceHooks.h"
#include "QVTagsManager.h"

namespace {

/// Of the container for this build's store; empty when there is none.
std::string identifierIn(const QVTagsManagerConfig& config) {
  const Record identifiers{{"appleId", config.appleId}, {"googleId", config.googleId}, {"amazonId", config.amazonId}};
  return QVConfigSelectorByStore->indexTable(identifiers, QVConfigSelectorByStore->defaultMappings.gtm).get("");
}

}  // namespace

PlugInTags::PlugInTags() {
  if (!bridge) return;
  const auto config = gameConfiguration<QVTagsManagerConfig>("QVTagsManagerConfig").value_or(QVTagsManagerConfig());
  const std::string identifier = identifierIn(config);
  if (!identifier.empty()) {
    isLoaded = bridge.call("init", identifier).holds();
  } else if (!config.fileList.empty()) {
    // A game that lists no default files either is taken not to use tags, and nothing is reported.
    const auto store = QVConfigSelectorByStore->getCurrentStore();
    reportFailure("Missing GTM id for store '%s'.", store ? nameOf(*store) : "nil");
  }
}

std::optional<Record> PlugInTags::getTable(const std::string& key) {
  if (const auto known = tables.find(key); known != tables.end()) return known->second;
  const auto text = ask<std::string>("getTable", key);
  const auto table = decodeJson(text.value_or("")).value_or(Value()).as<Record>();
  // A failed lookup is not kept, so the next call asks again.
  if (table) tables.emplace(key, *table);
  return table;
}
