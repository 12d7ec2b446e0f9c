#include "ActionModule.h"

#include "QVContentStack.h"

InteractionAction InteractionAction::read(const Value& described) {
  return {.config = described["config"].get(""), .params = described["params"].get(Record())};
}

bool InteractionAction::perform(QVContentStack* contentStack) const {
  if (config.empty()) return false;
  if (const auto module = app().modules.require(config).as<Ref<ActionModule>>()) {
    (*module)->run(params);
  } else if (contentStack) {
    contentStack->pushContentAndStart(config, params);
  } else {
    return false;
  }
  return true;
}
