/*
 * Throws out particles from a described fountain, moves them on every "frame" event and draws them
 * between their start and finish looks. The flag emitting says whether new ones come out, moving
 * whether the listener is registered; start, pause, resume and stop only change these two and the
 * counters. move ages and removes particles before emit adds new ones, and takes the listener off
 * once nothing is left to do.
 */
#include "ParticleEmitter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Application.h"
#include "Canvas.h"
#include "Clock.h"
#include "Random.h"
#include "Textures.h"

namespace {

constexpr std::size_t kMostParticles = 5000;  // whatever a document asks for
constexpr double kShortestLife = 0.001;

double numberIn(const Value& description, const std::string& key, double otherwise = 0) {
  return description[key].get(otherwise);
}

Colour colourIn(const Value& description, const std::string& key) {
  return {numberIn(description, key + "Red", 1), numberIn(description, key + "Green", 1),
          numberIn(description, key + "Blue", 1), numberIn(description, key + "Alpha", 1)};
}

}  // namespace

ParticleEmitter::ParticleEmitter(const Value& description)
    : name(description["configName"].get("")),
      duration(numberIn(description, "duration")),
      emissionRate(numberIn(description, "emissionRate")),
      lifespan{numberIn(description, "particleLifespan"), numberIn(description, "particleLifespanVariance")},
      speed{numberIn(description, "speed"), numberIn(description, "speedVariance")},
      angle{numberIn(description, "angle"), numberIn(description, "angleVariance")},
      startColour(colourIn(description, "startColor")),
      finishColour(colourIn(description, "finishColor")) {
  // The picture comes first because its width is the default start size, which in turn is the
  // default finish size.
  if (const auto picture = description["textureFileName"].as<std::string>()) texture = app().textures.load(*picture);
  startSize = numberIn(description, "startSize", texture ? texture->unitWidth : 0);
  finishSize = numberIn(description, "finishSize", startSize);
}

ParticleEmitter::~ParticleEmitter() = default;

// Spreads evenly to both sides of the middle: for 10 with a variance of 2, a random 0.75 gives 10
// + 2 * 0.5 = 11.
double ParticleEmitter::Range::draw() const { return middle + variance * (2 * app().random.real() - 1); }

void ParticleEmitter::start() {
  // The counters begin anew only when emission had ended, so that a start after a pause uses up
  // the rest of the duration.
  if (!emitting) emittedFor = particlesToEmit = 0;
  emitting = texture != nullptr;
  resume();
}

void ParticleEmitter::pause() {
  moving = false;
  app().events.removeListener("frame", *this, &ParticleEmitter::move);
}

void ParticleEmitter::resume() {
  // The test of moving keeps the listener from being added twice. An emitter with nothing to emit
  // and nothing in the air needs no frames.
  if (moving || isDestroyed() || (!emitting && particles.empty())) return;
  moving = true;
  // Without this the first frame would count the whole pause as time flown.
  lastTime = app().clock.now();
  app().events.addListener("frame", *this, &ParticleEmitter::move);
}

void ParticleEmitter::stop() {
  emitting = false;
  // Also sets a paused emitter going again, so that what is in the air can fly out. The qualified
  // call passes by an override in a derived class.
  ParticleEmitter::resume();
}

void ParticleEmitter::onDestroy() { ParticleEmitter::pause(); }

void ParticleEmitter::move(FrameEvent& event) {
  // The event's time is in milliseconds; lastTime takes the new time in the same step.
  const double seconds = (event.time - std::exchange(lastTime, event.time)) / 1000;
  for (Particle& particle : particles) {
    particle.age += seconds;
    particle.place.x += particle.speed.x * seconds;
    particle.place.y += particle.speed.y * seconds;
  }
  std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.lifespan; });
  if (emitting) emit(seconds);
  if (!emitting && particles.empty()) ParticleEmitter::pause();
}

void ParticleEmitter::emit(double seconds) {
  // The frame in which the duration ends counts only in part: with a duration of 1, 0.9 used and a
  // frame of 0.25 seconds, 0.1 is left.
  const double left = duration < 0 ? seconds : std::min(seconds, duration - emittedFor);
  emittedFor += seconds;
  emitting = duration < 0 || emittedFor < duration;
  // The fraction is carried to the next frame: 1.5 due makes one particle now and leaves 0.5.
  for (particlesToEmit += emissionRate * left; particlesToEmit >= 1 && particles.size() < kMostParticles;
       --particlesToEmit) {
    const double way = angle.draw() * std::numbers::pi / 180, pace = speed.draw();
    particles.push_back({.place = {},
                         .speed = {std::sin(way) * pace, -std::cos(way) * pace},
                         .age = 0,
                         .lifespan = std::max(lifespan.draw(), kShortestLife)});
  }
  // At the limit the particles that found no room are dropped, or they would all burst out as soon
  // as there is some.
  particlesToEmit = std::min(particlesToEmit, 1.0);
}

void ParticleEmitter::draw(Canvas& canvas, const Transform& toContent, double shownAlpha) {
  if (!texture || texture->unitWidth <= 0) return;
  const double proportion = texture->unitHeight / texture->unitWidth;
  for (const auto& [place, pace, age, life] : particles) {
    // Stays below 1, since move has erased whatever reached its lifespan.
    const double part = age / life;
    const auto between = [part](double first, double last) { return first + (last - first) * part; };
    // Half the width, as the box reaches that far to both sides of the place.
    const double width = between(startSize, finishSize) / 2, height = width * proportion;
    const Colour colour = {between(startColour.r, finishColour.r), between(startColour.g, finishColour.g),
                           between(startColour.b, finishColour.b), between(startColour.a, finishColour.a) * shownAlpha};
    canvas.draw({texture.get(), {0, 0, 1, 1}, {place.x - width, place.y - height, place.x + width, place.y + height}},
                toContent, colour, blendMode);
  }
}
