#pragma once

#include "EventAnalytics.h"
#include "Handle.h"
#include "HitTracker.h"

/// The first version of the library's analytics: hits are events of the system's event log, with all they tell in the
/// event's name. On systems without such a log they go nowhere. Once it is loaded, nobody's logging there raises an
/// error any more, and debug builds show events on the console instead. Its keys are those of `QVAnalyticsConfig`.
class AnalyticsV1 : public Counted {
 public:
  AnalyticsV1();

  /// Logs "category-action-label-value", without what is absent.
  void sendEventHit(const EventHit& hit);
  void sendSocialHit(const SocialHit& hit);

 private:
  void init();
  void wrapLog();

  EventAnalytics nowhere;
  EventAnalytics& service;
};

inline constexpr Handle<AnalyticsV1> QVAnalytics_v1{"qvenginelibrary.old.QVAnalytics-v1"};
