#pragma once

#include "Handle.h"
#include "QVTrialsManager.h"

/// The first version of `QVTrialsManager`: one counter for the whole program. It has no lower bound, its clock runs on
/// while it is full, and every change is saved at once.
///
///     QVTrialsManager_v1->init({.trialsCredit = "kCreditGifts", .maxTrials = 5, .updateTime = 600});
///     QVTrialsManager_v1->check();  // as often as the player may look
class TrialsManagerV1 : public Counted {
 public:
  struct Params {
    std::string trialsCredit = "kCreditTrial";
    std::int64_t trialsForUpdate = 1;  ///< units for a period
    std::int64_t maxTrials = 50;
    double updateTime = 10;  ///< seconds of a period
  };

  /// Comes before all others, at each start of the program.
  void init(const Params& params);
  /// Gives what is due.
  void check();
  /// Gives the units of so many periods, but never more than the maximum.
  void update(std::int64_t multipleUpdates = 1);

  /// Seconds until the next units; 0 or less when they are due.
  double timeToUpdate() const { return counter().timeToUpdate(); }
  bool isMaxed() const { return counter().isMaxed(); }
  /// Seconds until the counter is full, if each period gave one unit.
  double timeToFullTrials() const;

 private:
  QVTrialsManager& counter() const;
  std::int64_t missing() const { return counter().getMaxTrials() - counter().getCurrentTrials(); }

  Ref<QVTrialsManager> trials;
};

inline constexpr Handle<TrialsManagerV1> QVTrialsManager_v1{"qvenginelibrary.old.QVTrialsManager-v1"};
