#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

// What the game tells services that a build may lack.

/// For the social network.
struct QVFBConfig {
  /// In its texts, %{device_name} and %{store_name} stand for the machine and the store of the player.
  struct Post {
    std::string name{}, caption{}, link{}, description{};
  };

  std::string appId{};  ///< the application there; empty is none
  Post shareInfo{};     ///< what a player shares
};

/// For the page that shows the maker's other games.
struct QVMoreGamesConfig {
  std::string url{};
};

/// For the question whether the player would rate the game.
struct QVRatingConfig {
  std::string title{}, message{};
  std::string rateButton{}, rateLaterButton{}, rateCancelButton{};
  std::map<std::string, std::set<int>> customEvents{};  ///< it is asked when one of them brings one of its numbers
  std::optional<int> daysToPrompt{}, usesToPrompt{};    ///< or after so many days or uses
};
