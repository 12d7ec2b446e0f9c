#include "Leadbolt.h"

#include "QVBackKeyListeners.h"
#include "QVTimer.h"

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
  interstitials.remove();
  displayInterstitialCalled = true;
  cover([this] { interstitialClosed(); });
  plugIn.call("loadModule", kModule);
}

void Leadbolt::follow(const std::string& phase) {
  if (phase == "moduleCached") {
    interstitials.report(true);
  } else if (phase == "moduleLoaded") {
    displayInterstitialCalled = false;
    cover([this] { interstitialClosed(); });  // anew: it may have taken long to come
    QVBackKeyListeners->setLocked(*this, true);
  } else if (phase == "moduleClosed") {
    interstitialClosed();
  } else if (phase == "moduleFailed") {
    if (!displayInterstitialCalled) return interstitials.report(false);
    interstitialClosed();  // nobody is to wait for its end
  }
}

void Leadbolt::didUncover() {
  displayInterstitialCalled = false;
  delayedCall(kBackKeyDelay, [this] { QVBackKeyListeners->setLocked(*this, false); });
}
