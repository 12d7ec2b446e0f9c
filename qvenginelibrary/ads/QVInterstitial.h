#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "AdsDocument.h"
#include "Handle.h"
#include "QVNetworkOrdering.h"
#include "QVTimer.h"

/// Keeps full-screen adverts ready for the screens of the game, and shows one when a screen asks. A screen that the ads
/// document doesn't know is served like "defaultScreen".
class Interstitials : public Counted, public TimerControls {
 public:
  Interstitials();

  // --- what the ads document says, in this order ---
  /// From now on only the dummy network is used.
  void setDebugMode(bool enabled);
  void setConfiguration(const InterstitialSettings& wanted) { settings = wanted; }
  void addNetwork(const NetworkEntry& entry);
  /// Begins to load adverts, too.
  void addScreensInfo(const ScreenEntries& entries);

  /// Whether an advert shows now, or will as soon as one is ready.
  bool showInterstitial(const std::string& screen);
  /// Whoever still waits for an advert gets none.
  void ignorePendingInterstitial();
  /// Nothing when there is none.
  Ref<PreparedAd> hasInterstitialReady(const std::string& screen);
  bool isOnScreen() const { return interstitialOnScreen; }

  std::vector<std::string> getAvailableNetworks() const;
  void printDebugInformation() const;

 private:
  using AdList = std::vector<Ref<PreparedAd>>;
  struct Screen {
    QVNetworkOrdering ordering;
    double probability;
    double cutOffTimer;
    bool canDisplayInterstitial = false;  ///< it has asked, and nobody said since to ignore that
    std::optional<AdList> cache{};        ///< absent until the screen is to have adverts
  };
  struct Waiting {
    std::string screen;
    Callback<bool> onCached;
  };

  void configureScreen(const std::string& screen, const ScreenEntry& entry);
  /// The name under which a screen is served.
  std::string servedAs(const std::string& screen) const;
  Ref<PreparedAd> readyAd(Screen& screen) const;

  void queueScreen(const std::string& screen, Callback<bool> onCached = {});
  void queueAllEmptyScreens();
  void runQueue();
  void cacheScreen(const std::string& screen, Callback<bool> onAnswer);
  void endCaching(bool isCached);
  void store(const Ref<PreparedAd>& ad);
  void removeFromCaches(const PreparedAd& ad);

  bool displayScreen(const std::string& screen);
  void displayInterstitialObject(const Ref<PreparedAd>& ad, const std::string& screen);
  void didClose();
  void invalidateAndCache(const Ref<PreparedAd>& ad);

  void followSystem(const SystemEvent& event);
  void validateCaches();

  InterstitialSettings settings;
  bool debugMode = false;
  Record interstitialInfo;  // of all requests since the installation
  double lastTimeShown;     // seconds on the program's clock
  double suspendTime;       // seconds of the calendar
  bool interstitialOnScreen = false;

  std::map<std::string, Ref<AdNetwork>> loadedNetworks;
  std::map<std::string, Screen> screens;
  std::deque<Waiting> cacheQueue;  // the first one is being loaded while `isCaching`
  bool isCaching = false;
};

inline constexpr Handle<Interstitials> QVInterstitial{"qvenginelibrary.QVAds.QVInterstitial"};
