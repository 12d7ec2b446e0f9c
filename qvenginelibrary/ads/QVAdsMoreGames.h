#pragma once

#include <map>
#include <string>
#include <vector>

#include "AdsDocument.h"
#include "Handle.h"
#include "QVTimer.h"

/// Shows the page of a network with more games. `kMoreGamesClosedNotification` tells when it is gone.
class MoreGamesPages : public Counted, public TimerControls {
 public:
  // --- what the ads document says ---
  void setConfiguration(const MoreGamesSettings& settings);
  void addNetwork(const NetworkEntry& entry);

  bool hasMoreGamesNetwork() const { return !usableNetworks().empty(); }
  void showMoreGames();

  std::vector<std::string> getAvailableNetworks() const { return {"chartboost"}; }

 private:
  struct Chance {
    Ref<AdNetwork> number;
    double freq;
  };
  std::vector<Chance> usableNetworks() const;

  std::map<std::string, Ref<AdNetwork>> loadedNetworks;
};

inline constexpr Handle<MoreGamesPages> QVAdsMoreGames{"qvenginelibrary.QVAds.QVAdsMoreGames"};
