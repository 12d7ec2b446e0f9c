#pragma once

#include "PlugInNetwork.h"

/// An interstitial and a video for a reward, each loaded for itself.
class AppLovin : public PlugInNetwork {
 public:
  AppLovin() : AppLovin("QVNAppLovin") {}

 protected:
  explicit AppLovin(const char* plugInName) : PlugInNetwork(NativeBridge(plugInName)) {}
  void initPlugIn(const Record& networkParams) override;
  void registerCallbacks();
};

/// Its plug-in may hold an advert that nobody was told of.
class Adcolony final : public AppLovin {
 public:
  Adcolony() : AppLovin("QVNAdcolony") {}
  void prepareInterstitial(const std::string& screen, Answer answer) override;
  void prepareIncentivizedInterstitial(Answer answer) override;

 protected:
  void initPlugIn(const Record& networkParams) override;
};

/// One video that its plug-in loads by itself, and that serves as an interstitial or for a reward. Whoever uses it
/// takes it from the other.
class Vungle final : public PlugInNetwork {
 public:
  Vungle() : PlugInNetwork(NativeBridge("QVNVungle")) {}

  void prepareInterstitial(const std::string& screen, Answer answer) override;
  Ref<PreparedAd> getPreparedInterstitial(const std::string&) override { return currentVideo(); }
  void displayInterstitial(const Ref<PreparedAd>& ad, const std::string& screen) override;
  bool validateCache(const Ref<PreparedAd>& ad) override;

  void prepareIncentivizedInterstitial(Answer answer) override;
  Ref<PreparedAd> getPreparedIncentivizedInterstitial() override { return currentVideo(); }
  void showIncentivizedInterstitial(const Ref<PreparedAd>& video, Callback<bool> onClose) override;

 protected:
  void checkParams(const Record& networkParams) override;
  void initPlugIn(const Record& networkParams) override;

 private:
  Ref<PreparedAd> currentVideo();
  bool canShow(const Ref<PreparedAd>& video) const { return plugIn && video && video == videoStorage; }
  /// Tells those who hold the video, except for the one who uses it.
  void useVideo(std::optional<AdKind> user = {});

  Ref<PreparedAd> videoStorage;
};
