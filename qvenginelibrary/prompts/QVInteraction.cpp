#include "QVInteraction.h"

#include "QVTable.h"

QVInteraction::QVInteraction(std::string id, InteractionConfig config, const Record& usageData)
    : id(std::move(id)), config(std::move(config)), usageData(usageData) {}

void QVInteraction::init(NotificationCentre& centre) {
  for (const auto& [name, criterion] : config.criteria) {
    if (!criterion.update) continue;
    centre.register_(Signal(name), *this, Callable([this, &name, &criterion](Arguments payload) {
                       criterion.update(usageData, name, payload);
                     }));
  }
}

void QVInteraction::reset() {
  for (const auto& [name, criterion] : config.criteria) {
    if (criterion.reset) criterion.reset(usageData, name);
  }
}

bool QVInteraction::criteriaAreMet() const {
  return std::ranges::all_of(config.criteria, [this](const auto& entry) {
    const auto& [name, criterion] = entry;
    return !criterion.condition || criterion.condition(usageData, name, criterion.target);
  });
}

bool QVInteraction::performAction(const Record& params, QVContentStack* contentStack) {
  if (!config.action) return true;
  const Ref<QVInteraction> alive(this);  // the action may replace the rule
  if (config.beforeAction) config.beforeAction(*this);
  const InteractionAction action{.config = config.action->config,
                                 .params = insertDefaultKeys(shallowcopy(params), config.action->params)};
  if (!action.perform(contentStack)) return false;
  if (config.afterAction) config.afterAction(*this);
  return true;
}
