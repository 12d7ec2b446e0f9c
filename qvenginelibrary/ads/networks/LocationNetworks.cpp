#include "LocationNetworks.h"

#include "QVBackKeyListeners.h"
#include "QVString.h"

// --- an interstitial for each screen ---------------------------------------------------------------------------------

void LocationNetwork::registerLocationCallback() {
  plugIn.call("registerInterstitialLoadedCallback", Callable([this](bool isLoaded, const Value& location) {
                const auto asked = screens.find(location.get(""));
                interstitials.report(isLoaded, asked == screens.end() ? location.get("") : asked->second);
              }));
}

void LocationNetwork::prepareInterstitial(const std::string& screen, Answer answer) {
  std::function<void()> load;
  if (plugIn) {
    load = [this, screen] {
      const std::string location = locationOf(screen);
      screens[location] = screen;
      plugIn.call("cacheInterstitial", location);
    };
  }
  interstitials.prepare(screen, std::move(answer), load);
}

void LocationNetwork::displayInterstitial(const Ref<PreparedAd>& ad, const std::string&) {
  if (!plugIn || !ad || !interstitials.find(ad->screen)) return;
  willCover();
  plugIn.call("showInterstitial", locationOf(ad->screen));
  interstitials.remove(ad->screen);
}

bool LocationNetwork::validateCache(const Ref<PreparedAd>& ad) {
  if (!plugIn || !ad || plugIn.call("hasInterstitialReady", locationOf(ad->screen)).holds()) return true;
  interstitials.remove(ad->screen);
  return false;
}

// --- Playhaven -------------------------------------------------------------------------------------------------------

void Playhaven::checkParams(const Record& networkParams) {
  check(networkParams["appToken"].holds() && networkParams["appSecret"].holds(),
        "QVPlayhaven - missing appToken or appSecret");
}

void Playhaven::initPlugIn(const Record& networkParams) {
  plugIn.call("init", networkParams["appToken"], networkParams["appSecret"]);
  registerLocationCallback();
}

std::string Playhaven::locationOf(const std::string& screen) const { return lowerCase(screen); }

// --- Chartboost ------------------------------------------------------------------------------------------------------

void Chartboost::init(const Record& networkParams, const AdListener& listener) {
  if (plugIn && listener.kind == AdKind::kMoreGames) {
    plugIn.call("registerMoreGamesClosedCallback", Callable([this] { moreGamesClosed(); }));
    plugIn.call("registerMoreGamesFailCallback", Callable([this] { moreGamesFailed(); }));
  }
  LocationNetwork::init(networkParams, listener);
}

void Chartboost::checkParams(const Record& networkParams) {
  check(networkParams["appId"].holds() && networkParams["appSignature"].holds(), "QVChartboost - missing app info");
}

void Chartboost::initPlugIn(const Record& networkParams) {
  plugIn.call("init", networkParams["appId"], networkParams["appSignature"]);
  registerVideoCallbacks();
  registerLocationCallback();
  registerIncentivizedCallbacks();
}

void Chartboost::willCover() {
  if (std::exchange(isBackKeyAdded, true)) return;
  QVBackKeyListeners->insertBackKeyListener(*this, [this] { plugIn.call("backKeyPressed"); });
}

void Chartboost::didUncover() {
  if (std::exchange(isBackKeyAdded, false)) QVBackKeyListeners->removeBackKeyListener(*this);
}

void Chartboost::showMoreGames() {
  if (!plugIn) return;
  willCover();
  reportMoreGamesFailed = true;
  plugIn.call("showMoreGames");
}

void Chartboost::moreGamesClosed() {
  didUncover();
  listenerFor(AdKind::kMoreGames).onClose();
}

void Chartboost::moreGamesFailed() {
  if (!std::exchange(reportMoreGamesFailed, false)) return;
  didUncover();
  listenerFor(AdKind::kMoreGames).onFail();
}
