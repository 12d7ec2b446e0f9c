#include "QVChronometer.h"

#include <algorithm>
#include <cmath>

#include "Clock.h"

namespace {

constexpr char kChronometerTimer[] = "kChronometerTimer";

double secondsNow() { return app().clock.now() / 1000; }

}  // namespace

ChronometerEvent::ChronometerEvent(QVChronometer& chronometer, bool isTimeUp)
    : Event(kChronometerEvent),
      phase(isTimeUp ? "timeUp" : "timeChanged"),
      target(chronometer),
      tick(chronometer.params.tick),
      time(chronometer.time),
      tickCount(chronometer.tickCount) {
  if (!isTimeUp) elapsedTime = chronometer.elapsedTime;
}

QVChronometer::QVChronometer(const Params& params) : params(params) { reset(); }

void QVChronometer::start() {
  stop();
  stoped = false;
  startTimer(
      kChronometerTimer, std::abs(params.tick), [this] { tickEvent(); }, 0);
}

void QVChronometer::stop() {
  paused = false;
  stoped = true;
  stopTimer(kChronometerTimer);
}

void QVChronometer::pause() {
  if (paused || stoped) return;
  paused = true;
  pauseTimer(kChronometerTimer);
  update();
}

void QVChronometer::resume() {
  if (!paused || stoped) return;
  paused = false;
  referenceTime = secondsNow();
  resumeTimer(kChronometerTimer);
}

void QVChronometer::reset() {
  tickCount = 0;
  elapsedTime = 0;
  referenceTime = secondsNow();
  setTime(params.initialTime);
}

void QVChronometer::tickEvent() {
  ++tickCount;
  update();
}

void QVChronometer::update() {
  const double passed = secondsNow() - referenceTime;
  referenceTime = secondsNow();
  params.countdown ? decreaseTime(passed) : increaseTime(passed);
}

void QVChronometer::incrementTime(double seconds) {
  elapsedTime += std::abs(seconds);
  setTime(time + seconds);
}

void QVChronometer::setTime(double seconds) {
  time = std::max(params.minTime, std::min(seconds, params.maxTime));
  ChronometerEvent event(*this, params.countdown ? seconds <= params.minTime : seconds >= params.maxTime);
  app().events.dispatch(event);
}
