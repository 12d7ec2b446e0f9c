#include "FeedbackStars.h"

#include "QVBuildSettingsInfo.h"
#include "QVContentRating.h"
#include "QVContentStack.h"
#include "QVFeedbackDialogue.h"
#include "QVI18n.h"
#include "QVInteractionManager.h"
#include "QVRate.h"

namespace {

void thank() {
  const auto askNoMore = [] { QVInteractionManager->notificationCenter->notify(kRefusedFeedback); };
  showFeedbackDialogue({.title = "QVFeedback Default Thanks Dialogue Title",
                        .message = "QVFeedback Default Thanks Dialogue Message",
                        .messageOptions = {{"appName", QVI18n->t(QVBuildSettingsInfo->appName.value_or(""))}},
                        .actions = {{"QVFeedback Default Thanks Dialogue Confirm", askNoMore}},
                        .cancel = askNoMore});
}

}  // namespace

std::vector<FeedbackStar> defaultFeedbackStars() {
  return {{"QVFeedback Star1 Label", StarAction::kThankAction},
          {"QVFeedback Star2 Label", StarAction::kThankAction},
          {"QVFeedback Star3 Label", StarAction::kThankAction},
          {"QVFeedback Star4 Label", StarAction::kRateAction},
          {"QVFeedback Star5 Label", StarAction::kRateAction}};
}

void runStarAction(const FeedbackStar& star, QVContentStack& stack,
                   const std::optional<ContentStylesheet>& rateStylesheet) {
  if (star.callback) return star.callback();
  switch (star.action) {
    case StarAction::kRateAction:
      stack.pushContentAndStart<QVContentRating>({.stylesheet = rateStylesheet});
      break;
    case StarAction::kThankAction:
      thank();
      break;
    case StarAction::kDirectRate:
      if (QVRate->rate()) QVInteractionManager->notificationCenter->notify(kAcceptedRating, true);
      break;
  }
}
