#pragma once

#include <array>
#include <string>

#include "Geometry.h"
#include "PlugInNetwork.h"

/// By the name that the plug-in knows it by.
struct BannerSize {
  const char* name = "";
  double width = 0, height = 0;
};

/// The nine networks that have a plug-in for banners, interstitials or both differ only in this.
struct BannerNetworkTraits {
  /// What the plug-in is told: the settings of the ads document, and what of them counts on this machine.
  struct Account {
    Record params{};
    Value bannerId{}, interstitialId{};
    std::string size{}, tabletSize{};  ///< of the banner here, and as it would be on a tablet
    bool isPhone = true;
  };

  const char* plugIn;
  const char* windowsPhoneModule = "";

  std::array<const char*, 4> anyOf{};  ///< settings of which the document has to give one
  std::array<const char*, 2> allOf{};  ///< settings that the plug-in can't do without
  const char* complaint = "";          ///< when they are missing
  bool hasIdsForTablets = false;       ///< "phoneBannerId" and "tabletBannerId" instead of "bannerId"

  const char* phoneSizeSetting = nullptr;  ///< absent: phones have the one size "phone"
  const char* usualPhoneSize = "phone";
  const char* usualTabletSize = "smallBanner";
  std::array<BannerSize, 3> sizes{};  ///< of tablets
  BannerSize otherSize{};             ///< of all names not among them; without one, such a name is an error

  void (*init)(const NativeBridge& plugIn, const Account& account) = nullptr;
  /// Absent for a network without banners. The place is in native units.
  void (*showBanner)(const NativeBridge& plugIn, Point place, const Account& account) = nullptr;
  bool takesContentUnits = false;  ///< the place of banners, too
  bool hasInterstitials = true;
  bool leavesBackKeyOpen = false;  ///< the game would get the key while an interstitial covers it on Android
};

extern const BannerNetworkTraits kAdX, kAmazonAds, kInMobi, kMMedia, kMoPub, kSmaato, kStartApp, kVmax, kMobileCore;

class BannerNetwork final : public PlugInNetwork {
 public:
  explicit BannerNetwork(const BannerNetworkTraits& network);
  BannerNetwork(const BannerNetworkTraits& network, NativeBridge bridge);

  void showBanner(const BannerPlace& place, Callback<bool> onLoaded) override;
  void hideBanner() override { plugIn.call("hideBanner"); }

 protected:
  void checkParams(const Record& networkParams) override;
  void initPlugIn(const Record& networkParams) override;
  bool servesInterstitials() const override;
  void willCover() override;
  void didUncover() override;

 private:
  bool needsIds() const { return traits.anyOf[0] != nullptr; }
  void chooseSize();

  const BannerNetworkTraits& traits;
  BannerNetworkTraits::Account account;
  Point bannerSize;
  Callback<bool> onBannerLoaded;
};

/// Makes a plug-in of its own for each name that this network is used under.
class AdXNetworks final : public AdNetwork {
 public:
  AdXNetworks();
  void init(const Record&, const AdListener&) override {}
  Ref<AdNetwork> getInstance(const std::string& networkName) override;

 private:
  const NativeBridge factory;
};
