#include "QVParticles.h"

#include <algorithm>
#include <cmath>

#include "Clock.h"
#include "Console.h"
#include "Format.h"
#include "Particle.h"
#include "Random.h"

namespace {

/// Nothing when there is none of this name.
template <class T>
Ref<T> named(const std::vector<Ref<T>>& all, const std::string& name) {
  const auto found = std::ranges::find_if(all, [&](const Ref<T>& one) { return one->name == name; });
  return found == all.end() ? nullptr : *found;
}

}  // namespace

template <class... Given>
void ParticleEngine::warn(const char* text, const Given&... arguments) const {
  app().console.print(formatText(text, arguments...));
}
template <class... Given>
void ParticleEngine::tell(const char* text, const Given&... arguments) const {
  if (debug) warn(text, arguments...);
}

ParticleEngine::ParticleEngine() {
  app().events.addListener("system", *this, [this](SystemEvent& event) {
    if (event.type == "suspend") Freeze(true);
    if (event.type == "resume") WakeUp(true);
  });
}
ParticleEngine::~ParticleEngine() = default;

// --- emitters --------------------------------------------------------------------------------------------------------

Ref<Emitter> ParticleEngine::GetEmitter(const std::string& name) const { return named(emitters, name); }

Emitter* ParticleEngine::emitterOr(const std::string& name, const char* warning) const {
  const Ref<Emitter> emitter = named(emitters, name);
  if (!emitter) warn(warning, name);
  return emitter.get();
}

void ParticleEngine::CreateEmitter(const std::string& name, double x, double y, double rotation, bool visible,
                                   bool loop, bool autoDestroy) {
  if (named(emitters, name)) {
    return warn("!!! Particles.CreateEmitter(): EMITTER '%s' NOT CREATED - (ALREADY EXISTS)! NAME MUST BE UNIQUE.",
                name);
  }
  if (std::exchange(gCleanUpCalled, false)) gLastTime = 0;
  const auto emitter = app().stage.insert(make<Emitter>(name, markerColour));
  emitter->x = x;
  emitter->y = y;
  emitter->rotation = rotation;
  emitter->isVisible = visible;
  emitter->loop = loop;
  emitter->autoDestroy = autoDestroy;
  emitters.push_back(emitter);
  tell("--> Particles.CreateEmitter(): ADDED EMITTER '%s'", name);
}

void ParticleEngine::StartEmitter(const std::string& name, bool oneShotMode) {
  if (gSystemFrozen != Frozen::kNot) {
    return warn("!!! Particles.StartEmitter(): CANNOT START EMITTER WHILE SYSTEM IS FROZEN. RESUME FIRST!");
  }
  Emitter* const emitter = emitterOr(name, "!!! Particles.StartEmitter(): EMITTER '%s' NOT FOUND!");
  if (!emitter) return;
  emitter->active = true;
  emitter->startTime = engineTime();
  emitter->oneShot = oneShotMode;
  emitter->soundChannel = 0;
  for (Emitter::Attached& attached : emitter->attached) {
    attached.startTime = emitter->startTime + attached.delay;
    attached.endTime = attached.startTime + attached.duration;
    attached.particlesToEmit = 0;
    attached.active = true;
  }
  tell("--> Particles.StartEmitter(): EMITTER '%s' STARTED.", name);
}

void ParticleEngine::StopEmitter(const std::string& name) {
  Emitter* const emitter = emitterOr(name, "!!! Particles.StopEmitter(): EMITTER '%s' NOT FOUND!");
  if (!emitter) return;
  if (emitter->soundAutoStop && emitter->soundChannel > 0) app().audio.stop(std::exchange(emitter->soundChannel, 0));
  for (Emitter::Attached& attached : emitter->attached) attached.active = false;
  emitter->active = false;
  tell("--> Particles.StopEmitter(): EMITTER '%s' STOPPED.", name);
}

