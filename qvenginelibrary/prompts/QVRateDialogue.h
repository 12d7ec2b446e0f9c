#pragma once

#include "ActionModule.h"
#include "QVContentRating.h"

class QVContentStack;

struct QVRateDialogueParams {
  Ref<QVContentStack> contentStack{};  ///< absent is one of its own
  std::map<std::string, std::string> rateAlert{};
  std::optional<ContentStylesheet> stylesheet{};
  /// Shown when the game can't be rated, with keys of the string tables; nothing is shown without a title.
  struct ErrorAlert {
    std::string title{}, message{}, button = "Close";
  } errorAlert{};
};

/// Asks whether to rate the game, or tells that it can't be done.
class RateDialogue : public ActionModule {
 public:
  using Params = QVRateDialogueParams;
  /// Answers whether the game can be rated.
  bool show(const Params& params = {});
  bool run(const Record& params) override;

  Ref<QVContentStack> contentStack;  ///< made at the first need
};

inline constexpr Handle<RateDialogue> QVRateDialogue{"qvenginelibrary.QVRateDialogue"};
