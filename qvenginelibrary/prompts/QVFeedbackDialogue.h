#pragma once

#include <string>
#include <vector>

#include "ActionModule.h"
#include "Callback.h"

struct FeedbackDialogue {
  struct Action {
    std::string buttonLabel{};
    Callback<> callback{};
  };

  std::string title{}, message{};  ///< keys of the string tables, as the labels are
  Record messageOptions{};
  std::vector<Action> actions{};  ///< a button each
  Callback<> cancel{};            ///< the system has closed it
};

/// Shows an alert of the system and runs what belongs to the answer.
void showFeedbackDialogue(const FeedbackDialogue& dialogue);

/// Shows one that is described in data: its texts, and the `actions` with their labels, among which `cancel` may stand.
struct FeedbackAction : ActionModule {
  bool run(const Record& params) override;
};
