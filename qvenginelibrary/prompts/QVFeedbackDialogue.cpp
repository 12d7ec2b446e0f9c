#include "QVFeedbackDialogue.h"

#include "Application.h"
#include "NativeInterface.h"
#include "QVI18n.h"

namespace {
std::string translated(const std::string& key, const Record& options = {}) {
  return key.empty() ? key : QVI18n->t(key, options);
}
}  // namespace

void showFeedbackDialogue(const FeedbackDialogue& dialogue) {
  std::vector<std::string> buttons;
  for (const auto& action : dialogue.actions) buttons.push_back(translated(action.buttonLabel));
  app().native.showAlert(translated(dialogue.title), translated(dialogue.message, dialogue.messageOptions), buttons,
                         [actions = dialogue.actions, cancel = dialogue.cancel](const AlertEvent& event) {
                           if (event.index == 0) return cancel();
                           actions[static_cast<std::size_t>(event.index) - 1].callback();
                         });
}

bool FeedbackAction::run(const Record& params) {
  const auto performing = [](const Value& described) {
    return [action = InteractionAction::read(described)] { action.perform(); };
  };
  const Record actions = params["actions"].get(Record());
  FeedbackDialogue dialogue{.title = params["title"].get(""),
                            .message = params["message"].get(""),
                            .messageOptions = params["messageOptions"].get(Record()),
                            .cancel = performing(actions["cancel"])};
  for (const Value& action : actions.items()) {
    dialogue.actions.push_back({.buttonLabel = action["buttonLabel"].get(""), .callback = performing(action)});
  }
  showFeedbackDialogue(dialogue);
  return true;
}
