#include "BannerNetworks.h"

#include <algorithm>

#include "Format.h"
#include "QVAds.h"
#include "QVBackKeyListeners.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVNativeInfo.h"
#include "QVTimer.h"

// --- the networks ----------------------------------------------------------------------------------------------------

using Account = BannerNetworkTraits::Account;

namespace {

constexpr double kBackKeyDelay = 10;  // the key that closed the advert is not to reach the game

constexpr BannerSize kPhoneSize{"phone", 320, 50};
constexpr BannerSize kLargest{"", 728, 90};

void initWithIds(const NativeBridge& plugIn, const Account& account) {
  plugIn.call("init", account.bannerId, account.interstitialId);
}
void initWithAppId(const NativeBridge& plugIn, const Account& account) { plugIn.call("init", account.params["appId"]); }

/// Only interstitials need it.
void initMoPub(const NativeBridge& plugIn, const Account& account) {
  if (!account.interstitialId.isAbsent()) plugIn.call("init", account.interstitialId, configQV->appstoreID);
}
void initSmaato(const NativeBridge& plugIn, const Account& account) {
  const auto config = gameConfiguration<QVAdsConfig>("QVAdsConfig").value_or(QVAdsConfig());
  const auto publisher = parseNumber(config.smaatoPublisher);
  check(publisher.has_value(), "QVAds :: Error :: QVSmaato requires the publisher's number");
  plugIn.call("init", *publisher, account.bannerId, account.interstitialId);
}

void showWithSize(const NativeBridge& plugIn, Point place, const Account& account) {
  plugIn.call("showBanner", place.x, place.y, account.size);
}
void showWithTabletSize(const NativeBridge& plugIn, Point place, const Account& account) {
  plugIn.call("showBanner", place.x, place.y, account.isPhone, account.tabletSize);
}

}  // namespace

constexpr BannerNetworkTraits kAdX{
    .plugIn = "QVNAdXFactory",
    .windowsPhoneModule = "qvenginelibrary.QVWPWrappers.AdxFactoryWrapper",
    .anyOf = {"bannerId", "interstitialId"},
    .complaint = "QVAds :: Error :: QVAdX requires at least a bannerId or an interstitialId",
    .sizes = {{{"smallBanner", 480, 60}}},
    .otherSize = kLargest,
    .init = initWithIds,
    .showBanner = showWithSize,
};
constexpr BannerNetworkTraits kAmazonAds{
    .plugIn = "QVNAmazonAds",
    .allOf = {"appId"},
    .complaint = "QVAds :: Error :: QVAmazonAds requires appId",
    .sizes = {{{"smallBanner", 600, 90}}},
    .otherSize = kLargest,
    .init = initWithAppId,
    .showBanner = showWithTabletSize,
    .takesContentUnits = true,
    .hasInterstitials = false,
};
constexpr BannerNetworkTraits kInMobi{
    .plugIn = "QVNInMobi",
    .windowsPhoneModule = "qvenginelibrary.QVWPWrappers.InMobiWrapper",
    .allOf = {"appId"},
    .complaint = "QVAds :: Error :: QVInMobi requires appId",
    .sizes = {{{"smallBanner", 468, 60}, {"largeBanner", 728, 90}, kPhoneSize}},
    .init = initWithAppId,
    .showBanner = showWithSize,
};
constexpr BannerNetworkTraits kMMedia{
    .plugIn = "QVNMMedia",
    .anyOf = {"bannerId", "interstitialId"},
    .complaint = "QVAds :: Error :: QVMMedia requires at least a bannerId or an interstitialId",
    .sizes = {{{"smallBanner", 480, 60}}},
    .otherSize = kLargest,
    .init = initWithIds,
    .showBanner = showWithTabletSize,
};
constexpr BannerNetworkTraits kMoPub{
    .plugIn = "QVNMoPub",
    .anyOf = {"phoneBannerId", "phoneInterstitialId", "tabletBannerId", "tabletInterstitialId"},
    .complaint = "QVAds :: Error :: QVMoPub requires at least one bannerId or one interstitialId",
    .hasIdsForTablets = true,
    .otherSize = kLargest,
    .init = initMoPub,
    .showBanner =
        [](const NativeBridge& plugIn, Point place, const Account& account) {
          plugIn.call("showBanner", place.x, place.y, account.bannerId, account.isPhone);
        },
};
constexpr BannerNetworkTraits kSmaato{
    .plugIn = "QVNSmaato",
    .windowsPhoneModule = "qvenginelibrary.QVWPWrappers.SmaatoWrapper",
    .anyOf = {"phoneBannerId", "phoneInterstitialId", "tabletBannerId", "tabletInterstitialId"},
    .complaint = "QVAds :: Error :: QVSmaato requires at least one bannerId or one interstitialId",
    .hasIdsForTablets = true,
    .otherSize = kLargest,
    .init = initSmaato,
    .showBanner = [](const NativeBridge& plugIn, Point place,
                     const Account& account) { plugIn.call("showBanner", place.x, place.y, account.isPhone); },
};
constexpr BannerNetworkTraits kStartApp{
    .plugIn = "QVNStartApp",
    .allOf = {"devId", "appId"},
    .complaint = "QVAds :: Error :: QVStartApp requires devId and appId",
    .phoneSizeSetting = "phoneBannerSize",
    .usualPhoneSize = "smallPortrait",
    .usualTabletSize = "largePortrait",
    .sizes = {{{"smallLandscape", 480, 50}, {"largePortrait", 768, 90}, {"largeLandscape", 1024, 90}}},
    .otherSize = kPhoneSize,
    .init = [](const NativeBridge& plugIn,
               const Account& account) { plugIn.call("init", account.params["devId"], account.params["appId"]); },
    .showBanner = showWithSize,
};
constexpr BannerNetworkTraits kVmax{
    .plugIn = "QVNVmax",
    .windowsPhoneModule = "qvenginelibrary.QVWPWrappers.VmaxWrapper",
    .otherSize = kPhoneSize,
    .init = initWithIds,
    .showBanner = [](const NativeBridge& plugIn, Point place,
                     const Account&) { plugIn.call("showBanner", place.x, place.y); },
};
constexpr BannerNetworkTraits kMobileCore{
    .plugIn = "QVNMobileCore",
    .otherSize = kPhoneSize,
    .init = [](const NativeBridge& plugIn, const Account&) { plugIn.call("init"); },
    .leavesBackKeyOpen = true,
};

