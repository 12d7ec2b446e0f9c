#include "PlugInNetwork.h"

#include "QVNotification.h"
#include "QVUtil.h"

// --- LoadedAds -------------------------------------------------------------------------------------------------------

void LoadedAds::prepare(const std::string& screen, AdNetwork::Answer answer, const std::function<void()>& load) {
  if (const auto ad = find(screen)) return answer(ad);
  ask(std::move(answer), load);
}

void LoadedAds::ask(AdNetwork::Answer answer, const std::function<void()>& load) {
  if (!load) return answer(nullptr);
  lastAnswer = std::move(answer);
  load();
}

void LoadedAds::report(bool isLoaded, const std::string& screen) {
  const Ref<PreparedAd> ad = isLoaded ? make<PreparedAd>(screen) : nullptr;
  if (ad) ads[screen] = ad;
  safeCall([answer = lastAnswer, &ad] { answer(ad); });
}

Ref<PreparedAd> LoadedAds::find(const std::string& screen) const {
  const auto found = ads.find(screen);
  return found == ads.end() ? nullptr : found->second;
}

// --- getting started -------------------------------------------------------------------------------------------------

/// Each kind that the network serves calls this, but the plug-in is started only once.
void PlugInNetwork::init(const Record& networkParams, const AdListener& listener) {
  listeners[static_cast<std::size_t>(listener.kind)] = listener;
  if (plugIn && listener.kind == AdKind::kBanner) {
    plugIn.call("registerBlockInterface", Callable([this] { listenerFor(AdKind::kBanner).onBlockUI(); }));
  }
  if (plugIn && listener.kind == AdKind::kInterstitial) {
    plugIn.call("registerInterstitialClosedCallback", Callable([this] { interstitialClosed(); }));
  }
  if (isInited) return;
  checkParams(networkParams);
  if (!plugIn) return;
  initPlugIn(networkParams);
  isInited = true;
}

void PlugInNetwork::registerVideoCallbacks() {
  plugIn.call("registerVideoCallbacks", Callable([] { QVNotification->notify(kQVAdsWillStartVideo); }),
              Callable([] { QVNotification->notify(kQVAdsDidStopVideo); }));
}

void PlugInNetwork::registerInterstitialCallback() {
  plugIn.call("registerInterstitialLoadedCallback",
              Callable([this](bool isLoaded) { interstitials.report(isLoaded); }));
}

void PlugInNetwork::registerIncentivizedCallbacks() {
  plugIn.call("registerIncentivizedInterstitialLoadedCallback",
              Callable([this](bool isLoaded) { videos.report(isLoaded); }));
  plugIn.call("registerIncentivizedInterstitialClosedCallback",
              Callable([this](bool giveReward) { videoClosed(giveReward); }));
}

// --- what covers the screen ------------------------------------------------------------------------------------------

void PlugInNetwork::interstitialClosed() {
  didUncover();
  listenerFor(AdKind::kInterstitial).onClose();
}

void PlugInNetwork::videoClosed(bool giveReward) {
  didUncover();
  const Callback<bool> onClose = onVideoClosed;  // it may ask for the next video
  onClose(giveReward);
}

// --- interstitials ---------------------------------------------------------------------------------------------------

void PlugInNetwork::prepareInterstitial(const std::string&, Answer answer) {
  interstitials.prepare({}, std::move(answer), servesInterstitials() ? loader("cacheInterstitial") : nullptr);
}

void PlugInNetwork::displayInterstitial(const Ref<PreparedAd>& ad, const std::string&) {
  if (!plugIn || !ad || ad != interstitials.find()) return;
  willCover();
  plugIn.call("showInterstitial");
  interstitials.remove();
}

bool PlugInNetwork::validateCache(const Ref<PreparedAd>& ad) {
  if (!plugIn || !ad || plugIn.call("hasInterstitialReady").holds()) return true;
  interstitials.remove();
  return false;
}

// --- videos for a reward ---------------------------------------------------------------------------------------------

void PlugInNetwork::prepareIncentivizedInterstitial(Answer answer) {
  videos.prepare({}, std::move(answer), loader("cacheIncentivizedInterstitial"));
}

void PlugInNetwork::showIncentivizedInterstitial(const Ref<PreparedAd>& video, Callback<bool> onClose) {
  if (!plugIn || !video || video != videos.find()) return;
  videos.remove();
  onVideoClosed = std::move(onClose);
  willCover();
  plugIn.call("showIncentivizedInterstitial");
}
