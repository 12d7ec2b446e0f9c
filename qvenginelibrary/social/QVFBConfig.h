#pragma once

#include <optional>
#include <string>

#include "Handle.h"

/// What the game tells the social network's client.
struct QVFBConfig {
  /// What a player shares. The texts are keys of the string tables; in them, %{device_name} and %{store_name} stand for
  /// the machine and the store of the player.
  struct Post {
    std::string name{}, caption{}, link{}, description{};
    Record captionOptions{}, descriptionOptions{};  ///< further places to fill
    Record further{};                               ///< what else the network's dialogue takes
  };

  std::string appId{};                  ///< the application there; empty is none
  std::string appToken{};               ///< its own token, for older clients; never shown
  std::optional<double> timeoutTime{};  ///< how long an answer may take, in milliseconds; absent is the client's choice
  bool dontReconnectOnStart = false;
  std::string graphAddress{};  ///< where the network's long answers go on; without it they end with a page
  std::string makersPageId{}, makersPage{};  ///< the maker's page, for the network's own app and for browsers
  Post shareInfo{};
};

/// Counts where the game has no `QVFBConfig` among its configurations.
inline constexpr Handle<QVFBConfig> configQVFB{"configQVFB"};

QVFBConfig socialNetworkConfiguration();
