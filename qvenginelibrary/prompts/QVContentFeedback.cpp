#include "QVContentFeedback.h"

#include "QVContentRating.h"
#include "QVContentStack.h"
#include "QVTagsManager.h"

Ref<Content> newFeedbackContent(QVContentStack& host, QVContentScreeningParams params) {
  const Record remote = QVTagsManager->getTableWithoutDefault("QVFeedbackConfig").value_or(Record());
  if (remote["disableCustomStylesheet"].get(false)) params.stylesheet = params.rateStylesheet = {};
  if (remote["targetContent"] == Value("QVContentRating")) {
    return host.newContent<QVContentRating>({.stylesheet = params.rateStylesheet});
  }
  return host.newContent<QVContentScreening>(params);
}
