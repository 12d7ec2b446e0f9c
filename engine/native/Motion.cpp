#include "Motion.h"

#include <SDL.h>

#include <cmath>
#include <utility>

#include "Application.h"
#include "Clock.h"

namespace {

/// A device that lies flatter than this keeps its orientation; one that leans to a side takes that as its lower edge
/// when so much of the pull goes there. Between two sides the last one stays.
constexpr double kFlat = 0.5, kClearSide = 0.8;

/// What a frame leaves of the old pull: the sensor doesn't tell it from the shaking of a hand.
constexpr double kSteadiness = 0.9;

Orientation orientationOf(Point pull, Orientation last) {
  const double length = std::hypot(pull.x, pull.y);
  if (length < kFlat) return last;
  if (-pull.y > kClearSide * length) return Orientation::kPortrait;
  if (pull.y > kClearSide * length) return Orientation::kPortraitUpsideDown;
  if (pull.x > kClearSide * length) return Orientation::kLandscapeLeft;
  if (-pull.x > kClearSide * length) return Orientation::kLandscapeRight;
  return last;
}

}  // namespace

/// The first accelerometer of the device, if it has one.
class Motion::Sensor {
 public:
  Sensor() {
    if (SDL_InitSubSystem(SDL_INIT_SENSOR) != 0) return;
    isStarted = true;
    for (int i = 0; i < SDL_NumSensors() && !sensor; ++i) {
      if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL) sensor = SDL_SensorOpen(i);
    }
  }
  ~Sensor() {
    if (sensor) SDL_SensorClose(sensor);
    if (isStarted) SDL_QuitSubSystem(SDL_INIT_SENSOR);
  }
  Sensor(const Sensor&) = delete;

  /// What the device is held up with, turned into what pulls it.
  std::optional<Point> pull() const {
    float held[3] = {};
    if (!sensor || SDL_SensorGetData(sensor, held, 3) != 0) return {};
    return Point{-held[0] / SDL_STANDARD_GRAVITY, -held[1] / SDL_STANDARD_GRAVITY};
  }

 private:
  bool isStarted = false;
  SDL_Sensor* sensor = nullptr;
};

Motion::Motion(bool isFake) : isFake(isFake) {}
Motion::~Motion() = default;

void Motion::setFrequency(double readingsPerSecond) {
  interval = readingsPerSecond > 0 ? 1000 / readingsPerSecond : 0;
  due = app().clock.now() + interval;
  if (interval == 0) {
    sensor.reset();
  } else if (!isFake && !sensor) {
    sensor = std::make_unique<Sensor>();
  }
}

void Motion::feed(Point gravity, Point instant) {
  pull = gravity;
  shake = instant;
}

void Motion::update() {
  if (sensor) read();
  if (pull) turn();
  const double now = app().clock.now();
  if (interval == 0 || !pull || now < due) return;
  due += interval;
  if (due <= now) due = now + interval;
  const Point felt = std::exchange(shake, {});
  AccelerometerEvent reading(*pull, felt);
  app().events.dispatch(reading);
}

void Motion::read() {
  const std::optional<Point> sensed = sensor->pull();
  if (!sensed) return;
  const Point last = pull.value_or(*sensed);
  const Point steady{std::lerp(sensed->x, last.x, kSteadiness), std::lerp(sensed->y, last.y, kSteadiness)};
  feed(steady, {sensed->x - steady.x, sensed->y - steady.y});
}

void Motion::turn() {
  const Orientation now = orientationOf(*pull, held);
  if (now == std::exchange(held, now)) return;
  OrientationEvent turned(now);
  app().events.dispatch(turned);
}
