#include "QVFeedbackDialogue.h"

#include "Application.h"
#include "NativeInterface.h"
#include "QVI18n.h"

void showFeedbackDialogue(const FeedbackDialogue& dialogue) {
  std::vector<std::string> buttons;
  for (const auto& action : dialogue.actions) buttons.push_back(QVI18n->t(action.buttonLabel));
  app().native.showAlert(QVI18n->t(dialogue.title), QVI18n->t(dialogue.message, dialogue.messageOptions), buttons,
                         [actions = dialogue.actions, cancel = dialogue.cancel](const AlertEvent& event) {
                           if (event.index == 0) return cancel();
                           actions[static_cast<std::size_t>(event.index) - 1].callback();
                         });
}
