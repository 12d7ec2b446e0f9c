#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "AdNetwork.h"

/// A network that the ads document names, for one or more kinds of adverts.
struct NetworkEntry {
  std::string name{};
  bool enabled = false;
  Record networkParams{};                                   ///< for the network itself
  std::map<AdKind, NetworkConfiguration> configurations{};  ///< of the kinds that it is to serve
};

/// How interstitials are shown on one screen of the game.
struct ScreenEntry {
  struct Network {
    std::string name{};
    std::optional<NetworkConfiguration> configuration{};  ///< on this screen only
  };

  double prob = 1;                                 ///< the chance that one is shown; 0 is never
  std::optional<double> initialLoadPriority{};     ///< the lowest is loaded first; absent is last, below 0 is not yet
  bool ignoreCutOff = false;                       ///< shown however short the time since the last one
  std::optional<std::vector<Network>> networks{};  ///< absent is all that serve interstitials
};
using ScreenEntries = std::map<std::string, ScreenEntry>;

struct BannerSettings {
  double cyclingPeriod = 30;  ///< seconds until another banner takes its place; 0 is never
};
struct InterstitialSettings {
  double cutOffTimer = -1;    ///< the fewest seconds from one to the next; 0 or less is no limit
  double showAfterCalls = 0;  ///< so many requests are refused after the installation
};
struct MoreGamesSettings {
  bool cache = false;        ///< gets the page with more games ahead of time
  double delayCacheFor = 0;  ///< but not before so many milliseconds
};

/// The document that decides which networks serve which adverts, and when.
struct AdsDocument {
  bool debug = false;
  std::optional<BannerSettings> banner{};
  std::optional<InterstitialSettings> interstitial{};
  bool hasIncentivizedInterstitial = false;  ///< it has no settings of its own yet
  std::optional<MoreGamesSettings> moreGames{};
  // Both have to be there, and each network's `type`. What follows a missing one doesn't count.
  std::optional<std::vector<NetworkEntry>> networks{};
  bool hasTypes = false;
  std::optional<ScreenEntries> interstitials{};
};

/// Reads the document. Whatever is not as it should be is left out, and the console hears of it.
AdsDocument readAdsDocument(const Value& document);
