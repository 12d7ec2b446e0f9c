#pragma once

#include "HitTracker.h"
#include "NativeBridge.h"

/// The tracker of games for the Microsoft store, which speaks to a client of its own. Whether a device belongs to those
/// that send hits is drawn once for each rate.
class HostTracker final : public HitTracker {
 public:
  HostTracker();

  bool isAvailable() const override { return static_cast<bool>(client); }

  void newTracker(const std::string& propertyId) override;
  void setScreenName(const std::string& screenName) override;
  void sendSocialHit(const SocialHit& hit) override;
  void sendTimingHit(const TimingHit& hit) override;
  void sendEventHit(const EventHit& hit) override;
  /// Those of all devices.
  void sendErrorHit(const std::string& description) override;
  void setSampleRate(double percentage) override;

  // The client has nothing for these. Naming the screen counts the view.
  void sendViewHit() override {}
  void sendPurchaseHit(const PurchaseHit&) override {}
  void dispatchLocalHits() override {}
  void setLocalDispatchPeriod(double) override {}
  bool isDryRunEnabled() const override { return false; }
  void setDryRun(bool) override {}
  void setAppOptOut(bool) override {}
  void setSessionTimeout(double) override {}

 private:
  template <class... Given>
  void send(const char* hit, const Given&... values) const {
    if (isCollecting) client.call(hit, values...);
  }

  const NativeBridge client;
  bool isCollecting = true;
};
