#include "QVParticleLoader.h"

#include <algorithm>

namespace {

constexpr const char* kChannels[] = {"Red", "Green", "Blue", "Alpha"};
constexpr char kDuration[] = "emitterDuration", kLife[] = "emitterLife";

void setColour(Record& description, const std::string& key, const std::vector<double>& channels) {
  for (std::size_t i = 0; i < std::min(channels.size(), std::size(kChannels)); ++i) {
    description.set(key + kChannels[i], channels[i]);
  }
}

double millisecondsIn(const Record& description, const char* key) { return description[key].get(0.0) * 1000; }

}  // namespace

Ref<LoadedEmitter> ParticleLoader::newEmitter(const Params& params) const {
  Record description = QVTableToFile->read(params.filePath, params.baseDir).value_or(Record());
  const std::string texture =
      params.textureFileName.empty() ? description["textureFileName"].get("") : params.textureFileName;
  description.set("configName", params.assetsPath + description["configName"].get(""));
  if (!texture.empty()) description.set("textureFileName", params.assetsPath + texture);
  setColour(description, "startColor", params.startColor);
  setColour(description, "finishColor", params.finishColor);
  return make<LoadedEmitter>(description);
}

LoadedEmitter::LoadedEmitter(const Record& description)
    : ParticleEmitter(description),
      emissionTime(millisecondsIn(description, "duration")),
      particleLife(millisecondsIn(description, "particleLifespan") +
                   millisecondsIn(description, "particleLifespanVariance")) {}

void LoadedEmitter::start() {
  if (started) return resume();
  started = true;
  stopTimer(kLife);
  if (emissionTime >= 0) startTimer(kDuration, emissionTime, [this] { stopped(); });
  ParticleEmitter::start();
}

void LoadedEmitter::pause() {
  pauseAllTimers();
  ParticleEmitter::pause();
}

void LoadedEmitter::resume() {
  resumeAllTimers();
  ParticleEmitter::resume();
}

void LoadedEmitter::stop() {
  ParticleEmitter::stop();
  if (!started) return;  // the end of a former stop is still to come
  stopAllTimers();
  started = false;
  stopped();
}

void LoadedEmitter::stopped() {
  startTimer(kLife, particleLife, [this] { ended(); });
  EmitterEvent event("stopped", *this);
  dispatch(event);
}

void LoadedEmitter::ended() {
  started = false;
  EmitterEvent event("ended", *this);
  dispatch(event);
  for (const EmitterCompletion& completion : std::exchange(completions, {})) {
    completion.callback();
    if (!completion.keepAlive) destroy();
  }
}

void LoadedEmitter::addOnCompleteToEmmiter(EmitterCompletion params) { completions.push_back(std::move(params)); }

void LoadedEmitter::onDestroy() {
  stopAllTimers();
  ParticleEmitter::onDestroy();
}
