#pragma once

#include <map>

#include "Group.h"
#include "Handle.h"
#include "Http.h"
#include "NativeInterface.h"
#include "QVInterstitialModule.h"

/// Shows a page of the web as an advert, under a button that closes it. A link on it opens in the system's browser.
class InterstitialHTML final : public QVInterstitialModule {
 public:
  /// "requestUrl" is where the page is got from, "requestType" is "GET" or "POST", "requestParams" goes with it.
  void init(const Record& networkParams, Callback<> didClick, Callback<> didClose) override;
  void showInterstitial(const std::string& screen, Callback<bool> loadedAd) override;
  /// Gets a page ahead of time. It serves again and again.
  void cacheScreen(const std::string& screen) override;
  void interstitialEnabled(bool isEnabled) { enabled = isEnabled; }

 private:
  /// Answers whether a page lies ready now.
  void fetchPage(Callback<bool> onAnswer);
  void showPage();
  bool follow(const std::string& url);
  void close(bool isFollowed);

  std::string requestUrl, requestType = "GET";
  std::map<std::string, std::string> requestParams;
  Callback<> didClickCallback, didCloseCallback;
  bool enabled = false;
  bool isCached = false;
  Ref<Group> shown;
  Ref<WebView> page;
};

inline constexpr Handle<InterstitialHTML> QVInterstitialHTML{"qvenginelibrary.QVAds.QVInterstitialHTML"};