void ParticleEngine::DeleteEmitter(const std::string& name) {
  const Ref<Emitter> emitter(
      emitterOr(name, "!!! Particles.DeleteEmitter(): COULD NOT DELETE EMITTER '%s' (NOT FOUND)"));
  if (!emitter) return;
  app().events.removeListener(emitter->listener);
  DeleteEmissionShape(name);
  std::erase(emitters, emitter);
  emitter->attached.clear();
  emitter->sound = {};
  emitter->destroy();
  tell("--> Particles.DeleteEmitter(): DELETED EMITTER '%s'", name);
}

std::optional<bool> ParticleEngine::EmitterIsActive(const std::string& name) const {
  const Emitter* const emitter = emitterOr(name, "!!! Particles.EmitterIsActive(): COULD NOT FIND EMITTER '%s'");
  return emitter ? std::optional(emitter->active) : std::nullopt;
}

void ParticleEngine::SetEmitterScale(const std::string& name, double scale) {
  Emitter* const emitter = emitterOr(name, "!!! Particles.SetEmitterScale(): COULD NOT FIND EMITTER '%s'");
  if (emitter) emitter->scale = emitter->xScale = emitter->yScale = scale;
}

std::optional<double> ParticleEngine::GetEmitterScale(const std::string& name) const {
  const Emitter* const emitter = emitterOr(name, "!!! Particles.GetEmitterScale(): COULD NOT FIND EMITTER '%s'");
  return emitter ? std::optional(emitter->scale) : std::nullopt;
}

void ParticleEngine::SetEmitterListener(const std::string& name, std::function<void(ParticleKilledEvent&)> listener) {
  Emitter* const emitter = emitterOr(name, "!!! Particles.SetEmitterListener(): COULD NOT FIND EMITTER '%s'");
  if (!emitter) return;
  app().events.removeListener(std::exchange(emitter->listener, ListenerId::kNone));
  if (!listener) return;
  emitter->listener = app().events.addListener(
      "particleKilled", *this, [listener = std::move(listener)](ParticleKilledEvent& event) { listener(event); });
}

void ParticleEngine::SetEmitterSound(const std::string& name, const Ref<Sound>& sound, double soundDelay, bool autoStop,
                                     int channel, int loops) {
  Emitter* const emitter =
      emitterOr(name, "!!! Particles.SetEmitterSound(): COULD NOT FIND EMITTER '%s' OR MISSING SOUND ID.");
  if (!emitter) return;
  emitter->sound = sound;
  emitter->soundDelay = sound ? soundDelay : 0;
  emitter->soundAutoStop = sound && autoStop;
  emitter->soundOptionChannel = channel;
  emitter->soundLoops = loops;
  tell(sound ? "--> Particles.SetEmitterSound(): ATTACHED SOUND TO EMITTER '%s'."
             : "--> Particles.SetEmitterSound(): REMOVED SOUND FROM EMITTER '%s'.",
       name);
}

void ParticleEngine::SetEmitterTarget(const std::string& name, const Ref<DisplayObject>& target, bool followRotation,
                                      double followRotationOffset, double xOffset, double yOffset) {
  Emitter* const emitter = emitterOr(name, "!!! Particles.FollowTarget(): EMITTER '%s' NOT FOUND.");
  if (!emitter) return;
  emitter->followObject = target;
  emitter->followRotation = target && followRotation;
  emitter->followRotationOffset = target ? followRotationOffset : 0;
  if (!target) return;
  emitter->followXOff = xOffset;
  emitter->followYOff = yOffset;
}

void ParticleEngine::SetEmitterColor(double r, double g, double b) {
  markerColour = {r, g, b};
  for (const Ref<Emitter>& emitter : emitters) emitter->arrow->setColour(markerColour);
}

std::size_t ParticleEngine::CountEmitters(bool activeOnly) const {
  return static_cast<std::size_t>(
      std::ranges::count_if(emitters, [=](const auto& emitter) { return !activeOnly || emitter->active; }));
}

