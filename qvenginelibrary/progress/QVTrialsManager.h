#pragma once

#include <cstdint>
#include <string>

#include "Value.h"

/// Lets a credit grow with real time, also while the program is closed: so many units for every period that passes,
/// between a minimum and a maximum. A negative rate lets it shrink. Its clock is kept in the settings.
///
///     QVTrialsManager lives({.trialsCredit = "kCreditGifts", .maxTrials = 5, .updateTime = 600});
///     lives.init();    // once
///     lives.check();   // as often as the player may look
class QVTrialsManager : public Counted {
 public:
  struct Params {
    std::string key = "kTrialsManagerDefaultKey";  ///< where the settings keep the clock
    std::string trialsCredit = "kCreditTrial";
    std::int64_t trialsForUpdate = 1;  ///< units for a period
    std::int64_t maxTrials = 50;
    std::int64_t minTrials = 0;
    double updateTime = 10;  ///< seconds of a period
  };

  explicit QVTrialsManager(Params params) : params(std::move(params)) {}

  /// Starts the clock unless it runs already.
  void init();
  /// Gives what is due. With `dontSave`, the credits wait for their next save.
  void check(bool dontSave = false);
  /// Answers how many periods are over. The next one begins now, if there are any.
  std::int64_t takePeriods(bool dontSave = false);
  /// Gives the units of so many periods, but never beyond the bounds.
  void update(std::int64_t times = 1, bool dontSave = false);

  /// Seconds until the next units; below 0 when they are due.
  double timeToUpdate() const;
  double getLastUpdateTime() const;

  std::int64_t getCurrentTrials() const;
  /// Adds to the credit, whatever the bounds; answers the new quantity.
  std::int64_t addCurrentTrials(std::int64_t amount = 1);
  std::int64_t getMaxTrials() const { return params.maxTrials; }
  bool isMaxed() const { return getCurrentTrials() >= params.maxTrials; }
  bool isMin() const { return getCurrentTrials() <= params.minTrials; }

  /// Seconds, in whole periods, until the credit has that quantity; infinite when it moves the other way.
  double timeToTrials(std::int64_t trials) const;
  double timeToMinTrials() const { return timeToTrials(params.minTrials); }
  double timeToMaxTrials() const { return timeToTrials(params.maxTrials); }
  double timeToFullTrials() const { return timeToMaxTrials(); }

  std::int64_t getTrialsForUpdate() const { return params.trialsForUpdate; }
  void setTrialsForUpdate(std::int64_t trials) { params.trialsForUpdate = trials; }
  double getUpdateTime() const { return params.updateTime; }
  void setUpdateTime(double seconds) { params.updateTime = seconds; }

  struct ElapsedTime {
    bool isNegative;  ///< the calendar was set back
    double absolute;
    double seconds;
  };
  /// Tells how long ago the last update was. With `shouldFix`, a clock that lies in the future starts anew.
  ElapsedTime checkForNegativeTime(bool shouldFix = false);

 private:
  double elapsed() const;
  void setLastUpdateTime(double time, bool dontSave);

  Params params;
};
