#pragma once

#include "ListenerControls.h"
#include "Scenes.h"

/// Frames an advert that is a page of the web, and offers to do without adverts. To be shown as an overlay, once
/// somebody has taught `QVAds` to show such pages.
class AdsOverlay : public Scene, public ListenerControls {
 public:
  void create(const Value& params) override;
  void enter(const Value& params) override;
  void closeOverlay();

 private:
  void buy();
  void endPurchase();
};

inline constexpr char kAdsOverlay[] = "qvenginelibrary.QVAds.QVAdsOverlay";