void ParticleEngine::ListEmitters() const {
  const std::string rule(27, '-');
  warn("");
  warn(rule.c_str());
  warn("%d PARTICLE TYPES:", types.size());
  for (const Ref<ParticleType>& type : types) warn("- '%s'", type->name);
  warn("");
  warn("%d EMITTERS:", emitters.size());
  for (const Ref<Emitter>& emitter : emitters) {
    warn("");
    warn("EMITTER: '%s'", emitter->name);
    for (const Emitter::Attached& attached : emitter->attached) warn("|-%s'", attached.type->name);
  }
  warn(rule.c_str());
  warn("");
}

// --- types of particles ----------------------------------------------------------------------------------------------

void ParticleEngine::CreateParticleType(const std::string& name, const Record& properties) {
  if (named(types, name)) {
    return warn(
        "!!! Particles.CreateParticleType(): PARTICLE TYPE '%s' NOT CREATED - (ALREADY EXISTS)! NAME MUST BE UNIQUE.",
        name);
  }
  types.push_back(make<ParticleType>(name, properties));
  tell("--> Particles.CreateParticleType(): CREATED PARTICLE TYPE '%s'.", name);
}

void ParticleEngine::SetParticleProperty(const std::string& name, const std::string& property, const Value& value) {
  const Ref<ParticleType> type = named(types, name);
  if (!type) {
    return warn("!!! Particles.SetParticleProperty(): COULD NOT FIND PARTICLE TYPE '%s'", name);
  }
  if (!type->set(property, value)) {
    return warn("!!! Particles.SetParticleProperty(): YOU TRIED TO SET AN UNKNOWN PROPERTY: \n%s", property);
  }
  tell("--> Particles.SetParticleProperty(): SET %s.%s (%s).", name, property, value.kind());
}

void ParticleEngine::PrepareParticleSettings(const std::string& name) {
  const Ref<ParticleType> type = named(types, name);
  if (!type) return warn("!!! Particles.PrepareParticleSettings(): PARTICLE TYPE '%s' NOT FOUND!", name);
  type->prepare();
}

void ParticleEngine::DeleteParticleType(const std::string& name) {
  const Ref<ParticleType> type = named(types, name);
  if (!type) {
    return warn("!!! Particles.DeleteEmitter(): COULD NOT DELETE PARTICLE TYPE '%s' (NOT FOUND)", name);
  }
  std::erase(types, type);
  for (const Ref<Emitter>& emitter : emitters) {
    const auto isMeant = [&](const Emitter::Attached& attached) { return attached.type == type; };
    if (std::erase_if(emitter->attached, isMeant) > 0) {
      tell("--> Particles.DeleteParticleType(): REMOVING '%s' FROM EMITTER '%s'", type->name, emitter->name);
    }
  }
  tell("--> Particles.DeleteParticleType(): DELETED PARTICLE TYPE '%s'", type->name);
}

void ParticleEngine::AttachParticleType(const std::string& emitterName, const std::string& particleName,
                                        double emissionRate, double duration, double startDelay) {
  Emitter* const emitter = emitterOr(emitterName, "!!! Particles.AddParticleType(): EMITTER '%s' NOT FOUND.");
  if (!emitter) return;
  const Ref<ParticleType> type = named(types, particleName);
  if (!type) {
    return warn("!!! Particles.AddParticleType(): PARTICLE TYPE '%s' NOT FOUND.", particleName);
  }
  if (emitter->find(particleName)) {
    return warn("!!! Particles.AddParticleType(): PARTICLE TYPE '%s' ALREADY ATTACHED TO EMITTER '%s'.", particleName,
                emitterName);
  }
  emitter->attached.push_back(
      {.type = type, .emissionRate = emissionRate / 1000, .delay = startDelay, .duration = duration});
  tell("--> Particles.AddParticleType(): ADDED PARTICLE TYPE '%s' TO EMITTER '%s'.", particleName, emitterName);
}

