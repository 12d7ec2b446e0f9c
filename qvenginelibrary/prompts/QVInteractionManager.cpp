#include "QVInteractionManager.h"

#include "Console.h"
#include "QVConfiguration.h"
#include "QVInteraction.h"
#include "QVTableToDisk.h"

namespace {
constexpr char kUsageFile[] = "QVInteractionsUsageDataFileName.json";
}

InteractionManager::InteractionManager() : usageData(QVTableToDisk->read(kUsageFile).value_or(Record())) {
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "suspend" || event.type == "exit") save();
  });
  const auto configuration = gameConfiguration<QVInteractionConfig>("QVInteractionConfig");
  if (!configuration) return;
  for (const auto& [id, interaction] : configuration->interactions) addInteraction(id, interaction);
}

InteractionManager::~InteractionManager() = default;

void InteractionManager::save() const { QVTableToDisk->write(usageData, kUsageFile); }

void InteractionManager::addInteraction(const std::string& id, InteractionConfig config) {
  if (!usageData[id].isRecord()) usageData.set(id, Record());
  const auto interaction = make<QVInteraction>(id, std::move(config), usageData[id].get(Record()));
  interaction->init(*notificationCenter);
  interactions.insert_or_assign(id, interaction);
}

QVInteraction* InteractionManager::find(const std::string& id) const {
  const auto found = interactions.find(id);
  if (found != interactions.end()) return found->second.get();
  app().console.print("QVInteractionManager :: WARNING :: no such interaction \"" + id + "\".");
  return nullptr;
}

bool InteractionManager::perform(const std::string& id, const Record& params, QVContentStack* contentStack) {
  QVInteraction* const interaction = find(id);
  return interaction && interaction->criteriaAreMet() && interaction->performAction(params, contentStack);
}

void InteractionManager::reset(const std::string& id) {
  if (QVInteraction* const interaction = find(id)) interaction->reset();
}
