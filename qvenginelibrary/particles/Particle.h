#pragma once

#include <array>
#include <string>
#include <vector>

#include "Emitter.h"
#include "FXField.h"
#include "ParticleType.h"

/// One particle on its way: where it is, and what moves and ends it. All else is asked of its type.
class Particle : public Counted {
 public:
  /// The object lies where the particle starts.
  Particle(const Ref<DisplayObject>& shown, ParticleType& kind, const Emitter& emitter, double now);
  /// Turns it, and sends it off from the place where it comes from.
  void setOut(Point from, double rotation, double gravity);

  /// Goes on for so many milliseconds. The object may be gone then, with its group or by who listens to the fields.
  void live(const std::vector<Ref<FXField>>& fields, double now, double step);

  const Ref<DisplayObject> object;
  const Ref<ParticleType> type;
  const std::string emitterName;
  const bool hasListener;
  double killTime;
  double xSpeed = 0, ySpeed = 0;

 private:
  void move(double now, double step);
  void turnRandomly(double now);
  void turnTo(double degrees);
  void fade(double now, double step);
  void obey(const Ref<FXField>& acting, double now, double step);
  void tellField(FXField& field, bool isInside);
  void colour(double step);
  void keepInArea(double now);

  bool isPhysicsParticle() const { return object->body != nullptr; }
  Point placeInContent() const;

  double fadeOutTime, scaleOutTime;
  double alfa, alphaMax, alphaMin, scale;
  double emitterAlpha, emitterScale;
  double weight = 0;
  double lastX, lastY;
  std::array<double, 3> currColor;
  double lastRandomMotion = -1000;  ///< long ago: random motion begins at once
  double nextRandomDir = 0, currRandomDir = 0;
  double currFXField = 0;
};

/// Comes out of the emitter. Nothing when the type has neither picture nor text, or its group has gone.
Ref<Particle> newParticle(const Emitter& emitter, ParticleType& type, double gravity, double now);
