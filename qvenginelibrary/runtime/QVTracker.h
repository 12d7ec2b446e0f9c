#pragma once

#include <set>
#include <string>

#include "Value.h"
#include "WeakList.h"

/// Something that others hold a claim on, each at most once: a lock that stays shut as long as one of them holds it.
/// The claim of an object ends with that object, the claim of a text only when it is given up.
class Tracked {
 public:
  void tracker_track(const Counted& tracker);
  void tracker_track(const std::string& tracker);
  void tracker_untrack(const Counted& tracker);
  void tracker_untrack(const std::string& tracker);

  bool tracker_isTracked() const { return !trackers.isEmpty() || !namedTrackers.empty(); }
  bool tracker_isTrackedBy(const Counted& tracker) const { return trackers.contains(tracker); }
  bool tracker_isTrackedBy(const std::string& tracker) const { return namedTrackers.contains(tracker); }

 private:
  WeakList<Counted> trackers;
  std::set<std::string> namedTrackers;
};
