#include "QVInterstitial.h"

#include <algorithm>
#include <limits>

#include "AdConstants.h"
#include "AdSearch.h"
#include "Clock.h"
#include "Console.h"
#include "Format.h"
#include "QVIncentivizedInterstitial.h"
#include "QVNetworkLoader.h"
#include "QVTableToDisk.h"
#include "QVUtil.h"
#include "Random.h"

namespace {

constexpr char kDefaultScreen[] = "defaultScreen";
const ScreenEntry kDefaultScreenEntry{.prob = 0.3, .initialLoadPriority = -1};

constexpr char kInterstitialInfoFile[] = "QVInterstitialInfo.json", kShowCount[] = "showCount";
constexpr char kDebugNetwork[] = "dummyInterstitial";

// Milliseconds.
constexpr double kTimeToTryNext = 5000;
constexpr double kPrepareTimeLimit = 15000;
constexpr double kTimeToAutocancelInterstitialOnScreen = 15000;
// Seconds. After such a time away from the game a full-screen advert has gone, and others are out of date.
constexpr double kSuspendTimeToMarkNoAdOnScreen = 30;
constexpr double kSuspendTimeToInvalidateCheck = 8 * 3600;

constexpr double kNever = std::numeric_limits<double>::infinity();

/// Those that serve a screen whose entry names none.
constexpr const char* kPossibleNetworks[] = {
    kDebugNetwork, "chartboost", "playhaven", "mopub",      "vungle",   "mmedia",   "smaato", "applovin",
    "inmobi",      "adx-1",      "adx-2",     "mobilecore", "startapp", "leadbolt", "vmax",   "adcolony"};

}  // namespace

Interstitials::Interstitials()
    : interstitialInfo(QVTableToDisk->read(kInterstitialInfoFile).value_or(Record())),
      lastTimeShown(-kNever),
      suspendTime(app().clock.wallSeconds()) {
  app().events.addListener("system", *this, &Interstitials::followSystem);
}

std::vector<std::string> Interstitials::getAvailableNetworks() const {
  return {std::begin(kPossibleNetworks), std::end(kPossibleNetworks)};
}

// --- what the ads document says --------------------------------------------------------------------------------------

void Interstitials::setDebugMode(bool enabled) {
  if (enabled && !loadedNetworks.contains(kDebugNetwork)) {
    addNetwork(placeholderEntry(kDebugNetwork, AdKind::kInterstitial));
  }
  debugMode = enabled;
}

void Interstitials::addNetwork(const NetworkEntry& entry) {
  if (debugMode && entry.name != kDebugNetwork) return;
  const auto network =
      QVNetworkLoader->prepare(entry, {.kind = AdKind::kInterstitial,
                                       .onClose = [this] { didClose(); },
                                       .onInvalidate = [this](const Ref<PreparedAd>& ad) { invalidateAndCache(ad); }});
  if (network) loadedNetworks[entry.name] = network;
}

void Interstitials::addScreensInfo(const ScreenEntries& entries) {
  configureScreen(kDefaultScreen, kDefaultScreenEntry);
  std::multimap<double, std::string> first;
  for (const auto& [screen, entry] : entries) {
    configureScreen(screen, entry);
    screens.at(screen).cache.emplace();
    const double priority = entry.initialLoadPriority.value_or(kNever);
    if (priority >= 0) first.emplace(priority, screen);
  }
  for (const auto& [priority, screen] : first) queueScreen(screen);
}

void Interstitials::configureScreen(const std::string& screen, const ScreenEntry& entry) {
  std::vector<std::string> names;
  if (!entry.networks) names = getAvailableNetworks();
  for (const auto& [name, configuration] : entry.networks.value_or(std::vector<ScreenEntry::Network>())) {
    names.push_back(name);
    const auto network = configuration ? QVNetworkLoader->getInstance(name) : nullptr;
    if (network) network->addExtraConfiguration(AdKind::kInterstitial, screen, *configuration);
  }
  if (debugMode) names.push_back(kDebugNetwork);

  AdNetworks networks;
  for (const std::string& name : names) {
    const auto loaded = loadedNetworks.find(name);
    if (loaded == loadedNetworks.end() || std::ranges::count(networks, loaded->second) > 0) continue;
    networks.push_back(loaded->second);
  }
  Screen configured{.ordering = {AdKind::kInterstitial, screen, std::move(networks)},
                    .probability = entry.prob,
                    .cutOffTimer = entry.ignoreCutOff ? -1 : settings.cutOffTimer};
  configured.ordering.generateNewOrderedNetworkList();
  screens.insert_or_assign(screen, std::move(configured));
}

