#include "QVNetworkLoader.h"

#include <algorithm>
#include <initializer_list>

#include "Console.h"
#include "Format.h"
#include "QVConfiguration.h"
#include "QVUtil.h"

NetworkEntry placeholderEntry(const std::string& name, AdKind kind) {
  return {.name = name, .enabled = true, .configurations = {{kind, {.weight = 100, .backfillPriority = 1}}}};
}

void warnOfAds(const std::string& message) { app().console.print("QVAds :: WARNING :: " + message); }

namespace {

using enum AdKind;

struct KnownNetwork {
  const char* name;
  const char* module;
  std::initializer_list<AdKind> kinds;
};
const KnownNetwork kNetworks[] = {
    {"dummyInterstitial", "QVAds.QVInterstitial.QVDummyInterstitial", {kInterstitial}},
    {"dummyBanner", "QVAds.QVDummyBanner", {kBanner}},
    {"dummyIncentivizedInterstitial", "QVAds.QVDummyIncentivizedInterstitial", {kIncentivizedInterstitial}},
    {"chartboost", "QVNatives.QVChartboost", {kInterstitial, kIncentivizedInterstitial, kMoreGames}},
    {"playhaven", "QVNatives.QVPlayhaven", {kInterstitial}},
    {"mopub", "QVNatives.QVMoPub", {kBanner, kInterstitial}},
    {"vungle", "QVNatives.QVVungle", {kInterstitial, kIncentivizedInterstitial}},
    {"mmedia", "QVNatives.QVMMedia", {kBanner, kInterstitial}},
    {"smaato", "QVNatives.QVSmaato", {kBanner, kInterstitial}},
    {"applovin", "QVNatives.QVAppLovin", {kInterstitial, kIncentivizedInterstitial}},
    {"inmobi", "QVNatives.QVInMobi", {kBanner, kInterstitial}},
    {"adx", "QVNatives.QVAdX", {kBanner, kInterstitial}},
    {"mobilecore", "QVNatives.QVMobileCore", {kInterstitial}},
    {"startapp", "QVNatives.QVStartApp", {kBanner, kInterstitial}},
    {"amazon", "QVNatives.QVAmazonAds", {kBanner}},
    {"leadbolt", "QVPluginWrappers.QVLeadbolt", {kInterstitial}},
    {"vmax", "QVNatives.QVVmax", {kBanner, kInterstitial}},
    {"adcolony", "QVNatives.QVAdcolony", {kInterstitial, kIncentivizedInterstitial}},
};

/// The name without the number of its use: "adx" of "adx-2".
std::string withoutNumber(const std::string& name) {
  const std::size_t numberStart = name.find_last_not_of("0123456789") + 1;
  const bool hasNumber = numberStart > 1 && numberStart < name.size() && name[numberStart - 1] == '-';
  return hasNumber ? name.substr(0, numberStart - 1) : name;
}

/// Nothing for a name that stands for no network.
const KnownNetwork* find(const std::string& name) {
  const auto found = std::ranges::find(kNetworks, withoutNumber(name), &KnownNetwork::name);
  return found == std::end(kNetworks) ? nullptr : found;
}

}  // namespace

bool NetworkLoader::networkExists(const std::string& name) const { return find(name) != nullptr; }

bool NetworkLoader::serves(const std::string& name, AdKind kind) const {
  const KnownNetwork* network = find(name);
  return network && std::ranges::find(network->kinds, kind) != network->kinds.end();
}

Ref<AdNetwork> NetworkLoader::getInstance(const std::string& name) {
  if (const auto known = instances.find(name); known != instances.end()) return known->second;
  const KnownNetwork* network = find(name);
  if (!network) return nullptr;
  const auto made = safeCall([&]() -> Ref<AdNetwork> {
    const auto module = app().modules.require(configQV->libPath + network->module).as<Ref<AdNetwork>>();
    return module ? (*module)->getInstance(name) : nullptr;
  });
  if (!made || !*made) return nullptr;
  (*made)->name = name;
  return instances[name] = *made;
}

Ref<AdNetwork> NetworkLoader::prepare(const NetworkEntry& entry, const AdListener& listener) {
  if (!entry.enabled || !serves(entry.name, listener.kind)) return nullptr;
  const Ref<AdNetwork> network = getInstance(entry.name);
  const bool isReady = network && safeCall([&] { network->init(entry.networkParams, listener); });
  if (!isReady) {
    app().console.print(
        formatText("QVAds :: Warning :: Network '%s': Couldn't load module or failed to initialize.", entry.name));
    return nullptr;
  }
  const auto configuration = entry.configurations.find(listener.kind);
  if (configuration != entry.configurations.end()) network->addConfiguration(listener.kind, configuration->second);
  return network;
}
