#include "FeedbackStars.h"

#include <algorithm>

#include "QVBuildSettingsInfo.h"
#include "QVContentRating.h"
#include "QVContentStack.h"
#include "QVFeedbackDialogue.h"
#include "QVI18n.h"
#include "QVInteractionManager.h"
#include "QVRate.h"

namespace {

constexpr std::size_t kMostStars = 7;  // that the box has room for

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

std::vector<FeedbackStar> readStars(const Record& described, const std::vector<FeedbackStar>& usual) {
  std::vector<FeedbackStar> stars;
  for (const Value& entry : described.items()) {
    if (stars.size() == kMostStars) break;
    FeedbackStar star = usual[std::min(stars.size(), usual.size() - 1)];
    if (const std::string label = entry["label"].get(""); !label.empty()) star.label = label;
    if (const auto action = entry["action"].as<std::string>()) {
      star.action = enumNamed<StarAction>(*action).value_or(StarAction::kDirectRate);
      star.callback = {};
    } else if (entry["action"].isRecord()) {
      star.callback = [other = InteractionAction::read(entry["action"])](QVContentStack& stack) {
        other.perform(&stack);
      };
    }
    stars.push_back(star);
  }
  return stars;
}

void runStarAction(const FeedbackStar& star, QVContentStack& stack,
                   const std::optional<ContentStylesheet>& rateStylesheet) {
  if (star.callback) return star.callback(stack);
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
