#include "Leadbolt.h"

#include "QVBackKeyListeners.h"
#include "QVTimer.h"
#include "QVUtil.h"

namespace {

constexpr char kModule[] = "inapp";  // what its adverts are called
constexpr double kBackKeyDelay = 5;  // the key that closed the advert is not to reach the game

}  // namespace

void Leadbolt::initPlugIn(const Record& networkParams) {
  plugIn.call("startSession", networkParams["apiKey"]);
  const Callable listener([this](const Value& event) { follow(event["phase"].get("")); });
  plugIn.call("init", Record{{"listener", listener}});
}

void Leadbolt::prepareInterstitial(const std::string&, Answer answer) {
  std::function<void()> load;
  if (plugIn) load = [this] { plugIn.call("loadModuleToCache", kModule); };
  interstitials.prepare({}, std::move(answer), load);
}

void Leadbolt::displayInterstitial(const Ref<PreparedAd>& ad, const std::string&) {
  if (!plugIn || !ad || ad != interstitials.find()) return;
  displayInterstitialCalled = true;
  plugIn.call("loadModule", kModule);
  interstitials.remove();
}

void Leadbolt::follow(const std::string& phase) {
  if (phase == "moduleCached") {
    interstitials.report(true);
  } else if (phase == "moduleLoaded") {
    displayInterstitialCalled = false;
    QVBackKeyListeners->setLocked(*this, true);
  } else if (phase == "moduleClosed") {
    delayedCall(kBackKeyDelay, [this] { QVBackKeyListeners->setLocked(*this, false); });
    tellClosed();
  } else if (phase == "moduleFailed") {
    if (!std::exchange(displayInterstitialCalled, false)) return interstitials.report(false);
    tellClosed();  // nobody is to wait for its end
  }
}

void Leadbolt::tellClosed() {
  safeCall([this] { listenerFor(AdKind::kInterstitial).onClose(); });
}
