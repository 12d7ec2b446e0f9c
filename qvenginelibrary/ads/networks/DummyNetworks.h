#pragma once

#include <map>
#include <string>

#include "AdNetwork.h"
#include "Group.h"

// Placeholders for adverts, so that a debug build shows where they come and how they behave.

class DummyBanner final : public AdNetwork {
 public:
  void init(const Record&, const AdListener&) override {}
  void showBanner(const BannerPlace& place, Callback<bool> onLoaded) override;
  /// The one that was shown last.
  void hideBanner() override;

 private:
  Ref<Group> banner;
};

class DummyInterstitial final : public AdNetwork {
 public:
  void init(const Record&, const AdListener& listener) override { onClose = listener.onClose; }
  /// It takes a moment, as with any network.
  void prepareInterstitial(const std::string& screen, Answer answer) override;
  Ref<PreparedAd> getPreparedInterstitial(const std::string& screen) override;
  void displayInterstitial(const Ref<PreparedAd>& ad, const std::string& screen) override;
  /// None of them lasts.
  bool validateCache(const Ref<PreparedAd>& ad) override;

 private:
  std::map<std::string, Ref<PreparedAd>> prepared;  // by their screen
  Callback<> onClose;
};

/// The reward is earned by whoever waits for five seconds.
class DummyIncentivizedInterstitial final : public AdNetwork {
 public:
  void init(const Record&, const AdListener&) override {}
  /// Nobody gets an answer who asks while a video is on its way.
  void prepareIncentivizedInterstitial(Answer answer) override;
  Ref<PreparedAd> getPreparedIncentivizedInterstitial() override { return video; }
  void showIncentivizedInterstitial(const Ref<PreparedAd>& ad, Callback<bool> onClose) override;

 private:
  Ref<PreparedAd> video;
  bool isPreparing = false;
};
