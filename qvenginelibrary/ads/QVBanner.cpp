#include "QVBanner.h"

#include "AdConstants.h"
#include "Console.h"
#include "QVMath.h"
#include "QVNetworkLoader.h"

namespace {

constexpr char kScreen[] = "BannerScreen";
constexpr char kDebugNetwork[] = "dummyBanner";

// Milliseconds.
constexpr double kBannerLoadTimeoutTime = 15000;
constexpr double kFailureDelay = 1;

}  // namespace

std::vector<std::string> Banners::getAvailableNetworks() const {
  return {"mopub", "mmedia", "smaato", "amazon", "inmobi", "adx-1", "adx-2", "startapp", kDebugNetwork, "vmax"};
}

// --- what the ads document says --------------------------------------------------------------------------------------

void Banners::setDebugMode(bool enabled) {
  debugMode = false;
  if (enabled) {
    addNetwork(placeholderEntry(kDebugNetwork, AdKind::kBanner));
  }
  debugMode = enabled;
}

void Banners::addNetwork(const NetworkEntry& entry) {
  if (debugMode) return;
  const auto network = QVNetworkLoader->prepare(entry, {.kind = AdKind::kBanner, .onBlockUI = [this] { blockUI(); }});
  if (network) loadedNetworks[entry.name] = network;
}

/// Nothing when it isn't loaded.
Ref<AdNetwork> Banners::findNetwork(const std::string& name) const {
  const auto found = loadedNetworks.find(name);
  return found == loadedNetworks.end() ? nullptr : found->second;
}

double Banners::fieldOf(const AdNetwork& network, std::optional<double> NetworkConfiguration::*field) const {
  return network.getConfigurationField(AdKind::kBanner, kScreen, field).value_or(0);
}

// --- showing a banner ------------------------------------------------------------------------------------------------

/// Empty when none may be drawn.
std::string Banners::fetchRandomNetwork() const {
  struct Chance {
    std::string number;
    double freq;
  };
  std::vector<Chance> chances;
  for (const auto& [name, network] : loadedNetworks) {
    chances.push_back({name, fieldOf(*network, &NetworkConfiguration::weight)});
  }
  std::erase_if(chances, [](const Chance& chance) { return chance.freq <= 0; });
  return drawNumberFromDistribution(chances).value_or("");
}

void Banners::showBanner(const std::optional<std::string>& networkName) {
  const std::string asked = networkName ? *networkName : fetchRandomNetwork();
  if (load) {
    nextRequest = asked;
    return;
  }
  currentNetwork = debugMode ? kDebugNetwork : asked;
  const Ref<AdNetwork> network = findNetwork(currentNetwork);
  if (!network) {
    app().console.print("QVAds :: Warning : Trying to display banner from unavailable network or no network enabled");
    return;
  }
  load = Load{network};
  hasActiveBanner = true;
  startTimer("timeout", kBannerLoadTimeoutTime, [this, network] { bannerLoaded(network, false); });
  network->showBanner(place, [this, shown = Weak<AdNetwork>(network)](bool isLoaded) {
    if (const auto reporting = shown.lock()) bannerLoaded(reporting, isLoaded);
  });
}

void Banners::bannerLoaded(const Ref<AdNetwork>& network, bool isLoaded) {
  const bool isAwaited = load && load->network == network;
  if (isAwaited) stopTimer("timeout");
  if (!isLoaded) return startTimer(kFailureDelay, [this, network] { bannerFailed(network); });

  usedBackfill.clear();
  if (!isAwaited) {
    app().console.print("QVBanner :: Warning :: Somehow reached an unreachable state (late response)");
  }
  const bool isWanted = hasActiveBanner && network == findNetwork(currentNetwork);
  if (!isWanted) network->hideBanner();
  if (!isAwaited) return;

  load.reset();
  if (!isWanted) {
    const auto request = std::exchange(nextRequest, {});
    if (request) showBanner(request);
  } else if (settings.cyclingPeriod > 0) {
    const auto change = [this] {
      hideBanner();
      showBanner();
    };
    startTimer("cycle", settings.cyclingPeriod * 1000, change, false);
  }
}

void Banners::bannerFailed(const Ref<AdNetwork>& network) {
  const bool isAwaited = load && load->network == network;
  if (!isAwaited && network != findNetwork(currentNetwork)) return;

  const auto request = std::exchange(nextRequest, {});
  const bool needsOther = isAwaited && !load->isCanceled;
  hideBanner();
  if (!isAwaited) return;
  load.reset();
  if (request) {
    showBanner(request);
  } else if (needsOther) {
    displayBackFillNetwork();
  }
}

void Banners::displayBackFillNetwork() {
  const std::string* next = nullptr;
  double lowest = 0;
  for (const auto& [name, network] : loadedNetworks) {
    const double priority = fieldOf(*network, &NetworkConfiguration::backfillPriority);
    if (name == currentNetwork || usedBackfill.contains(name) || priority <= 0) continue;
    if (next && priority >= lowest) continue;
    next = &name;
    lowest = priority;
  }
  if (!next) return usedBackfill.clear();
  usedBackfill.insert(*next);
  showBanner(*next);
}

void Banners::hideBanner() {
  if (load) load->isCanceled = true;
  stopTimer("cycle");
  const Ref<AdNetwork> current = findNetwork(currentNetwork);
  if (std::exchange(hasActiveBanner, false) && current) current->hideBanner();
  nextRequest.reset();
}

/// The player has tapped the banner, and it takes the whole screen. The next one that loads begins to cycle again.
void Banners::blockUI() {
  stopTimer("cycle");
  QVNotification->notify(kQVWillBlockUI);
}
