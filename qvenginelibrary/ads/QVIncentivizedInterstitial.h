#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "AdsDocument.h"
#include "Handle.h"
#include "QVNetworkOrdering.h"
#include "QVTimer.h"

/// Keeps a video ready that players watch for a reward, and plays it.
class IncentivizedInterstitials : public Counted, public TimerControls {
 public:
  // --- what the ads document says, in this order ---
  /// From now on only the dummy network is used.
  void setDebugMode(bool enabled);
  void setConfiguration();
  void addNetwork(const NetworkEntry& entry);
  /// All networks are known: the first video is got ready.
  void setup();

  /// Asking makes sure that there will be one.
  bool hasOfferAvailable() { return ordering && hasAdReady(); }
  /// The callback hears whether the player has earned the reward; again, if the network tells only later that it is so.
  /// It is not called when no video is ready: ask first.
  void showIncentivizedInterstitial(Callback<bool> onClose);
  bool isOnScreen() const { return videoOnScreen; }

  std::vector<std::string> getAvailableNetworks() const;

 private:
  void fillCache();
  void take(const Ref<PreparedAd>& video);
  bool removeFromCache(const Ref<PreparedAd>& video);
  Ref<PreparedAd> hasAdReady();
  void displayAdObject(const Ref<PreparedAd>& video, Callback<bool> onClose);

  std::map<std::string, Ref<AdNetwork>> loadedNetworks;
  std::optional<QVNetworkOrdering> ordering;  // absent until `setup`
  std::vector<Ref<PreparedAd>> adObjectCache;
  bool loadingInProgress = false;
  bool videoOnScreen = false;
  bool debugMode = false;
};

inline constexpr Handle<IncentivizedInterstitials> QVIncentivizedInterstitial{
    "qvenginelibrary.QVAds.QVIncentivizedInterstitial"};
