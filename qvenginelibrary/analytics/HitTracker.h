#pragma once

#include <optional>
#include <string>

#include "QVServiceHooks.h"
#include "Ref.h"

/// Something that the player did on a social network.
struct SocialHit {
  std::string network{}, action{};
  std::optional<std::string> target{};
};

/// How long something took.
struct TimingHit {
  std::string category{};
  double value = 0;  ///< milliseconds
  std::string name{};
  std::optional<std::string> label{};
};

/// Whoever counts hits, and keeps them on the device until it sends them. The game reports through `QVAnalytics`.
class HitTracker : public Counted {
 public:
  /// Without it, nobody ever sees a hit.
  virtual bool isAvailable() const = 0;

  virtual void newTracker(const std::string& propertyId) = 0;
  /// The screen that later hits belong to.
  virtual void setScreenName(const std::string& screenName) = 0;
  virtual void sendViewHit() = 0;
  virtual void sendSocialHit(const SocialHit& hit) = 0;
  virtual void sendTimingHit(const TimingHit& hit) = 0;
  virtual void sendEventHit(const EventHit& hit) = 0;
  virtual void sendPurchaseHit(const PurchaseHit& hit) = 0;
  virtual void sendErrorHit(const std::string& description) = 0;

  /// Sends the kept hits now.
  virtual void dispatchLocalHits() = 0;
  virtual void setLocalDispatchPeriod(double seconds) = 0;
  /// In a dry run, hits are made and not sent.
  virtual bool isDryRunEnabled() const = 0;
  virtual void setDryRun(bool enabled) = 0;
  virtual void setAppOptOut(bool optOut) = 0;
  /// The share of hits that it sends, in percent.
  virtual void setSampleRate(double percentage) = 0;
  /// After so many idle seconds a new visit begins.
  virtual void setSessionTimeout(double seconds) = 0;
};
