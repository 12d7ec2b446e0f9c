#include "QVContentFeedback.h"

#include "QVContentRating.h"
#include "QVContentScreening.h"
#include "QVTagsManager.h"

Ref<Content> newFeedbackContent(QVContentStack& host, const Value& params) {
  const Record remote = QVTagsManager->getTableWithoutDefault("QVFeedbackConfig").value_or(Record());
  const bool isPlain = remote["disableCustomStylesheet"].get(false);
  auto vote = contentParams<QVContentScreeningParams>(params);
  if (remote["targetContent"] == Value("QVContentRating")) {
    auto question = contentParams<QVContentRatingParams>(params);
    question.stylesheet = isPlain ? std::nullopt : vote.rateStylesheet;
    return host.newContent<QVContentRating>(question);
  }
  if (isPlain) vote.stylesheet = {};
  return host.newContent<QVContentScreening>(vote);
}
