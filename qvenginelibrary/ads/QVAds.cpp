#include "QVAds.h"

#include "AdsDocument.h"
#include "Console.h"
#include "Http.h"
#include "Json.h"
#include "QVAdsMoreGames.h"
#include "QVBanner.h"
#include "QVConfiguration.h"
#include "QVCredits.h"
#include "QVDevices.h"
#include "QVIncentivizedInterstitial.h"
#include "QVInterstitial.h"
#include "QVServiceHooks.h"
#include "QVShop.h"
#include "QVUtil.h"

namespace {

std::optional<QVAdsConfig> configuration() { return gameConfiguration<QVAdsConfig>("QVAdsConfig"); }

void warn(const char* message) { app().console.print(std::string("QVAds :: ") + message); }

/// The document's address for the store of this build; empty when there is none.
std::string documentAddress() {
  const auto store = QVConfigSelectorByStore->getCurrentStore();
  const QVAdsConfig config = configuration().value_or(QVAdsConfig());
  const auto address = store ? config.documents.find(*store) : config.documents.end();
  return address == config.documents.end() ? "" : address->second;
}

}  // namespace

Adverts::Adverts() {
  app().events.addListener("system", *this, [this](const SystemEvent& event) {
    if (event.type == "suspend") hideBanner();
  });
  // Whoever has just paid for having no adverts doesn't see the ones that were asked for before.
  QVNotification->register_(kNotificationDidBuy, *this, Callable([this] {
                              if (!hasNoAdsCredits()) return;
                              ignorePendingInterstitial();
                              hideBanner();
                            }));
}

// --- the document ----------------------------------------------------------------------------------------------------

void Adverts::init() {
  const std::string address = documentAddress();
  if (address.empty()) {
    const auto store = QVConfigSelectorByStore->getCurrentStore();
    return reportFailure("Missing ads url for store '%s'.", store ? nameOf(*store) : "nil");
  }
  app().http.request({.url = address}, [ads = Weak<Adverts>(this)](const HttpReply& reply) {
    if (reply.isError || reply.response.empty()) return warn("Error ::  Download of ads information failed");
    if (ads) ads->readDocument(reply.response);
  });
}

void Adverts::readDocument(const std::string& text) {
  const std::optional<Value> json = decodeJson(text);
  if (!json || !json->isRecord()) return warn("Error :: Ad info response contained invalid json");
  const AdsDocument document = readAdsDocument(*json);

  if (document.debug) useDummyNetworks();
  if (document.banner) QVBanner->setConfiguration(*document.banner);
  if (document.interstitial) QVInterstitial->setConfiguration(*document.interstitial);
  if (document.hasIncentivizedInterstitial) QVIncentivizedInterstitial->setConfiguration();
  if (document.moreGames) QVAdsMoreGames->setConfiguration(*document.moreGames);

  if (!document.networks) return;
  for (const NetworkEntry& network : *document.networks) {
    const auto serves = [&](AdKind kind) { return network.configurations.contains(kind); };
    if (serves(AdKind::kBanner) && !hasNoAdsCredits()) QVBanner->addNetwork(network);
    if (serves(AdKind::kInterstitial) && !hasNoAdsCredits()) QVInterstitial->addNetwork(network);
    if (serves(AdKind::kMoreGames)) QVAdsMoreGames->addNetwork(network);
    if (serves(AdKind::kIncentivizedInterstitial)) QVIncentivizedInterstitial->addNetwork(network);
  }
  if (!document.hasTypes) return;
  if (document.interstitials) QVInterstitial->addScreensInfo(*document.interstitials);
  QVIncentivizedInterstitial->setup();
}

/// Only a debug build has them.
void Adverts::useDummyNetworks() {
  const bool isLeftOut = platform->simulator && configuration().value_or(QVAdsConfig()).disableDummyOnSimulator;
  if (!configQV->debug || isLeftOut) return;
  warn("Warning ::  Using Dummy Ads !!!");
  QVBanner->setDebugMode(true);
  QVInterstitial->setDebugMode(true);
  QVIncentivizedInterstitial->setDebugMode(true);
}

bool Adverts::hasNoAdsCredits() const {
  const auto config = configuration();
  return config && !config->noAdsCredit.empty() && QVCredits->getCredits(config->noAdsCredit) > 0;
}

// --- interstitials ---------------------------------------------------------------------------------------------------

bool Adverts::showInterstitialIfNoCredits(const std::string& screen) {
  return configuration() && !hasNoAdsCredits() && showInterstitial(screen);
}

bool Adverts::showInterstitial(const std::string& screen) {
  hideBanner();
  return QVInterstitial->showInterstitial(screen);
}

void Adverts::ignorePendingInterstitial() { QVInterstitial->ignorePendingInterstitial(); }

Ref<PreparedAd> Adverts::hasInterstitialReadyForScreen(const std::string& screen) {
  return QVInterstitial->hasInterstitialReady(screen);
}

// --- the banner ------------------------------------------------------------------------------------------------------

void Adverts::showBannerIfNoCredits() {
  if (configuration() && !hasNoAdsCredits()) showBanner();
}

void Adverts::showBanner() {
  if (!std::exchange(showingBanner, true)) QVBanner->showBanner();
}

void Adverts::hideBanner() {
  if (std::exchange(showingBanner, false)) QVBanner->hideBanner();
}

void Adverts::setBannerPosition(double x, double y) {
  const bool wasShowing = showingBanner;
  hideBanner();
  QVBanner->setBannerPosition(x, y);
  if (wasShowing) showBanner();
}

void Adverts::setBannerAnchorPoint(const AnchorPoint& anchorPoint) { QVBanner->setAnchorPoint(anchorPoint); }

// --- videos for a reward ---------------------------------------------------------------------------------------------

std::vector<std::string> Adverts::getIncentivizedOfferTypesAvaible() {
  if (!QVIncentivizedInterstitial->hasOfferAvailable()) return {};
  return {kQVAdsIncentivizedInterstitialType};
}

void Adverts::showIncentivizedOffer(Callback<bool> onClose, const std::string& offerType, const std::string& reward) {
  check(static_cast<bool>(onClose), "QVAds :: Error :: showIncentivizedInterstitial requires a callback function");
  check(!offerType.empty(), "QVAds :: Error must specify and incentivedOffer type");
  if (offerType != kQVAdsIncentivizedInterstitialType) return;
  const std::string label = "Reward : " + (reward.empty() ? "Unknown" : reward);
  QVIncentivizedInterstitial->showIncentivizedInterstitial([onClose, label](bool giveReward) {
    safeCall([&] {
      if (giveReward) {
        QVServiceHooks->sendEventHit({.category = "QV-Ads", .action = "Watched video ad", .label = label});
      }
      onClose(giveReward);
    });
  });
}

// --- the page with more games ----------------------------------------------------------------------------------------

bool Adverts::hasMoreGamesNetwork() { return QVAdsMoreGames->hasMoreGamesNetwork(); }
void Adverts::showMoreGames() { QVAdsMoreGames->showMoreGames(); }
