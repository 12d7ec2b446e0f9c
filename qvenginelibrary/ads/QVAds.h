#pragma once

#include <map>
#include <string>
#include <vector>

#include "AdNetwork.h"
#include "Geometry.h"
#include "Handle.h"
#include "QVConfigSelectorByStore.h"

/// What the game tells about its adverts. Without it there are none.
struct QVAdsConfig {
  std::map<Store, std::string> documents{};  ///< the address of the ads document for each store
  std::string removeAdsProductName{};        ///< the product that frees the player of adverts
  std::string noAdsCredit{};                 ///< and the credit that it gives
  bool disableDummyOnSimulator = false;      ///< real networks there even when the document asks for debugging
  std::string smaatoPublisher{};             ///< the maker's number at the network "smaato"
  std::string homePage{};                    ///< opened by a tap on one of the placeholders
};

/// What a player can be offered a reward for.
inline constexpr char kQVAdsIncentivizedInterstitialType[] = "kQVAdsIncentivizedInterstitialType";

/// All adverts of the game. Which networks serve them, and how often, is told by a document that is fetched at the
/// start; until it has come, and without one, nothing shows.
///
///     QVAds->showInterstitialIfNoCredits("HomeScreen");
///
/// A player who has bought freedom of adverts sees neither interstitials nor banners. Videos for a reward and the page
/// with more games stay.
class Adverts : public Counted {
 public:
  Adverts();
  /// Fetches the document. The load of the module does it.
  void init();

  bool hasNoAdsCredits() const;

  // --- interstitials, by the screen of the game that asks ---

  /// Whether one shows now, or will as soon as it is ready, unless that is ignored by then.
  virtual bool showInterstitialIfNoCredits(const std::string& screen);
  /// Whatever the player has bought. The banner goes.
  bool showInterstitial(const std::string& screen);
  virtual void ignorePendingInterstitial();
  /// Nothing when there is none.
  Ref<PreparedAd> hasInterstitialReadyForScreen(const std::string& screen);

  // --- the banner ---

  static constexpr AnchorPoint topLeft{0, 0}, topCenter{0.5, 0}, topRight{1, 0};
  static constexpr AnchorPoint centerLeft{0, 0.5}, center{0.5, 0.5}, centerRight{1, 0.5};
  static constexpr AnchorPoint bottomLeft{0, 1}, bottomCenter{0.5, 1}, bottomRight{1, 1};

  void showBannerIfNoCredits();
  void showBanner();
  void hideBanner();
  /// In content units.
  void setBannerPosition(double x, double y);
  /// Which of its points lies there, from the next banner on.
  void setBannerAnchorPoint(const AnchorPoint& anchorPoint);

  // --- videos for a reward ---

  std::vector<std::string> getIncentivizedOfferTypesAvaible();
  bool hasIncentivizedOfferAvailable() { return !getIncentivizedOfferTypesAvaible().empty(); }
  /// The callback hears whether the player has earned the reward. It isn't called when no offer is available.
  void showIncentivizedOffer(Callback<bool> onClose, const std::string& offerType, const std::string& reward = {});

  // --- the page with more games ---

  bool hasMoreGamesNetwork();
  void showMoreGames();

  /// Whoever can show pages of the web as adverts puts these here.
  Callback<const Bounds&> showFullWebView{};
  Callback<> hideFull{};

 private:
  void readDocument(const std::string& text);
  void useDummyNetworks();

  bool showingBanner = false;
};

inline constexpr Handle<Adverts> QVAds{"qvenginelibrary.QVAds"};
