#include "QVMail.h"

#include "Clock.h"
#include "NativeInterface.h"
#include "QVConfiguration.h"
#include "QVI18n.h"
#include "QVInteractionManager.h"
#include "QVServiceHooks.h"

namespace {

constexpr char kAttachment[] = "attachment";

std::string words(const Record& texts, const char* name, const char* usual = "") {
  const std::string key = texts[name].get(usual);
  return key.empty() ? key : QVI18n->t(key);
}

void answer(const Record& prompt, const char* label) {
  const Value& mail = prompt["mail"];
  if (label == std::string("Ok") && QVMail->run(mail.get(Record()))) {
    QVInteractionManager->notificationCenter->notify(kAcceptedMail, prompt);
  } else if (label == std::string("Never")) {
    QVInteractionManager->notificationCenter->notify(kRefusedMail, prompt);
  }
  QVServiceHooks->sendEventHit({.category = "QV-General", .action = "Mail " + mail["subject"].get(""), .label = label});
}

void ask(const Record& prompt) {
  const std::vector<std::string> buttons = {words(prompt, "mailCancelButton"),
                                            words(prompt, "mailLaterButton", "Not now."),
                                            words(prompt, "mailButton", "Let's do it!")};
  app().native.showAlert(words(prompt, "title"), words(prompt, "message"), buttons,
                         [prompt, buttons](const AlertEvent& event) {
                           if (event.index == 0) return answer(prompt, "Later");
                           // Of buttons that read the same, the refusal counts first.
                           const std::string& pressed = buttons[static_cast<std::size_t>(event.index) - 1];
                           answer(prompt, pressed == buttons[0] ? "Never" : pressed == buttons[1] ? "Later" : "Ok");
                         });
}

}  // namespace

bool Mail::canMail() const { return configQV->debug || app().native.canShowMail(); }

bool Mail::run(const Record& mail) {
  if (!canMail()) return false;
  app().native.showMail(mail);
  return true;
}

void Mail::insertAttachment(Record mail, const Record& attachment) const {
  const std::optional<Record> present = mail[kAttachment].as<Record>();
  if (!present) {
    mail.set(kAttachment, attachment);
  } else if (present->length() > 0) {
    Record(*present).append(attachment);
  } else {
    mail.set(kAttachment, Record::list({*present, attachment}));
  }
}

bool MailDialogue::run(const Record& dialogue) {
  const bool canMail = QVMail->canMail();
  const std::optional<Record> error = dialogue["errorAlert"].as<Record>();
  if (canMail) {
    ask(dialogue["mailAlert"].get(Record()));
  } else if (error) {
    app().native.showAlert(words(*error, "title"), words(*error, "message"), {words(*error, "button", "Close")});
  }
  QVInteractionManager->notificationCenter->notify(kDisplayedMailDialogue, app().clock.wall());
  return canMail;
}