void ParticleEngine::DetachParticleTypes(const std::string& emitterName, const std::string& particleName,
                                         bool keepSound) {
  Emitter* const emitter = emitterOr(emitterName, "!!! Particles.RemoveParticleType(): EMITTER '%s' NOT FOUND.");
  if (!emitter) return;
  StopEmitter(emitterName);
  if (!keepSound) SetEmitterSound(emitterName);
  const auto detached = std::erase_if(emitter->attached, [&](const Emitter::Attached& attached) {
    return particleName.empty() || attached.type->name == particleName;
  });
  tell("--> Particles.RemoveParticleType(): REMOVED %d PARTICLE TYPE(S) FROM EMITTER '%s'.", detached, emitterName);
}

void ParticleEngine::ChangeEmissionRate(const std::string& emitterName, const std::string& particleName,
                                        double emissionRate) {
  Emitter* const emitter = emitterOr(emitterName, "!!! Particles.SetEmissionRate(): EMITTER '%s' NOT FOUND.");
  if (!emitter) return;
  if (Emitter::Attached* const attached = emitter->find(particleName)) {
    attached->emissionRate = emissionRate / 1000;
  } else {
    tell("!!! Particles.SetEmissionRate(): PARTICLE TYPE '%s' NOT ATTACHED TO EMITTER '%s'.", particleName,
         emitterName);
  }
}

// --- particles -------------------------------------------------------------------------------------------------------

Ref<DisplayObject> ParticleEngine::GetParticle(std::size_t index) const {
  const bool isThere = index >= 1 && index <= particles.size() && particles[index - 1];
  return isThere ? particles[index - 1]->object : nullptr;
}

void ParticleEngine::DeleteParticle(std::size_t index) {
  if (index < 1 || index > particles.size() || !particles[index - 1]) return;
  const Ref<Particle> deleted = std::move(particles[index - 1]);
  firstFree = std::min(firstFree, index - 1);
  deleted->object->destroy();
}

void ParticleEngine::ClearParticles() {
  for (std::size_t i = 1; i <= particles.size(); ++i) DeleteParticle(i);
  particles.clear();
  firstFree = 0;
  tell("--> Particles.ClearParticles()");
}

void ParticleEngine::ClearParticles(const std::string& emitterName) {
  for (std::size_t i = 1; i <= particles.size(); ++i) {
    if (particles[i - 1] && particles[i - 1]->emitterName == emitterName) DeleteParticle(i);
  }
  tell("--> Particles.ClearParticles()");
}

// --- fields and shapes -----------------------------------------------------------------------------------------------

void ParticleEngine::CreateFXField(const std::string& name, FXMode mode, double x, double y, double strength,
                                   double radius, bool visible, double fxID) {
  if (named(fields, name)) {
    return warn("!!! Particles.CreateFXField(): FX FIELD '%s' NOT CREATED - (ALREADY EXISTS)! NAME MUST BE UNIQUE.",
                name);
  }
  const auto field = app().stage.insert(make<FXField>(name, mode, radius, gFXFieldColor));
  field->x = x;
  field->y = y;
  field->isVisible = visible;
  field->strength = strength;
  field->fxID = fxID;
  field->uniqueID = x + y + radius + fxID + std::ceil(app().random.real() * 5000);
  fields.push_back(field);
  tell("--> Particles.CreateFxField(): ADDED FX FIELD '%s'", name);
}

Ref<FXField> ParticleEngine::GetFXField(const std::string& name) const { return named(fields, name); }

void ParticleEngine::EnableFXField(const std::string& name, bool state) {
  const Ref<FXField> field = GetFXField(name);
  if (!field) return warn("--> Particles.EnableFXField(): SPECIFIED FX FIELD '%s' DOES NOT EXIST.", name);
  field->enabled = state;
}

