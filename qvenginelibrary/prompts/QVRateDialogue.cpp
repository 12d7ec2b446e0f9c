#include "QVRateDialogue.h"

#include "NativeInterface.h"
#include "QVContentStack.h"
#include "QVI18n.h"
#include "QVRate.h"

bool RateDialogue::show(const Params& params) {
  if (!QVRate->canRate()) {
    const auto& error = params.errorAlert;
    if (!error.title.empty()) {
      app().native.showAlert(QVI18n->t(error.title), QVI18n->t(error.message), {QVI18n->t(error.button)});
    }
    return false;
  }
  if (!params.contentStack && !contentStack) {
    contentStack = make<QVContentStack>();
    contentStack->gameObject_start();
  }
  QVContentStack& stack = params.contentStack ? *params.contentStack : *contentStack;
  stack.pushContentAndStart<QVContentRating>({.rateAlert = params.rateAlert, .stylesheet = params.stylesheet});
  return true;
}

bool RateDialogue::run(const Record& params) {
  QVContentRatingParams question;
  question.read(params);
  Params wanted{.rateAlert = question.rateAlert, .stylesheet = question.stylesheet};
  const Value& described = params["errorAlert"];
  auto& [title, message, button] = wanted.errorAlert;
  title = described["title"].get(title);
  message = described["message"].get(message);
  button = described["button"].get(button);
  return show(wanted);
}
