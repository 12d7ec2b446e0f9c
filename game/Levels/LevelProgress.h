#pragma once

#include "Value.h"

/// What the player has reached in one level: the stored record itself, read and written by name.
///
///     levelFor(12).progress().setStars(3);   // stored with the next save of the settings
class LevelProgress {
 public:
  explicit LevelProgress(Record stored) : record(std::move(stored)) {}

  /// That of a level that can't be entered before its gate is open.
  static Record closedGate(int price) { return {{kLockedWithGate, true}, {kGatePrice, price}}; }

  bool isCompleted() const { return record[kCompleted].holds(); }
  void setCompleted() { record.set(kCompleted, true); }
  /// The most of any play.
  int stars() const { return record[kStars].get(0); }
  void setStars(int stars) { record.set(kStars, stars); }

  bool isBehindGate() const { return record[kLockedWithGate].holds(); }
  void openGate() { record.set(kLockedWithGate, nullptr); }
  int gatePrice() const { return record[kGatePrice].get(0); }  ///< coins

  /// Whether the explanation of the level's new boost was seen.
  bool isTutorialShown() const { return record[kTutorialShown].holds(); }
  void setTutorialShown() { record.set(kTutorialShown, true); }

 private:
  static constexpr char kCompleted[] = "completed", kStars[] = "stars", kLockedWithGate[] = "lockedWithGate",
                        kGatePrice[] = "gatePrice", kTutorialShown[] = "tutorialShown";

  Record record;
};
