#include "QVInteractionGTMParser.h"

#include "Console.h"
#include "QVNonStandardTableUtil.h"
#include "QVTagsManager.h"

namespace {

/// The function of a section that a value names; none when nobody knows it.
template <class Function>
Function named(const Value& name, std::map<std::string, Function> InteractionActions::*section,
               const InteractionActions& custom) {
  for (const InteractionActions* actions :
       {&custom, static_cast<const InteractionActions*>(&*QVInteractionCommonActions)}) {
    const auto found = (actions->*section).find(name.get(""));
    if (found != (actions->*section).end()) return found->second;
  }
  return {};
}

InteractionConfig readRule(const Record& rule, const InteractionActions& custom) {
  InteractionConfig config;
  for (const auto& [name, described] : rule["criteria"].get(Record()).entries()) {
    config.criteria[name.toText()] = {
        .update = named(described["update"], &InteractionActions::update, custom),
        .condition = named(described["condition"], &InteractionActions::condition, custom),
        .target = described["target"],
        .reset = named(described["reset"], &InteractionActions::reset, custom),
    };
  }
  if (rule["action"]["config"].isText()) config.action = InteractionAction::read(rule["action"]);
  config.afterAction = named(rule["afterAction"], &InteractionActions::afterAction, custom);
  return config;
}

}  // namespace

std::map<std::string, InteractionConfig> InteractionParser::newInteractionsConfig(
    const Record& gtmMacros, const InteractionActions& actions) const {
  std::map<std::string, InteractionConfig> rules;
  for (const auto& [id, described] : gtmMacros.entries()) {
    try {
      const std::string name = id.toText();
      const Record rule = generalTableCopy(described.isRecord() ? described : Value(QVTagsManager->getTable(name)));
      rules[name] = readRule(rule, actions);
    } catch (const Error& error) {
      app().console.print("QVInteractionGTMParser :: WARNING :: the interaction \"" + id.toText() +
                          "\" is left out: " + error.what());
    }
  }
  return rules;
}
