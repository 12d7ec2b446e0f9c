#pragma once

#include <map>
#include <string>
#include <vector>

#include "Application.h"
#include "Handle.h"
#include "HitTracker.h"
#include "LocalNotifier.h"
#include "QVConfigSelectorByStore.h"

/// The maker's accounts, for each store. An empty key or identifier is none.
struct QVAnalyticsConfig {
  std::map<Store, std::string> flurry{};      ///< the key of the system's event log
  std::map<Store, std::string> propertyId{};  ///< where hits are counted
  std::string url{};                          ///< of the document that says how many devices send their hits
};

/// Counts what players do. Events, with whatever belongs to them, go to the system's event log; hits go to a tracker.
/// All errors that nobody caught are hits too.
///
///     QVAnalytics->logEvent("quitLevel", {{"level", 5}});
///     QVAnalytics->sendEventHit({.category = "QV-General", .action = "Rating", .label = "Later"});
class Analytics : public Counted {
 public:
  Analytics();

  void logEvent(const std::string& name, const Record& parameters);

  // --- hits that only a share of all devices sends ---
  void sendEventHit(const EventHit& hit);
  void sendMultipleHits(const std::vector<EventHit>& hits);
  /// Counts it among the events as well.
  void sendSocialHit(const SocialHit& hit);
  void sendTimingHit(const TimingHit& hit);
  /// An event whose label is the segment that the value falls into: "<10", "10~20" or ">20". The bounds ascend.
  void sendSegmentedValueHit(const std::string& category, const std::string& action,
                             const std::vector<double>& segments, double value);
  /// The multiples of `step` up to the highest value.
  static std::vector<double> buildSegments(double step, double maxValue);

  // --- hits that all send ---
  void sendPurchaseHit(const PurchaseHit& hit) { tracker->sendPurchaseHit(hit); }
  void sendErrorHit(const std::string& description) { tracker->sendErrorHit(description); }

  // --- the screen that hits belong to ---
  /// Counts a view of it, too.
  void setScreenName(const std::string& screenName);
  void setGameLevel(int level);
  void setGameLevel(int pack, int level);
  /// For screens that lie over others: `popScreenName` goes back to the one below.
  void pushScreenName(const std::string& screenName);
  void popScreenName(const std::string& screenName);
  void sendViewHit();

  // --- how the tracker works ---
  void dispatchLocalHits() { tracker->dispatchLocalHits(); }
  void setLocalDispatchPeriod(double seconds) { tracker->setLocalDispatchPeriod(seconds); }
  bool isDryRunEnabled() const { return tracker->isDryRunEnabled(); }
  void setDryRun(bool enabled) { tracker->setDryRun(enabled); }
  void setAppOptOut(bool optOut) { tracker->setAppOptOut(optOut); }
  void setSampleRate(double percentage) { tracker->setSampleRate(percentage); }
  void setSessionTimeout(double seconds) { tracker->setSessionTimeout(seconds); }

 private:
  void serveLibrary();
  void setUpTracker(const QVAnalyticsConfig& configuration);
  void chooseSample(const std::string& document);
  void countOpening(const NotificationEvent& event);
  void followSystem(const SystemEvent& event);
  bool countError(const UnhandledErrorEvent& event);

  Ref<HitTracker> tracker;
  bool collectingHits = true;  // whether this device is in the share
  std::vector<std::string> screenNames;
};

inline constexpr Handle<Analytics> QVAnalytics{"qvenginelibrary.QVAnalytics"};