std::string Interstitials::servedAs(const std::string& screen) const {
  return screens.contains(screen) ? screen : kDefaultScreen;
}

// --- getting adverts ready -------------------------------------------------------------------------------------------

/// One screen after the other. A screen that waits already keeps its place.
void Interstitials::queueScreen(const std::string& screen, Callback<bool> onCached) {
  const auto waiting = std::ranges::find(cacheQueue, screen, &Waiting::screen);
  if (waiting == cacheQueue.end()) {
    cacheQueue.push_back({screen, std::move(onCached)});
  } else if (onCached) {
    waiting->onCached = std::move(onCached);
  }
  runQueue();
}

void Interstitials::queueAllEmptyScreens() {
  for (auto& [name, screen] : screens) {
    if (screen.cache && !readyAd(screen)) queueScreen(name);
  }
}

/// Nothing is loaded while an interstitial covers the screen; its end goes on with the queue.
void Interstitials::runQueue() {
  if (isCaching || cacheQueue.empty() || interstitialOnScreen) return;
  isCaching = true;
  // The answer may come at once, and is always taken in a later frame.
  cacheScreen(cacheQueue.front().screen,
              [this](bool isCached) { startTimer(0, [this, isCached] { endCaching(isCached); }); });
}

void Interstitials::endCaching(bool isCached) {
  const Callback<bool> onCached = cacheQueue.front().onCached;
  cacheQueue.pop_front();
  isCaching = false;
  onCached(isCached);
  runQueue();
}

/// Answers once: with the first success, or when nobody is left to ask. An advert that comes later is kept all the
/// same.
void Interstitials::cacheScreen(const std::string& name, Callback<bool> onAnswer) {
  Screen& screen = screens.at(name);
  if (screen.probability <= 0) return onAnswer(false);
  const AdNetworks& networks = screen.ordering.generateNewOrderedNetworkList();
  if (networks.empty()) {
    warnOfAds("No networks configured for " + name);
    return onAnswer(false);
  }
  const auto search = make<AdSearch>(AdSearch::Params{
      .networks = networks,
      .screen = name,
      .timeToTryNext = kTimeToTryNext,
      .prepareTimeLimit = kPrepareTimeLimit,
      .prepare = [name](AdNetwork& network,
                        AdNetwork::Answer answer) { network.prepareInterstitial(name, std::move(answer)); },
      .onResult =
          [this, onAnswer](const Ref<PreparedAd>& ad, bool isFirst) {
            if (ad) store(ad);
            if (isFirst) onAnswer(ad != nullptr);
          }});
  search->askNext();
}

/// One that is meant for any screen serves all that its network serves.
void Interstitials::store(const Ref<PreparedAd>& ad) {
  for (auto& [name, screen] : screens) {
    const bool isServed = ad->screen.empty() ? screen.ordering.hasNetwork(ad->network.lock()) : ad->screen == name;
    if (isServed && screen.cache && std::ranges::count(*screen.cache, ad) == 0) screen.cache->push_back(ad);
  }
}

void Interstitials::removeFromCaches(const PreparedAd& ad) {
  for (auto& [name, screen] : screens) {
    if (screen.cache) std::erase_if(*screen.cache, [&](const Ref<PreparedAd>& cached) { return cached.get() == &ad; });
  }
}

Ref<PreparedAd> Interstitials::readyAd(Screen& screen) const {
  if (!screen.cache) return nullptr;
  for (const Ref<AdNetwork>& network : screen.ordering.getOrderedNetworkList()) {
    const auto ready =
        std::ranges::find(*screen.cache, network.get(), [](const auto& ad) { return ad->network.get(); });
    if (ready != screen.cache->end()) return *ready;
  }
  return nullptr;
}

Ref<PreparedAd> Interstitials::hasInterstitialReady(const std::string& name) {
  const auto screen = screens.find(servedAs(name));
  return screen == screens.end() ? nullptr : readyAd(screen->second);
}

void Interstitials::invalidateAndCache(const Ref<PreparedAd>& ad) {
  if (ad) removeFromCaches(*ad);
  queueAllEmptyScreens();
}

