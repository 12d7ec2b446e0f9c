#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

/// How and when the player is asked to rate the game.
struct QVRatingConfig {
  std::string title{}, message{};
  std::string rateButton{}, rateLaterButton{}, rateCancelButton{};
  std::map<std::string, std::set<int>> customEvents{};  ///< it is asked when one of them brings one of its numbers
  std::optional<int> daysToPrompt{}, usesToPrompt{};    ///< or after so many days or uses
};