void ParticleEngine::DeleteFXField(const std::string& name) {
  const Ref<FXField> field = GetFXField(name);
  if (!field) return warn("!!! Particles.DeleteFXField(): COULD NOT DELETE FX FIELD '%s' (NOT FOUND)", name);
  std::erase(fields, field);
  field->destroy();
  tell("--> Particles.DeleteFXField(): DELETED FX FIELD '%s'", name);
}

void ParticleEngine::AddFXListener(const std::string& name, std::function<void(FXEvent&)> listener) {
  const Ref<FXField> field = GetFXField(name);
  if (!field) return warn("--> Particles.AddFXListener(): SPECIFIED FX FIELD '%s' DOES NOT EXIST.", name);
  if (!listener) return;
  field->listener = field->addListener(name, [listener = std::move(listener)](FXEvent& event) { listener(event); });
}

void ParticleEngine::RemoveFXListener(const std::string& name) {
  const Ref<FXField> field = GetFXField(name);
  if (!field) return warn("--> Particles.RemoveFXListener(): SPECIFIED FX FIELD '%s' DOES NOT EXIST.", name);
  field->removeListener(std::exchange(field->listener, ListenerId::kNone));
}

void ParticleEngine::DefineEmissionShape(const std::string& name, const std::vector<double>& lines,
                                         bool useEmitterRotation, bool cornersOnly, bool visible) {
  Emitter* const emitter = emitterOr(name, "!!! Particles.AddCustomEmissionShape(): EMITTER '%s' NOT FOUND!");
  if (!emitter) return;
  EmissionShape shape{.useEmitterRotation = useEmitterRotation, .cornersOnly = cornersOnly};
  Point start;
  std::vector<Point> corners{start};
  for (std::size_t i = 0; i + 1 < lines.size(); i += 2) {
    const double width = lines[i], angle = lines[i + 1];
    shape.segments.push_back({start, width, angle});
    const Point along = towards(angle + 90);
    start = {start.x + along.x * width, start.y + along.y * width};
    corners.push_back(start);
  }
  if (visible && corners.size() > 1) {
    shape.drawing = emitter->insert(make<Group>());
    shape.drawing->insert(make<OpenLine>(corners, 1, Colour{1, 1, 0}));
  }
  if (emitter->shape && emitter->shape->drawing) emitter->shape->drawing->destroy();
  emitter->shape = std::move(shape);
  tell("--> Particles.AddCustomEmissionShape(): ADDED EMISSION SHAPE TO EMITTER '%s'", name);
}

void ParticleEngine::DeleteEmissionShape(const std::string& name) {
  Emitter* const emitter = emitterOr(name, "!!! Particles.DeleteEmissionShape(): EMITTER '%s' NOT FOUND!");
  if (!emitter || !emitter->shape) return;
  if (emitter->shape->drawing) emitter->shape->drawing->destroy();
  emitter->shape.reset();
  tell("--> Particles.DeleteEmissionShape(): REMOVED EMISSION SHAPE FROM EMITTER '%s'", name);
}

// --- the engine ------------------------------------------------------------------------------------------------------

void ParticleEngine::StartAutoUpdate() {
  if (frameListener != ListenerId::kNone) return;
  frameListener = app().events.addListener("frame", *this, [this] { Update(); });
}
void ParticleEngine::StopAutoUpdate() { app().events.removeListener(std::exchange(frameListener, ListenerId::kNone)); }

void ParticleEngine::Freeze(bool bySystem) {
  if (gSystemFrozen != Frozen::kNot) return;
  gSystemFrozen = bySystem ? Frozen::kBySystem : Frozen::kByCaller;
  gSuspTime = app().clock.now();
  tell("--> Particles.Freeze() - PARTICLE SYSTEM FROZEN.");
}

void ParticleEngine::WakeUp(bool bySystem) {
  if (gSystemFrozen == Frozen::kNot || (bySystem && gSystemFrozen == Frozen::kByCaller)) return;
  gSystemFrozen = Frozen::kNot;
  gLostTime += app().clock.now() - gSuspTime;
  tell("--> Particles.WakeUp() - PARTICLE SYSTEM RESUMED.");
}

