#include "QVRealWorldClocks.h"

#include <algorithm>
#include <limits>

#include "Clock.h"

namespace {

constexpr char kUpdate[] = "kUpdate";

double now() { return app().clock.wall(); }

}  // namespace

Record RealWorldClock::toRecord() const {
  return {{"startTime", startTime}, {"endTime", endTime}, {"pauseTime", pauseTime}};
}

std::optional<RealWorldClock> RealWorldClock::fromRecord(const Value& stored) {
  const auto start = stored["startTime"].as<double>(), end = stored["endTime"].as<double>();
  if (!start || !end) return std::nullopt;
  return RealWorldClock{*start, *end, stored["pauseTime"].as<double>()};
}

QVRealWorldClocks::QVRealWorldClocks(const Params& params)
    : GameObject(params.gameObjectNotifications),
      tickDelay(params.tickDelay),
      asyncData(make<QVAsyncData>({.filename = params.filename,
                                   .dataNotifications = params.dataNotifications,
                                   .notificationsPrefix = params.notificationsPrefix,
                                   .shouldNotifyNils = false,
                                   .staticFields = params.staticFields})) {}

void QVRealWorldClocks::onStart() {
  asyncData->restoreLocalData();
  startUpdateTask(tickDelay);
}

void QVRealWorldClocks::onStop() {
  stopAllTimers();
  asyncData->hibernateData();
}

void QVRealWorldClocks::startUpdateTask(double tick) {
  startTimer(
      kUpdate, tick, [this] { update(); }, 0);
}

// --- the clocks ----------------------------------------------------------------------------------------------------

std::optional<RealWorldClock> QVRealWorldClocks::getClock(const std::string& key) const {
  return RealWorldClock::fromRecord(asyncData->getLocalData(key));
}

void QVRealWorldClocks::setAbsoluteClock(const std::string& key, const RealWorldClock& clock, bool dontSave) {
  if (dontSave) {
    asyncData->writeLocalData(key, clock.toRecord());
  } else {
    asyncData->writeLocalDataAndSave(key, clock.toRecord());
  }
}

void QVRealWorldClocks::setClock(const std::string& key, double deltaTime, bool dontSave) {
  setAbsoluteClock(key, {.startTime = now(), .endTime = now() + deltaTime / 1000}, dontSave);
}

void QVRealWorldClocks::clearClock(const std::string& key) { asyncData->writeLocalDataAndSave(key, nullptr); }
void QVRealWorldClocks::clearAllClocks() { asyncData->clearLocalDataAndSave(); }

void QVRealWorldClocks::pauseClock(const std::string& key, std::optional<double> pauseTime, bool dontSave) {
  std::optional<RealWorldClock> clock = getClock(key);
  if (!clock || clock->pauseTime) return;
  clock->pauseTime = pauseTime.value_or(now());
  setAbsoluteClock(key, *clock, dontSave);
}

void QVRealWorldClocks::resumeClock(const std::string& key, std::optional<double> resumeTime, bool dontSave) {
  const std::optional<RealWorldClock> clock = getClock(key);
  if (!clock || !clock->pauseTime) return;
  const double pause = resumeTime.value_or(now()) - *clock->pauseTime;
  setAbsoluteClock(key, {.startTime = clock->startTime + pause, .endTime = clock->endTime + pause}, dontSave);
}

void QVRealWorldClocks::scaleClockRelativeTo(const std::string& key, double scale, double anchorTime, bool dontSave) {
  std::optional<RealWorldClock> clock = getClock(key);
  if (!clock) return;
  const double anchor = clock->pauseTime.value_or(anchorTime);
  clock->startTime = (clock->startTime - anchor) * scale + anchor;
  clock->endTime = (clock->endTime - anchor) * scale + anchor;
  setAbsoluteClock(key, *clock, dontSave);
}

void QVRealWorldClocks::scaleClock(const std::string& key, double scale, bool dontSave) {
  scaleClockRelativeTo(key, scale, now(), dontSave);
}

void QVRealWorldClocks::translateClock(const std::string& key, double translationTime, bool dontSave) {
  std::optional<RealWorldClock> clock = getClock(key);
  if (!clock) return;
  clock->startTime += translationTime;
  clock->endTime += translationTime;
  if (clock->pauseTime) *clock->pauseTime += translationTime;
  setAbsoluteClock(key, *clock, dontSave);
}

QVRealWorldClocks::Values QVRealWorldClocks::getValuesOf(const RealWorldClock& clock) {
  const double current = now();
  const double paused = clock.pauseTime ? current - *clock.pauseTime : 0;
  const double start = clock.startTime + paused, end = clock.endTime + paused;
  const bool isInstant = start == end && current == start;
  return {.elapsedFraction = isInstant ? 1 : (current - start) / (end - start),
          .currentTime = current,
          .startTime = start,
          .endTime = clock.pauseTime ? std::numeric_limits<double>::infinity() : end};
}

double QVRealWorldClocks::clampElapsedFraction(double fraction) { return std::clamp(fraction, 0.0, 1.0); }