// --- showing them ----------------------------------------------------------------------------------------------------

bool Interstitials::showInterstitial(const std::string& asked) {
  const double showCount = interstitialInfo[kShowCount].get(0.0) + 1;
  interstitialInfo.set(kShowCount, showCount);
  QVTableToDisk->write(interstitialInfo, kInterstitialInfoFile);

  const auto refuse = [](const char* reason) { return warnOfAds(reason), false; };
  const std::string name = servedAs(asked);
  const auto found = screens.find(name);
  if (showCount <= settings.showAfterCalls) return refuse("Still skipping calls");
  if (interstitialOnScreen) return refuse("Interstitial currently on screen, ignoring call");
  if (QVIncentivizedInterstitial->isOnScreen()) {
    return refuse("Incentivized interstitial currently on screen, ignoring call");
  }
  if (found == screens.end()) return refuse("Unknown screen, QVInterstitial not configurated");

  Screen& screen = found->second;
  screen.canDisplayInterstitial = true;
  if (!screen.cache) screen.cache.emplace();
  const double now = app().clock.now() / 1000;
  if (now - lastTimeShown < screen.cutOffTimer) return false;
  lastTimeShown = now;

  if (screen.probability <= 0) return false;
  if (readyAd(screen)) return displayScreen(name);
  for (const Ref<AdNetwork>& network : AdNetworks(screen.ordering.getOrderedNetworkList())) {
    if (const auto ad = network->getPreparedInterstitial(name)) {
      ad->network = network;
      displayInterstitialObject(ad, name);
      return true;
    }
  }
  queueScreen(name, [this, name](bool isCached) {
    if (isCached) startTimer(0, [this, name] { displayScreen(name); });
  });
  return true;
}

void Interstitials::ignorePendingInterstitial() {
  for (auto& [name, screen] : screens) screen.canDisplayInterstitial = false;
}

bool Interstitials::displayScreen(const std::string& name) {
  Screen& screen = screens.at(name);
  if (!screen.canDisplayInterstitial) {
    warnOfAds("Display aborted due to ignore pending");
    return false;
  }
  if (interstitialOnScreen || app().random.real() >= screen.probability) return false;
  if (const auto ad = readyAd(screen)) displayInterstitialObject(ad, name);
  return true;
}

void Interstitials::displayInterstitialObject(const Ref<PreparedAd>& ad, const std::string& screen) {
  QVNotification->notify(kQVWillBlockUI);
  interstitialOnScreen = true;
  startTimer("onScreen", kTimeToAutocancelInterstitialOnScreen, [this] { interstitialOnScreen = false; });
  safeCall([&] { ad->network->displayInterstitial(ad, screen); });
  removeFromCaches(*ad);
  queueScreen(screen);
  queueAllEmptyScreens();
}

void Interstitials::didClose() {
  interstitialOnScreen = false;
  stopTimer("onScreen");
  safeCall([] { QVNotification->notify(kQVInterstitialClosedEvent); });
  startTimer(0, [this] { runQueue(); });
}

// --- after a time away -----------------------------------------------------------------------------------------------

void Interstitials::followSystem(const SystemEvent& event) {
  if (event.type == "suspend") suspendTime = app().clock.wallSeconds();
  if (event.type != "resume") return;
  const double away = app().clock.wallSeconds() - suspendTime;
  if (away > kSuspendTimeToMarkNoAdOnScreen && interstitialOnScreen) didClose();
  if (away > kSuspendTimeToInvalidateCheck) validateCaches();
}

void Interstitials::validateCaches() {
  AdList cached;
  for (const auto& [name, screen] : screens) {
    std::ranges::copy_if(screen.cache.value_or(AdList()), std::back_inserter(cached),
                         [&](const Ref<PreparedAd>& ad) { return std::ranges::count(cached, ad) == 0; });
  }
  for (const Ref<PreparedAd>& ad : cached) {
    if (!ad->network->validateCache(ad)) removeFromCaches(*ad);
  }
  queueAllEmptyScreens();
}

void Interstitials::printDebugInformation() const {
  app().console.print("screensCache");
  for (const auto& [name, screen] : screens) {
    app().console.print(name + ": ");
    for (const Ref<PreparedAd>& ad : screen.cache.value_or(AdList())) {
      app().console.print(formatText("\t[%s - %s/%s]", Value(ad).toText(), ad->network->name, ad->screen));
    }
  }
}
