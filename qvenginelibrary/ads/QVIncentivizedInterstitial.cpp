#include "QVIncentivizedInterstitial.h"

#include <algorithm>

#include "AdConstants.h"
#include "AdSearch.h"
#include "Console.h"
#include "QVInterstitial.h"
#include "QVNetworkLoader.h"

namespace {

constexpr char kScreen[] = "IncentivizedScreen";
constexpr char kDebugNetwork[] = "dummyIncentivizedInterstitial";

// Milliseconds. Videos are large: they have more time than other adverts.
constexpr double kTimeToTryNext = 30000;
constexpr double kPrepareTimeLimit = 240000;
constexpr double kTimeToAutocancelVideoOnScreen = 60000;
constexpr double kRefusalTime = 10;

}  // namespace

std::vector<std::string> IncentivizedInterstitials::getAvailableNetworks() const {
  return {kDebugNetwork, "vungle", "applovin", "chartboost", "adcolony"};
}

// --- what the ads document says --------------------------------------------------------------------------------------

void IncentivizedInterstitials::setDebugMode(bool enabled) {
  if (enabled && !loadedNetworks.contains(kDebugNetwork)) {
    addNetwork(placeholderEntry(kDebugNetwork, AdKind::kIncentivizedInterstitial));
  }
  debugMode = enabled;
}

void IncentivizedInterstitials::setConfiguration() { app().console.print("Nothing for now"); }

void IncentivizedInterstitials::addNetwork(const NetworkEntry& entry) {
  if (debugMode && entry.name != kDebugNetwork) return;
  const auto network = QVNetworkLoader->prepare(
      entry, {.kind = AdKind::kIncentivizedInterstitial, .onInvalidate = [this](const Ref<PreparedAd>& video) {
                if (removeFromCache(video)) fillCache();
              }});
  if (network) loadedNetworks[entry.name] = network;
}

void IncentivizedInterstitials::setup() {
  AdNetworks networks;
  for (const auto& [name, network] : loadedNetworks) {
    if (std::ranges::count(networks, network) == 0) networks.push_back(network);
  }
  ordering.emplace(AdKind::kIncentivizedInterstitial, kScreen, std::move(networks));
  fillCache();
}

// --- getting a video ready -------------------------------------------------------------------------------------------

void IncentivizedInterstitials::fillCache() {
  if (loadingInProgress || videoOnScreen) return;
  const AdNetworks& networks = ordering->generateNewOrderedNetworkList();
  if (networks.empty()) return warnOfAds("No networks configured for incentivizedInterstitial");
  loadingInProgress = true;
  const auto search = make<AdSearch>(AdSearch::Params{
      .networks = networks,
      .timeToTryNext = kTimeToTryNext,
      .prepareTimeLimit = kPrepareTimeLimit,
      .prepare = [](AdNetwork& network,
                    AdNetwork::Answer answer) { network.prepareIncentivizedInterstitial(std::move(answer)); },
      .onResult = [this](const Ref<PreparedAd>& video, bool) { take(video); }});
  search->askNext();
}

void IncentivizedInterstitials::take(const Ref<PreparedAd>& video) {
  loadingInProgress = false;
  if (!video) return;
  if (std::ranges::count(adObjectCache, video) == 0) adObjectCache.push_back(video);
  QVNotification->notify(kQVAdsIncentivizedInterstitialLoaded);
}

/// Answers whether it was there.
bool IncentivizedInterstitials::removeFromCache(const Ref<PreparedAd>& video) {
  if (std::erase(adObjectCache, video) == 0) return false;
  if (adObjectCache.empty()) QVNotification->notify(kQVAdsIncentivizedInterstitialUnavailable);
  return true;
}

Ref<PreparedAd> IncentivizedInterstitials::hasAdReady() {
  for (const Ref<AdNetwork>& network : ordering->getOrderedNetworkList()) {
    const auto ready =
        std::ranges::find(adObjectCache, network.get(), [](const auto& ad) { return ad->network.get(); });
    if (ready != adObjectCache.end()) return *ready;
  }
  fillCache();
  return nullptr;
}

// --- playing it ------------------------------------------------------------------------------------------------------

void IncentivizedInterstitials::showIncentivizedInterstitial(Callback<bool> onClose) {
  const auto refuse = [&](const char* reason) {
    warnOfAds(reason);
    startTimer(kRefusalTime, [onClose] { onClose(false); });
  };
  if (videoOnScreen) return refuse("Incentivized interstitial currently on screen, ignoring call");
  if (QVInterstitial->isOnScreen()) return refuse("Interstitial currently on screen, ignoring call");
  if (!ordering) return warnOfAds("Incentivzed interstitial not configured, ignoring call");
  if (const auto video = hasAdReady()) displayAdObject(video, std::move(onClose));
}

void IncentivizedInterstitials::displayAdObject(const Ref<PreparedAd>& video, Callback<bool> onClose) {
  QVInterstitial->ignorePendingInterstitial();
  videoOnScreen = true;
  startTimer("onScreen", kTimeToAutocancelVideoOnScreen, [this] { videoOnScreen = false; });
  removeFromCache(video);
  const auto isRewarded = std::make_shared<bool>(false);
  video->network->showIncentivizedInterstitial(video, [this, onClose, isRewarded](bool giveReward) {
    if (std::exchange(*isRewarded, *isRewarded || giveReward)) return;  // networks may report an end twice
    videoOnScreen = false;
    stopTimer("onScreen");
    startTimer(0, [this] { fillCache(); });
    onClose(giveReward);
  });
}
