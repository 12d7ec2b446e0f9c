#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

// What the game tells services that a build may lack.

/// For the page that shows the maker's other games.
struct QVMoreGamesConfig {
  std::string url{};
  std::string appStoreHost{}, playStoreHost{};  ///< of the stores' web pages, whose links open the stores themselves
};

/// For the question whether the player would rate the game.
struct QVRatingConfig {
  std::string title{}, message{};
  std::string rateButton{}, rateLaterButton{}, rateCancelButton{};
  std::map<std::string, std::set<int>> customEvents{};  ///< it is asked when one of them brings one of its numbers
  std::optional<int> daysToPrompt{}, usesToPrompt{};    ///< or after so many days or uses
};
