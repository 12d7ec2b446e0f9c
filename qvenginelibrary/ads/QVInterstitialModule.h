#pragma once

#include <string>

#include "Callback.h"
#include "Value.h"

/// The older form of a network for interstitials, which is used by itself. This one does nothing; others are made from
/// it.
class QVInterstitialModule : public Counted {
 public:
  /// The player followed a link of the advert, or closed it.
  virtual void init(const Record& networkParams, Callback<> didClick, Callback<> didClose) {
    (void)networkParams, (void)didClick, (void)didClose;
  }
  /// The callback hears whether there is an advert to show.
  virtual void showInterstitial(const std::string& screen, Callback<bool> loadedAd) { (void)screen, (void)loadedAd; }
  virtual void cacheScreen(const std::string& screen) { (void)screen; }
  virtual void adsEnabled(bool isEnabled) { (void)isEnabled; }
};
