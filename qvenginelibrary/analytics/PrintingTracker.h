#pragma once

#include "HitTracker.h"

/// The tracker of debug builds: it shows each hit on the console and sends nothing.
class PrintingTracker final : public HitTracker {
 public:
  bool isAvailable() const override { return true; }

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
  void setSessionTimeout(double) override {}
};