// --- getting started -------------------------------------------------------------------------------------------------

BannerNetwork::BannerNetwork(const BannerNetworkTraits& network)
    : BannerNetwork(network, NativeBridge(network.plugIn, network.windowsPhoneModule)) {}

BannerNetwork::BannerNetwork(const BannerNetworkTraits& network, NativeBridge bridge)
    : PlugInNetwork(std::move(bridge)), traits(network) {}

void BannerNetwork::checkParams(const Record& networkParams) {
  const auto isGiven = [&](const char* setting) { return setting && networkParams[setting].holds(); };
  check(!needsIds() || std::ranges::any_of(traits.anyOf, isGiven), traits.complaint);
  if (!plugIn) return;
  check(std::ranges::all_of(traits.allOf, [&](const char* setting) { return !setting || isGiven(setting); }),
        traits.complaint);

  const std::string device = platform->tablet ? "tablet" : "phone";
  account = {.params = networkParams,
             .bannerId = networkParams[traits.hasIdsForTablets ? device + "BannerId" : "bannerId"],
             .interstitialId = networkParams[traits.hasIdsForTablets ? device + "InterstitialId" : "interstitialId"],
             .tabletSize = networkParams["tabletBannerSize"].get(traits.usualTabletSize),
             .isPhone = !platform->tablet};
  chooseSize();
}

void BannerNetwork::chooseSize() {
  BannerSize size = kPhoneSize;
  if (!account.isPhone) {
    account.size = account.tabletSize;
  } else {
    account.size = traits.usualPhoneSize;
    if (traits.phoneSizeSetting) account.size = account.params[traits.phoneSizeSetting].get(traits.usualPhoneSize);
  }
  if (!account.isPhone || traits.phoneSizeSetting) {
    const auto named = std::ranges::find(traits.sizes, account.size, &BannerSize::name);
    size = named == traits.sizes.end() || account.size.empty() ? traits.otherSize : *named;
  }
  check(size.width > 0,
        formatText("QVAds :: Error :: QVInMobi received unknown bannerSize: %s (tablet: %s, info.tabletBannerSize: %s)",
                   account.size, Value(!account.isPhone).toText(), account.params["tabletBannerSize"].toText()));
  bannerSize = QVNativeInfo->convertEngineSizeToNative(size.width, size.height);
}

void BannerNetwork::initPlugIn(const Record& networkParams) {
  traits.init(plugIn, account);
  if (traits.showBanner) {
    plugIn.call("setAutorefresh", networkParams["autorefresh"].holds());
    plugIn.call("registerBannerLoadedCallback", Callable([this](bool isLoaded) {
                  const Callback<bool> onLoaded = onBannerLoaded;
                  onLoaded(isLoaded);
                }));
  }
  if (traits.hasInterstitials) registerInterstitialCallback();
}

// --- adverts ---------------------------------------------------------------------------------------------------------

void BannerNetwork::showBanner(const BannerPlace& place, Callback<bool> onLoaded) {
  onBannerLoaded = std::move(onLoaded);
  if (!plugIn || (needsIds() && account.bannerId.isAbsent())) return onBannerLoaded(false);
  const Point corner{place.x - place.anchorPoint.dx * bannerSize.x, place.y - place.anchorPoint.dy * bannerSize.y};
  traits.showBanner(plugIn, traits.takesContentUnits ? corner : QVNativeInfo->convertEnginePointToNative(corner),
                    account);
}

bool BannerNetwork::servesInterstitials() const {
  return isAvailable() && traits.hasInterstitials && (!needsIds() || !account.interstitialId.isAbsent());
}

void BannerNetwork::willCover() {
  if (traits.leavesBackKeyOpen && platform->android) QVBackKeyListeners->insertBackKeyListener(*this, [] {});
}

void BannerNetwork::didUncover() {
  if (!traits.leavesBackKeyOpen || !platform->android) return;
  delayedCall(
      kBackKeyDelay, [this] { QVBackKeyListeners->removeBackKeyListener(*this); }, false);
}

// --- AdX -------------------------------------------------------------------------------------------------------------

AdXNetworks::AdXNetworks() : factory(kAdX.plugIn, kAdX.windowsPhoneModule) {}

Ref<AdNetwork> AdXNetworks::getInstance(const std::string&) {
  const auto plugIn = factory.call("new").as<std::string>();
  return make<BannerNetwork>(kAdX, plugIn ? NativeBridge(*plugIn, *plugIn) : NativeBridge());
}
