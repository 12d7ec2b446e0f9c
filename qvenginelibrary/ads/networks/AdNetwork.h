#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "Callback.h"
#include "EnumNames.h"
#include "Value.h"

/// What a network may serve. The names are those of the ads document.
enum class AdKind { kBanner, kInterstitial, kIncentivizedInterstitial, kMoreGames };
inline constexpr const char* kAdKindNames[] = {"banner", "interstitial", "incentivizedInterstitial", "moreGames"};
constexpr Names<AdKind> namesOf(AdKind) { return kAdKindNames; }

/// When a network has its turn.
struct NetworkConfiguration {
  std::optional<double> weight{};            ///< its chance of being asked first; 0 is never
  std::optional<double> backfillPriority{};  ///< its place among those asked next, the lowest first; 0 or less is none
};

class AdNetwork;

/// An advert that a network holds ready. It can be shown once, and is told from others by identity.
struct PreparedAd : Counted {
  explicit PreparedAd(std::string onlyScreen = {}) : screen(std::move(onlyScreen)) {}

  const std::string screen;   ///< the only one it is meant for; empty is any
  Weak<AdNetwork> network{};  ///< set by whoever asked for the advert
};

/// The point of a banner that lies at its place, in fractions of its size.
struct AnchorPoint {
  double dx = 0, dy = 0;
};

struct BannerPlace {
  double x = 0, y = 0;  ///< content units
  AnchorPoint anchorPoint{};
};

/// What a network tells whoever serves adverts of one kind.
struct AdListener {
  AdKind kind{};
  Callback<> onClose{};    ///< the player closed what covered the screen, or it could not be shown
  Callback<> onFail{};     ///< the page with more games can't be shown
  Callback<> onBlockUI{};  ///< a banner was tapped and takes the whole screen
  Callback<const Ref<PreparedAd>&> onInvalidate{};  ///< the advert can't be shown any more
};

/// One advertising network, whatever is behind it. It does what the kinds need that it serves.
class AdNetwork : public Counted {
 public:
  /// Gets an advert, or nothing when there is none. It may be called at once.
  using Answer = Callback<const Ref<PreparedAd>&>;

  /// Called for each kind that the network serves. An error means that it can't be used for that kind.
  virtual void init(const Record& networkParams, const AdListener& listener) = 0;
  /// Whether its native part is there.
  virtual bool isAvailable() const { return true; }
  /// A network that is used under several names may have an object of its own for each.
  virtual Ref<AdNetwork> getInstance(const std::string&) { return Ref<AdNetwork>(this); }

  // --- banners ---

  /// `onLoaded` hears whether one shows; it may be called again when the banner renews itself.
  virtual void showBanner(const BannerPlace&, Callback<bool> onLoaded) { onLoaded(false); }
  virtual void hideBanner() {}

  // --- interstitials, each for the screen of the game that it is to be shown on ---

  virtual void prepareInterstitial(const std::string&, Answer answer) { answer(nullptr); }
  /// What it holds ready anyway.
  virtual Ref<PreparedAd> getPreparedInterstitial(const std::string&) { return nullptr; }
  virtual void displayInterstitial(const Ref<PreparedAd>&, const std::string&) {}
  /// False when the advert can't be shown any more; the network has dropped it then.
  virtual bool validateCache(const Ref<PreparedAd>&) { return true; }

  // --- videos with a reward ---

  virtual void prepareIncentivizedInterstitial(Answer answer) { answer(nullptr); }
  virtual Ref<PreparedAd> getPreparedIncentivizedInterstitial() { return nullptr; }
  /// The callback hears, when the video closes, whether the player has earned the reward.
  virtual void showIncentivizedInterstitial(const Ref<PreparedAd>&, Callback<bool>) {}

  // --- the page with more games ---

  virtual void enableMoreGamesCache() {}
  virtual void showMoreGames() {}

  // --- its turn ---

  void addConfiguration(AdKind kind, const NetworkConfiguration& configuration) { forKind[kind] = configuration; }
  /// Counts before that of the kind, field by field.
  void addExtraConfiguration(AdKind kind, const std::string& screen, const NetworkConfiguration& configuration) {
    forScreen[{kind, screen}] = configuration;
  }
  std::optional<double> getConfigurationField(AdKind kind, const std::string& screen,
                                              std::optional<double> NetworkConfiguration::*field) const;
  /// For the console.
  std::string toText();

  std::string name;  ///< under which it was last asked for

 private:
  std::map<AdKind, NetworkConfiguration> forKind;
  std::map<std::pair<AdKind, std::string>, NetworkConfiguration> forScreen;
};