void ParticleEngine::CleanUp() {
  StopAutoUpdate();
  ClearParticles();
  while (!fields.empty()) DeleteFXField(fields.front()->name);
  while (!types.empty()) DeleteParticleType(types.front()->name);
  while (!emitters.empty()) DeleteEmitter(emitters.front()->name);
  gLostTime = 0;
  gSystemFrozen = Frozen::kNot;
  gParticlesRendered = 0;
  gCleanUpCalled = true;
  tell("--> Particles.CleanUp(): FINISHED.");
}

double ParticleEngine::engineTime() const { return app().clock.now() - gLostTime; }

void ParticleEngine::Update() {
  if (gSystemFrozen != Frozen::kNot) return;
  const double now = engineTime();
  if (gLastTime == 0) gLastTime = now;
  double step = (now - gLastTime) * timeScale;
  if (step == 0) step = 1;
  gLastTime = now;

  for (std::size_t i = 0; i < emitters.size();) {
    const Ref<Emitter> emitter = emitters[i];
    if (emitter->active) emit(emitter, now, step);
    if (i < emitters.size() && emitters[i] == emitter) ++i;  // some are deleted at their end
  }

  gParticlesRendered = 0;
  for (std::size_t slot = 0; slot < particles.size(); ++slot) {
    const Ref<Particle> particle = particles[slot];  // listeners may delete any of them
    if (!particle) continue;
    ++gParticlesRendered;
    particle->live(fields, now, step);
    if (particle->object->isDestroyed()) {
      DeleteParticle(slot + 1);
    } else if (particle->killTime <= now) {
      kill(slot);
    }
  }
  while (particles.size() > 1 && !particles.back()) particles.pop_back();
  firstFree = std::min(firstFree, particles.size());
}

void ParticleEngine::emit(const Ref<Emitter>& emitter, double now, double step) {
  if (emitter->isDestroyed()) return finish(*emitter);
  emitter->followTarget();
  emitter->playSound(now);
  bool isEmitting = false;
  for (Emitter::Attached& attached : emitter->attached) {
    if (attached.active && attached.startTime < now) {
      if (emitter->oneShot) {
        attached.particlesToEmit = attached.emissionRate * 1000;
      } else {
        attached.particlesToEmit += step * attached.emissionRate;
      }
      for (; attached.particlesToEmit >= 1; --attached.particlesToEmit)
        add(newParticle(*emitter, *attached.type, gGravity, now));
      if (attached.endTime < now || emitter->oneShot) attached.active = false;
    }
    isEmitting |= attached.active;
  }
  if (isEmitting) return;
  if (emitter->loop) return StartEmitter(emitter->name, emitter->oneShot);
  finish(*emitter);
}

void ParticleEngine::add(const Ref<Particle>& born) {
  if (!born) return;
  while (firstFree < particles.size() && particles[firstFree]) ++firstFree;
  if (firstFree == particles.size()) {
    particles.push_back(born);
  } else {
    particles[firstFree] = born;
  }
}

void ParticleEngine::finish(const Emitter& emitter) {
  StopEmitter(emitter.name);
  if (emitter.autoDestroy) DeleteEmitter(emitter.name);
}

void ParticleEngine::kill(std::size_t slot) {
  const Particle& particle = *particles[slot];
  if (particle.hasListener) {
    const DisplayObject& object = *particle.object;
    ParticleKilledEvent event;
    event.x = object.x;
    event.y = object.y;
    event.rotation = object.rotation;
    event.alpha = object.alpha;
    event.scale = object.xScale;
    event.xSpeed = particle.xSpeed;
    event.ySpeed = particle.ySpeed;
    event.typeName = particle.type->name;
    event.emitterName = particle.emitterName;
    event.particleIndex = slot + 1;
    app().events.dispatch(event);
  }
  DeleteParticle(slot + 1);
}
