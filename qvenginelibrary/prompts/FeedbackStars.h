#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ContentStylesheet.h"
#include "EnumNames.h"

class QVContentStack;

/// What a number of stars leads to, when the question has gone.
enum class StarAction {
  kRateAction,   ///< asks whether to rate the game in the store
  kThankAction,  ///< thanks, and never asks again in this version
  kDirectRate    ///< goes to the store
};
inline constexpr const char* kStarActionNames[] = {"rateAction", "thankAction", "directRate"};
constexpr Names<StarAction> namesOf(StarAction) { return kStarActionNames; }

struct FeedbackStar {
  std::string label{};  ///< a key of the string tables
  StarAction action = StarAction::kThankAction;
  Callback<QVContentStack&> callback{};  ///< runs in place of the action
};

/// The five that a vote has unless it is given others: who likes the game is asked to rate it.
std::vector<FeedbackStar> defaultFeedbackStars();

/// Stars as data describe them, by `label` and `action`: one of the above by its name, or any other as a record. What
/// they don't say is as of the usual star in that place. There are never more than fit into a row.
std::vector<FeedbackStar> readStars(const Record& described, const std::vector<FeedbackStar>& usual);

/// Does what the star stands for. What it shows goes onto the stack; the sheet is the look of the question whether to
/// rate.
void runStarAction(const FeedbackStar& star, QVContentStack& stack,
                   const std::optional<ContentStylesheet>& rateStylesheet);
