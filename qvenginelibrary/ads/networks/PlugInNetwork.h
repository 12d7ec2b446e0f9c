#pragma once

#include <array>
#include <map>

#include "AdNetwork.h"
#include "EnumNames.h"
#include "NativeBridge.h"

/// The adverts of one kind that a plug-in has loaded, one for each screen that it tells apart, and whoever asked last.
class LoadedAds {
 public:
  /// Answers with the advert that is there, or has one loaded.
  void prepare(const std::string& screen, AdNetwork::Answer answer, const std::function<void()>& load);
  /// Has one loaded in any case. An empty function can't, and the answer is that there is none.
  void ask(AdNetwork::Answer answer, const std::function<void()>& load);
  /// The plug-in has loaded an advert, or has none. The same asker hears of later ones, too.
  void report(bool isLoaded, const std::string& screen = {});
  /// Nothing when there is none.
  Ref<PreparedAd> find(const std::string& screen = {}) const;
  void remove(const std::string& screen = {}) { ads.erase(screen); }

 private:
  std::map<std::string, Ref<PreparedAd>> ads;
  AdNetwork::Answer lastAnswer;
};

/// What networks have in common that stand on a native plug-in: one interstitial and one video for a reward that the
/// plug-in holds ready. Without the plug-in there are no adverts.
class PlugInNetwork : public AdNetwork {
 public:
  explicit PlugInNetwork(NativeBridge bridge) : plugIn(std::move(bridge)) {}

  void init(const Record& networkParams, const AdListener& listener) override;
  bool isAvailable() const override { return static_cast<bool>(plugIn); }

  void prepareInterstitial(const std::string& screen, Answer answer) override;
  Ref<PreparedAd> getPreparedInterstitial(const std::string&) override { return interstitials.find(); }
  void displayInterstitial(const Ref<PreparedAd>& ad, const std::string& screen) override;
  bool validateCache(const Ref<PreparedAd>& ad) override;

  void prepareIncentivizedInterstitial(Answer answer) override;
  Ref<PreparedAd> getPreparedIncentivizedInterstitial() override { return videos.find(); }
  void showIncentivizedInterstitial(const Ref<PreparedAd>& video, Callback<bool> onClose) override;

 protected:
  // --- the first time, in this order ---
  /// Raises an error when something is missing without which the network can't work.
  virtual void checkParams(const Record& networkParams) { (void)networkParams; }
  /// Only when there is a plug-in.
  virtual void initPlugIn(const Record& networkParams) = 0;

  /// Whether interstitials can be had at all.
  virtual bool servesInterstitials() const { return isAvailable(); }
  /// Has the plug-in load something; empty without a plug-in.
  std::function<void()> loader(const char* operation) {
    if (!plugIn) return {};
    return [this, operation] { plugIn.call(operation); };
  }
  /// Something is about to cover the screen, or has gone from it.
  virtual void willCover() {}
  virtual void didUncover() {}

  // --- what the plug-in reports ---
  void registerVideoCallbacks();
  void registerInterstitialCallback();
  void registerIncentivizedCallbacks();
  void interstitialClosed();
  void videoClosed(bool giveReward);

  const AdListener& listenerFor(AdKind kind) const { return listeners[static_cast<std::size_t>(kind)]; }

  NativeBridge plugIn;
  LoadedAds interstitials, videos;
  Callback<bool> onVideoClosed;

 private:
  std::array<AdListener, countMembers<AdKind>()> listeners;
  bool isInited = false;
};
