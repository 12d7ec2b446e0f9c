#pragma once

#include <string>
#include <vector>

#include "Emitter.h"
#include "Events.h"
#include "FXField.h"
#include "Handle.h"
#include "ParticleType.h"

class Particle;

/// Sent to the application's listeners when a particle dies whose emitter had a listener at its birth.
struct ParticleKilledEvent : Event {
  ParticleKilledEvent() : Event("particleKilled") {}
  double x = 0, y = 0, rotation = 0, alpha = 0, scale = 0;
  double xSpeed = 0, ySpeed = 0;  ///< units per millisecond
  std::string typeName, emitterName;
  std::size_t particleIndex = 0;
};

/// Sparks, dust and smoke: emitters give birth to particles of the types that are attached to them, and every frame
/// moves them on. All is found by names that the callers choose; what goes wrong is printed, and never an error.
///
///     QVParticles->CreateParticleType("dust", {{"imagePath", "dust.png"}, {"velocityStart", 40}, {"lifeTime", 800}});
///     QVParticles->CreateEmitter("feet", x, y);
///     QVParticles->AttachParticleType("feet", "dust", 150, 1000);   // 150 a second, for a second
///     QVParticles->StartEmitter("feet");
///
/// Particles are born into the group that their emitter stands in. Those whose group goes end with it.
class ParticleEngine : public Counted {
 public:
  ParticleEngine();

  // --- emitters ---

  void CreateEmitter(const std::string& name, double x, double y, double rotation = 0, bool visible = false,
                     bool loop = false, bool autoDestroy = false);
  /// Nothing when there is none. It can be placed and moved like any group.
  Ref<Emitter> GetEmitter(const std::string& name) const;
  /// In one-shot mode all of a second's particles come at once.
  void StartEmitter(const std::string& name, bool oneShotMode = false);
  void StopEmitter(const std::string& name);
  void DeleteEmitter(const std::string& name);
  std::optional<bool> EmitterIsActive(const std::string& name) const;
  void SetEmitterScale(const std::string& name, double scale);
  std::optional<double> GetEmitterScale(const std::string& name) const;
  /// The listener hears of the particles that die; an empty one ends that.
  void SetEmitterListener(const std::string& name, std::function<void(ParticleKilledEvent&)> listener = {});
  void SetEmitterSound(const std::string& name, const Ref<Sound>& sound = {}, double soundDelay = 0,
                       bool autoStop = false, int channel = 1, int loops = 0);
  /// From now on it stands where the target does.
  void SetEmitterTarget(const std::string& name, const Ref<DisplayObject>& target = {}, bool followRotation = false,
                        double followRotationOffset = 0, double xOffset = 0, double yOffset = 0);
  void SetEmitterColor(double r, double g, double b);
  std::size_t CountEmitters(bool activeOnly = false) const;
  void ListEmitters() const;

  // --- types of particles ---

  void CreateParticleType(const std::string& name, const Record& properties);
  void SetParticleProperty(const std::string& name, const std::string& property, const Value& value);
  /// For whoever has changed the lists by which the type was described, such as its colour.
  void PrepareParticleSettings(const std::string& name);
  /// The type's particles live on.
  void DeleteParticleType(const std::string& name);
  /// So many particles a second, for so many milliseconds, after a delay.
  void AttachParticleType(const std::string& emitterName, const std::string& particleName, double emissionRate,
                          double duration, double startDelay = 0);
  /// One type, or all of them.
  void DetachParticleTypes(const std::string& emitterName, const std::string& particleName = {},
                           bool keepSound = false);
  void ChangeEmissionRate(const std::string& emitterName, const std::string& particleName, double emissionRate);

  // --- particles ---

  /// By its slot, from 1.
  Ref<DisplayObject> GetParticle(std::size_t index) const;
  std::size_t GetMaxParticles() const { return particles.size(); }
  std::size_t CountParticles() const { return gParticlesRendered; }
  void DeleteParticle(std::size_t index);
  /// Those of one emitter, or all.
  void ClearParticles();
  void ClearParticles(const std::string& emitterName);

  // --- fields and shapes ---

  void CreateFXField(const std::string& name, FXMode mode = FXMode::kAttract, double x = 0, double y = 0,
                     double strength = 1, double radius = 1, bool visible = false, double fxID = 0);
  Ref<FXField> GetFXField(const std::string& name) const;
  void EnableFXField(const std::string& name, bool state);
  void DeleteFXField(const std::string& name);
  void AddFXListener(const std::string& name, std::function<void(FXEvent&)> listener);
  void RemoveFXListener(const std::string& name);
  /// Particles start on a chain of lines: a width and an angle for each.
  void DefineEmissionShape(const std::string& name, const std::vector<double>& lines, bool useEmitterRotation = false,
                           bool cornersOnly = false, bool visible = false);
  void DeleteEmissionShape(const std::string& name);

  // --- the engine ---

  void StartAutoUpdate();
  void StopAutoUpdate();
  void Update();
  /// All stands still, as if no time passed.
  void Freeze(bool bySystem = false);
  /// The system doesn't wake what a caller has frozen.
  void WakeUp(bool bySystem = false);
  void CleanUp();
  void EnableDebug(bool state) { debug = state; }

  bool debug = false;
  double gGravity = 0.98;
  double timeScale = 1;
  Colour gFXFieldColor{0, 1, 1};  ///< of the fields that are made from now on

 private:
  enum class Frozen { kNot, kByCaller, kBySystem };

  template <class... Given>
  void tell(const char* text, const Given&... arguments) const;
  template <class... Given>
  void warn(const char* text, const Given&... arguments) const;
  Emitter* emitterOr(const std::string& name, const char* warning) const;

  double engineTime() const;
  void emit(const Ref<Emitter>& emitter, double now, double step);
  void finish(const Emitter& emitter);
  void add(const Ref<Particle>& born);
  void kill(std::size_t slot);

  // In the order in which they were made.
  std::vector<Ref<Emitter>> emitters;
  std::vector<Ref<ParticleType>> types;
  std::vector<Ref<FXField>> fields;
  std::vector<Ref<Particle>> particles;  ///< a free slot holds nothing
  std::size_t firstFree = 0;             ///< no slot before it is free

  Colour markerColour{1};
  double gLastTime = 0, gSuspTime = 0, gLostTime = 0;
  Frozen gSystemFrozen = Frozen::kNot;
  std::size_t gParticlesRendered = 0;
  bool gCleanUpCalled = false;
  ListenerId frameListener = ListenerId::kNone;

 protected:
  ~ParticleEngine() override;
};

inline constexpr Handle<ParticleEngine> QVParticles{"qvenginelibrary.QVParticles"};
