#pragma once

#include <string>
#include <vector>

#include "Callback.h"
#include "ParticleEmitter.h"
#include "QVTableToFile.h"
#include "QVTimer.h"

class LoadedEmitter;

/// Of phase "stopped" when nothing more comes out, and "ended" when the last particles are gone.
struct EmitterEvent : Event {
  EmitterEvent(std::string phase, LoadedEmitter& sender) : Event("emitter"), phase(std::move(phase)), target(sender) {}
  std::string phase;
  LoadedEmitter& target;
};

struct EmitterCompletion {
  bool keepAlive = false;
  Callback<> callback{};
};

/// An emitter of the engine that tells when it is over. Its own timers pause and end with it.
class LoadedEmitter : public ParticleEmitter, public TimerControls {
 public:
  explicit LoadedEmitter(const Record& description);

  /// One that has started goes on, and is over when it would have been.
  void start() override;
  void pause() override;
  void resume() override;
  void stop() override;
  /// Until "ended".
  bool isStarted() const { return started; }

  /// Removes the emitter when it has ended, unless it is kept alive to be started again.
  void addOnCompleteToEmmiter(EmitterCompletion params = {});

 protected:
  void onDestroy() override;

 private:
  void stopped();
  void ended();

  const double emissionTime, particleLife;  ///< milliseconds; a negative one is without end
  bool started = false;
  std::vector<EmitterCompletion> completions;
};

/// Makes emitters from JSON files. The pictures lie in one folder.
///
///     auto smoke = insert(QVParticleLoader->newEmitter({.filePath = "assets/Particles/smoke.json"}));
///     smoke->addOnCompleteToEmmiter();
///     smoke->start();
class ParticleLoader : public Counted {
 public:
  struct Params {
    std::string filePath = kDefaultFileName;
    Directory baseDir = Directory::kResource;
    std::string assetsPath = "assets/Particles/";
    std::string textureFileName{};                    ///< in the place of the file's own
    std::vector<double> startColor{}, finishColor{};  ///< red, green, blue and alpha in the place of the file's own
  };
  /// From a file that is missing or damaged comes an emitter that emits nothing and ends at once.
  Ref<LoadedEmitter> newEmitter(const Params& params) const;
};

inline constexpr Handle<ParticleLoader> QVParticleLoader{"qvenginelibrary.QVParticleLoader"};
