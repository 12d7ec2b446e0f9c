#pragma once

#include <functional>
#include <map>
#include <string>

#include "QVInteraction.h"

/// Functions for the criteria of rules, by the names that data give them.
struct InteractionActions {
  std::map<std::string, decltype(InteractionCriterion::update)> update{};
  std::map<std::string, decltype(InteractionCriterion::condition)> condition{};
  std::map<std::string, decltype(InteractionCriterion::reset)> reset{};
  std::map<std::string, decltype(InteractionConfig::afterAction)> afterAction{};
};

/// | update        | notes                                                                       |
/// |---------------|-----------------------------------------------------------------------------|
/// | `incremental` | how often it happened                                                       |
/// | `flag`        | that it happened; false when the notification says so                       |
/// | `flagVersion` | the same for each version of the game                                       |
/// | `value`       | what the notification carried                                               |
/// | `timestamp`   | when it happened                                                            |
///
/// The conditions `equals`, `greater` (at least), `multiple`, `flag`, `flagVersion`, `flagOnCurrentVersion`,
/// `timeDiffInDays` and `timeDiffInSeconds` (so long ago at least, or never) compare that with the target.
/// `versionUpdate` holds until `updateVersion`, which runs after an action, has seen this version.
struct CommonInteractionActions : InteractionActions {
  CommonInteractionActions();
};

inline constexpr Handle<CommonInteractionActions> QVInteractionCommonActions{
    "qvenginelibrary.QVInteraction.QVInteractionCommonActions"};
