#pragma once

#include "Handle.h"
#include "HitTracker.h"
#include "NativeBridge.h"

/// The tracker of released games: the maker's native plug-in.
class GoogleAnalytics final : public HitTracker {
 public:
  GoogleAnalytics();

  bool isAvailable() const override { return static_cast<bool>(bridge); }

  void newTracker(const std::string& propertyId) override;
  void setScreenName(const std::string& screenName) override;
  void sendViewHit() override;
  void sendSocialHit(const SocialHit& hit) override;
  void sendTimingHit(const TimingHit& hit) override;
  void sendEventHit(const EventHit& hit) override;
  void sendPurchaseHit(const PurchaseHit& hit) override;
  void sendErrorHit(const std::string& description) override;

  void dispatchLocalHits() override;
  void setLocalDispatchPeriod(double seconds) override;
  bool isDryRunEnabled() const override;
  void setDryRun(bool enabled) override;
  void setAppOptOut(bool optOut) override;
  void setSampleRate(double percentage) override;
  void setSessionTimeout(double seconds) override;

 private:
  NativeBridge bridge;
};

/// Games for the Microsoft store have another tracker under this name.
inline constexpr Handle<HitTracker> QVGoogleAnalytics{"qvenginelibrary.QVNatives.QVGoogleAnalytics"};
