#include "VideoNetworks.h"

#include "Format.h"
#include "QVBuildSettingsInfo.h"
#include "QVConfigSelectorByStore.h"
#include "QVNotification.h"
#include "QVTimer.h"
#include "QVUtil.h"

namespace {
constexpr double kRefusalTime = 10;
}

// --- AppLovin --------------------------------------------------------------------------------------------------------

void AppLovin::initPlugIn(const Record&) {
  plugIn.call("init");
  registerCallbacks();
}

void AppLovin::registerCallbacks() {
  registerVideoCallbacks();
  registerInterstitialCallback();
  registerIncentivizedCallbacks();
}

// --- AdColony --------------------------------------------------------------------------------------------------------

void Adcolony::initPlugIn(const Record& networkParams) {
  const auto store = QVConfigSelectorByStore->getCurrentStore();
  plugIn.call("init", formatText("version:%s,store:%s", QVBuildSettingsInfo->version, store ? nameOf(*store) : "nil"),
              networkParams["appId"], networkParams["interstitialZoneID"], networkParams["rewardedZoneID"]);
  registerCallbacks();
}

// Whoever asked last hears of the advert that is there already, and this asker of the next one.

void Adcolony::prepareInterstitial(const std::string& screen, Answer answer) {
  const bool isUntold = !interstitials.find() && plugIn.call("hasInterstitialReady").holds();
  if (!isUntold) return PlugInNetwork::prepareInterstitial(screen, std::move(answer));
  interstitials.report(true);
  interstitials.ask(std::move(answer), loader("cacheInterstitial"));
}

void Adcolony::prepareIncentivizedInterstitial(Answer answer) {
  const bool isUntold = !videos.find() && plugIn.call("hasIncentivizedInterstitialReady").holds();
  if (!isUntold) return PlugInNetwork::prepareIncentivizedInterstitial(std::move(answer));
  videos.report(true);
  videos.ask(std::move(answer), loader("cacheIncentivizedInterstitial"));
}

// --- Vungle ----------------------------------------------------------------------------------------------------------

void Vungle::checkParams(const Record& networkParams) {
  check(networkParams["appId"].holds(), "QVVungle - missing app info");
}

void Vungle::initPlugIn(const Record& networkParams) {
  const auto invalidated = [this] { useVideo(); };
  plugIn.call("init", networkParams["appId"]);
  registerVideoCallbacks();
  plugIn.call("registerInterstitialInvalidatedCallback", Callable(invalidated));
  plugIn.call("registerIncentivizedInterstitialClosedCallback",
              Callable([this](bool giveReward) { videoClosed(giveReward); }));
  plugIn.call("registerIncentivizedInterstitialInvalidatedCallback", Callable(invalidated));
}

Ref<PreparedAd> Vungle::currentVideo() {
  if (!videoStorage && plugIn.call("hasInterstitialReady").holds()) videoStorage = make<PreparedAd>();
  return videoStorage;
}

void Vungle::prepareInterstitial(const std::string&, Answer answer) {
  delayedCall(
      0, [video = currentVideo(), answer] { answer(video); }, false);
}
void Vungle::prepareIncentivizedInterstitial(Answer answer) { prepareInterstitial({}, std::move(answer)); }

void Vungle::useVideo(std::optional<AdKind> user) {
  const Ref<PreparedAd> video = std::exchange(videoStorage, nullptr);
  if (!video) return;
  for (const AdKind kind : {AdKind::kInterstitial, AdKind::kIncentivizedInterstitial}) {
    if (kind != user) listenerFor(kind).onInvalidate(video);
  }
}

void Vungle::displayInterstitial(const Ref<PreparedAd>& ad, const std::string& screen) {
  if (!canShow(ad)) {  // nobody is to wait for its end
    safeCall([this] { listenerFor(AdKind::kInterstitial).onClose(); });
    return;
  }
  plugIn.call("showInterstitial", screen);
  useVideo(AdKind::kInterstitial);
}

bool Vungle::validateCache(const Ref<PreparedAd>&) {
  if (!plugIn || !videoStorage || plugIn.call("hasInterstitialReady").holds()) return true;
  videoStorage = nullptr;
  return false;
}

void Vungle::showIncentivizedInterstitial(const Ref<PreparedAd>& video, Callback<bool> onClose) {
  if (!canShow(video)) {
    delayedCall(kRefusalTime, [onClose] { onClose(false); });
    return;
  }
  onVideoClosed = std::move(onClose);
  QVNotification->notify(kQVWillBlockUI);
  plugIn.call("showIncentivizedInterstitial");
  useVideo(AdKind::kIncentivizedInterstitial);
}
