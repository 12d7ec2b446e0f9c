#include "ParticlePreset.h"

#include <utility>

#include "ImageSheets.h"
#include "QVScreenDimensions.h"
#include "Sheets.h"

namespace {

constexpr double kWindow = 1000;

Record stardust(std::initializer_list<std::pair<Key, Value>> differences) {
  Record properties = {
      {"ImageSheet", newImageSheet(kGameSheet)},
      {"frames", Record::list({"part_stardust"})},
      {"directionVariation", 360},
      {"rotationVariation", 360},
      {"rotationChange", 100},
      {"fadeInSpeed", 0.3},
      {"emissionShape", 2},
      {"drawArea", Record::list({double{screenLeft}, double{screenTop}, double{screenRight}, double{screenBottom}})},
      {"blendMode", "add"}};
  for (const auto& [property, value] : differences) properties.set(property, value);
  return properties;
}

}  // namespace

ParticlePreset::ParticlePreset(const Look& look)
    : particleId(look.particleId), emitterId(look.emitterId), emissionRate(look.emissionRate), loop(look.loop) {
  QVParticles->CreateParticleType(particleId, look.properties);
}

std::string ParticlePreset::newEmitter() {
  const std::string id = emitterId + std::to_string(emitters.size() + 1);
  QVParticles->CreateEmitter(id, centerX, centerY, 0, false, loop);
  QVParticles->AttachParticleType(id, particleId, emissionRate, kWindow);
  emitters.push_back(id);
  return id;
}

Ref<Emitter> ParticlePreset::retrieveEmitter() { return QVParticles->GetEmitter(newEmitter()); }

void ParticlePreset::deleteEmitters() {
  for (const std::string& id : std::exchange(emitters, {})) {
    if (!QVParticles->GetEmitter(id)) continue;
    QVParticles->StopEmitter(id);
    QVParticles->ClearParticles(id);
    QVParticles->DeleteEmitter(id);
  }
}

Value loadParticleTrail() {
  return make<ParticlePreset>(ParticlePreset::Look{.particleId = "trailParticleId",
                                                   .emitterId = "trailEmitterId",
                                                   .properties = stardust({{"velocityVariation", 40},
                                                                           {"scaleStart", 0.1},
                                                                           {"scaleVariation", 0.1},
                                                                           {"alphaStart", 0.8},
                                                                           {"alphaVariation", 0.2},
                                                                           {"fadeOutDelay", 500},
                                                                           {"fadeOutSpeed", -1.2},
                                                                           {"emissionRadius", 10},
                                                                           {"lifeTime", 1000}}),
                                                   .emissionRate = 150,
                                                   .loop = true});
}

Value loadParticleShine() {
  return make<ParticlePreset>(ParticlePreset::Look{.particleId = "particleId",
                                                   .emitterId = "emitterId",
                                                   .properties = stardust({{"velocityStart", 40},
                                                                           {"velocityVariation", 40},
                                                                           {"scaleStart", 0.6},
                                                                           {"scaleVariation", 0.4},
                                                                           {"alphaStart", 0},
                                                                           {"alphaVariation", 0.1},
                                                                           {"emissionRadius", 50},
                                                                           {"lifeTime", 30000}}),
                                                   .emissionRate = 50,
                                                   .loop = false});
}
