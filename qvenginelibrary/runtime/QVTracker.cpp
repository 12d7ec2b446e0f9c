/*
 * Keeps two sets of claims, one of objects and one of texts. Taking a claim twice or giving up one
 * that is not held leaves the sets as they were, and goes on to a shared report that is silent
 * unless debugging is on.
 */
#include "QVTracker.h"

#include "QVConfiguration.h"
#include "QVUtil.h"

namespace {

/// A claim taken twice or given up without one is a mistake that only developers are told of.
void reportMistake(const Value& tracker, const char* message) {
  if (!configQV->debug) return;
  // Printed first, since the throw ends the call.
  printTable(tracker, {.maxDepth = 3});
  throw Error(message);
}

constexpr char kTwice[] =
    "ERROR : QVTracker : track : Cannot track - trackedObject are already tracked by this tracker.";
constexpr char kNever[] =
    "ERROR : QVTracker : untrack : Cannot untrack - trackedObject are not tracked by this tracker.";

// The claims come in as const, but the reference is built from a non-const pointer.
Value valueOf(const Counted& tracker) { return Ref<Counted>(const_cast<Counted*>(&tracker)); }

}  // namespace

void Tracked::tracker_track(const Counted& tracker) {
  if (trackers.contains(tracker)) return reportMistake(valueOf(tracker), kTwice);
  trackers.add(tracker);
}
void Tracked::tracker_track(const std::string& tracker) {
  if (!namedTrackers.insert(tracker).second) reportMistake(tracker, kTwice);
}
void Tracked::tracker_untrack(const Counted& tracker) {
  if (!trackers.remove(tracker)) reportMistake(valueOf(tracker), kNever);
}
void Tracked::tracker_untrack(const std::string& tracker) {
  if (namedTrackers.erase(tracker) == 0) reportMistake(tracker, kNever);
}
