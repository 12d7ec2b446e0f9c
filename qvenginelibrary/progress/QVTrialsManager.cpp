#include "QVTrialsManager.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Clock.h"
#include "QVCredits.h"
#include "QVSettings.h"

namespace {
constexpr char kLastUpdateTime[] = "lastUpdateTime";
constexpr double kNever = std::numeric_limits<double>::infinity();
constexpr double kMostPeriods = 1e9;  // enough for any bound, whatever a damaged clock says
}  // namespace

void QVTrialsManager::init() {
  const Value clock = QVSettings->read(params.key);
  if (!clock[kLastUpdateTime].isNumber()) setLastUpdateTime(app().clock.wallSeconds(), false);
}

double QVTrialsManager::getLastUpdateTime() const {
  return QVSettings->read(params.key)[kLastUpdateTime].get(app().clock.wallSeconds());
}

double QVTrialsManager::elapsed() const { return app().clock.wallSeconds() - getLastUpdateTime(); }

void QVTrialsManager::setLastUpdateTime(double time, bool dontSave) {
  Record clock = QVSettings->read(params.key, Record());
  clock.set(kLastUpdateTime, time);
  QVSettings->write(params.key, clock, dontSave);
}

void QVTrialsManager::check(bool dontSave) {
  const bool isFull = params.trialsForUpdate > 0 ? isMaxed() : params.trialsForUpdate < 0 && isMin();
  if (isFull) setLastUpdateTime(app().clock.wallSeconds(), true);  // the first period starts when a unit is missing
  // The clock is saved with the credits: a program that is killed then gives them only once.
  if (const std::int64_t periods = takePeriods(dontSave)) update(periods, dontSave);
}

std::int64_t QVTrialsManager::takePeriods(bool dontSave) {
  const double passed = elapsed();
  if (passed < params.updateTime) return 0;
  setLastUpdateTime(app().clock.wallSeconds(), dontSave);
  return static_cast<std::int64_t>(std::min(kMostPeriods, passed / params.updateTime));
}

void QVTrialsManager::update(std::int64_t times, bool dontSave) {
  const std::int64_t current = getCurrentTrials();
  const std::int64_t room = params.maxTrials - current;
  const std::int64_t delta = std::max(params.minTrials - current, std::min(room, params.trialsForUpdate * times));
  if (delta != 0) QVCredits->addCredits(params.trialsCredit, delta, dontSave);
}

double QVTrialsManager::timeToUpdate() const { return params.updateTime - elapsed(); }

std::int64_t QVTrialsManager::getCurrentTrials() const { return QVCredits->getCredits(params.trialsCredit); }

std::int64_t QVTrialsManager::addCurrentTrials(std::int64_t amount) {
  return QVCredits->addCredits(params.trialsCredit, amount);
}

double QVTrialsManager::timeToTrials(std::int64_t trials) const {
  const std::int64_t missing = trials - getCurrentTrials();
  const std::int64_t rate = params.trialsForUpdate;
  if (missing == 0) return 0;
  if (rate == 0 || (missing > 0) != (rate > 0)) return kNever;
  if (rate > 0 ? isMaxed() : isMin()) return 0;
  return static_cast<double>(missing) * params.updateTime / static_cast<double>(rate);
}

QVTrialsManager::ElapsedTime QVTrialsManager::checkForNegativeTime(bool shouldFix) {
  const double seconds = elapsed();
  if (seconds < 0 && shouldFix) setLastUpdateTime(app().clock.wallSeconds(), true);
  return {.isNegative = seconds < 0, .absolute = std::abs(seconds), .seconds = seconds};
}
