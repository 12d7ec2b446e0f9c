#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "AdsDocument.h"
#include "Handle.h"
#include "QVTimer.h"

/// Shows one banner at a time, and another one after a while. When a network has none, the next is asked. While a load
/// is under way, a further request waits for its end.
class Banners : public Counted, public TimerControls {
 public:
  // --- what the ads document says, in this order ---
  /// From now on only the dummy network is used.
  void setDebugMode(bool enabled);
  void setConfiguration(const BannerSettings& wanted) { settings = wanted; }
  void addNetwork(const NetworkEntry& entry);

  /// Of the network, or of one that is drawn by weight.
  void showBanner(const std::optional<std::string>& networkName = {});
  void hideBanner();
  // Both count from the next banner on.
  void setBannerPosition(double x, double y) { place.x = x, place.y = y; }
  void setAnchorPoint(const AnchorPoint& anchorPoint) { place.anchorPoint = anchorPoint; }

  std::vector<std::string> getAvailableNetworks() const;

 private:
  Ref<AdNetwork> findNetwork(const std::string& name) const;
  std::string fetchRandomNetwork() const;
  void bannerLoaded(const Ref<AdNetwork>& network, bool isLoaded);
  void bannerFailed(const Ref<AdNetwork>& network);
  void displayBackFillNetwork();
  void blockUI();
  double fieldOf(const AdNetwork& network, std::optional<double> NetworkConfiguration::*field) const;

  /// A network that has not said yet whether its banner shows.
  struct Load {
    Ref<AdNetwork> network;
    bool isCanceled = false;  ///< the banner was hidden meanwhile
  };

  BannerSettings settings;
  BannerPlace place;
  std::map<std::string, Ref<AdNetwork>> loadedNetworks;
  std::optional<Load> load;
  std::optional<std::string> nextRequest;  // waits for the end of the load
  std::set<std::string> usedBackfill;      // asked since the last banner that showed
  std::string currentNetwork;              // the one asked last
  bool hasActiveBanner = false;
  bool debugMode = false;
};

inline constexpr Handle<Banners> QVBanner{"qvenginelibrary.QVAds.QVBanner"};
