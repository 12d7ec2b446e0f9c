#pragma once

#include <string>
#include <vector>

#include "DisplayObject.h"
#include "Value.h"

class Texture;
struct FrameEvent;

/// A fountain of small pictures that a JSON document describes. Whatever is missing has its default; without a picture
/// nothing comes out. What is in the air moves with the emitter.
///
///     configName                                      what readers of the stage call it
///     textureFileName                                 the picture
///     duration                                        seconds for which it emits; negative is without end
///     emissionRate                                    particles a second
///     particleLifespan, particleLifespanVariance      seconds, more or less
///     speed, speedVariance                            units a second
///     angle, angleVariance                            degrees clockwise, 0 is up
///     startSize, finishSize                           width in units
///     startColorRed ... Alpha, finishColorRed ...     from 0 to 1
class ParticleEmitter : public DisplayObject {
 public:
  explicit ParticleEmitter(const Value& description);

  /// Emits from now on, or goes on after a pause.
  virtual void start();
  /// Everything stands still.
  virtual void pause();
  virtual void resume();
  /// Nothing more comes out; what is in the air flies on.
  virtual void stop();
  bool isEmitting() const { return emitting; }
  std::size_t numParticles() const { return particles.size(); }

  void setWidth(double) override {}
  void setHeight(double) override {}
  const char* kindName() const override { return "emitter"; }
  std::string label() const override { return name; }
  Bounds localBounds() const override { return {}; }
  void draw(Canvas& canvas, const Transform& toContent, double shownAlpha) override;

 protected:
  ~ParticleEmitter() override;
  void onDestroy() override;

 private:
  struct Particle {
    Point place, speed;
    double age, lifespan;
  };
  /// More or less than the middle one.
  struct Range {
    double middle, variance;
    double draw() const;
  };

  void move(FrameEvent& event);
  void emit(double seconds);

  std::string name;
  Ref<Texture> texture;
  double duration, emissionRate;
  Range lifespan, speed, angle;
  double startSize, finishSize;
  Colour startColour, finishColour;

  std::vector<Particle> particles;
  bool emitting = false, moving = false;
  double emittedFor = 0, particlesToEmit = 0;
  double lastTime = 0;
};
