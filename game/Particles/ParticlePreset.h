#pragma once

#include <string>
#include <vector>

#include "QVParticles.h"

/// Stardust that is ready for use. Each call gives an emitter of its own, which the caller places, starts and stops.
class ParticlePreset : public Counted {
 public:
  struct Look {
    const char *particleId, *emitterId;
    Record properties;
    double emissionRate;  ///< particles a second
    bool loop;            ///< until it is stopped; else for a second
  };
  explicit ParticlePreset(const Look& look);

  Ref<Emitter> retrieveEmitter();
  std::string newEmitter();
  void startEmitter(const std::string& id, bool oneShotMode = false) { QVParticles->StartEmitter(id, oneShotMode); }
  void stopEmitter(const std::string& id) { QVParticles->StopEmitter(id); }
  /// All of them, and their particles.
  void deleteEmitters();

 private:
  const std::string particleId, emitterId;
  const double emissionRate;
  const bool loop;
  std::vector<std::string> emitters;
};

/// Glitter behind something small that flies.
Value loadParticleTrail();
inline constexpr Handle<ParticlePreset> ParticleTrail{"Particles.ParticleTrail"};
/// Larger, slower and longer.
Value loadParticleShine();
inline constexpr Handle<ParticlePreset> ParticleShine{"Particles.ParticleShine"};
