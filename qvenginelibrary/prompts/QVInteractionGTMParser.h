#pragma once

#include "QVInteractionCommonActions.h"

/// Rules that the maker describes from afar.
class InteractionParser : public Counted {
 public:
  /// Each entry of `gtmMacros` is a rule, or names the remote tag that holds it. Functions go by their names: those of
  /// `actions` first, then the common ones. One that nobody knows is left out; a rule that can't be read is skipped.
  std::map<std::string, InteractionConfig> newInteractionsConfig(const Record& gtmMacros,
                                                                 const InteractionActions& actions = {}) const;
};

inline constexpr Handle<InteractionParser> QVInteractionGTMParser{
    "qvenginelibrary.QVInteraction.QVInteractionGTMParser"};
