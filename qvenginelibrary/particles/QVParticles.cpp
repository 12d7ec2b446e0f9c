#include "QVParticles.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Clock.h"
#include "Console.h"
#include "Format.h"
#include "Physics.h"
#include "QVText.h"
#include "Random.h"

namespace {

constexpr double kFaded = 0.01, kShrunk = 0.01;
constexpr double kNearField = 16;       // an attracting field lets go of what is this near
constexpr double kFieldForce = 1500;    // for how slowly fields change a speed
constexpr double kNeverTurned = -1000;  // random motion begins at once
constexpr double kTurnPart = 8;         // of the way to the next direction, in a frame
constexpr Colour kFieldColour = {0, 1, 1};

double chance() { return app().random.real(); }

template <class T>
const T& oneOf(const std::vector<T>& list) {
  return list[static_cast<std::size_t>(app().random.whole(0, static_cast<std::int64_t>(list.size()) - 1))];
}

/// Of length 1; 0 degrees is up, and they grow clockwise.
Point towards(double degrees) {
  const double angle = degrees * std::numbers::pi / 180;
  return {std::sin(angle), -std::cos(angle)};
}
double degreesOf(Point way) { return std::atan2(way.y, way.x) * 180 / std::numbers::pi; }

Colour shownColour(const std::array<double, 3>& channels) {
  return {channels[0] / 255, channels[1] / 255, channels[2] / 255};
}

/// Nothing when there is none of this name.
template <class T>
Ref<T> named(const std::vector<Ref<T>>& all, const std::string& name) {
  const auto found = std::ranges::find_if(all, [&](const Ref<T>& one) { return one->name == name; });
  return found == all.end() ? nullptr : *found;
}

// --- birth ---

/// Where particles come from, and how that is turned.
struct Origin {
  Point place;
  double rotation;
};

/// The place of the emitter, or one on its shape.
Origin originOf(const Emitter& emitter, const Group& parent) {
  if (!emitter.shape || emitter.shape->segments.empty()) return {{emitter.x, emitter.y}, emitter.rotation};
  const EmissionShape::Segment& segment = oneOf(emitter.shape->segments);
  const double part = emitter.shape->cornersOnly ? 0 : chance() * segment.width;
  const Point along = towards(segment.angle + 90);
  const Point place = emitter.localToContent({segment.start.x + along.x * part, segment.start.y + along.y * part});
  return {parent.contentToLocal(place), emitter.rotation + (emitter.shape->useEmitterRotation ? 0 : segment.angle)};
}

/// A place around the origin: on a line (1), on a circle (2) or in it (3). Other shapes are the origin itself.
Point placeAround(const Origin& origin, ParticleType& kind, double scale) {
  const ParticleSettings& type = kind.settings;
  const double radius = type.emissionRadius * scale;
  const double whole = type.emissionShape == 1 ? 2 * radius : 360;
  double along = chance() * whole;
  if (type.emissionStep) {
    along = kind.lastEmissionStep;
    kind.lastEmissionStep += *type.emissionStep;
    if (kind.lastEmissionStep > whole) kind.lastEmissionStep = 0;
  }
  const auto& [x, y] = origin.place;
  if (type.emissionShape == 1) {
    const Point across = towards(origin.rotation - 90);
    return {x + across.x * (radius - along), y + across.y * (radius - along)};
  }
  if (type.emissionShape != 2 && type.emissionShape != 3) return origin.place;
  const double distance = type.emissionShape == 2 ? radius : chance() * radius;
  return {x + towards(along).x * distance, y + towards(along).y * distance};
}

/// Into the group that the type names, or else into that of the emitter.
void insertParticle(const Ref<DisplayObject>& object, Group& parent, const ParticleSettings& type) {
  if (!type.drawParent) {
    parent.insert(object);
    return;
  }
  const Point there = type.drawParent->contentToLocal(parent.localToContent({object->x, object->y}));
  type.drawParent->insert(object);
  object->x = there.x;
  object->y = there.y;
}

void addBody(DisplayObject& object, const ParticleSettings& type, Point speed) {
  const auto material = type.physicsMaterial.as<BodyPart>();
  if (!material) return;
  const Ref<PhysicsBody> body = app().physics.addBody(object, BodyKind::kDynamic, {*material});
  body->setLinearVelocity({speed.x * 1000, speed.y * 1000});
  body->setAngularVelocity(type.rotationChange * 1000);
  const Record& properties = type.physicsProperties;
  if (const auto gravity = properties["gravityScale"].as<double>()) body->setGravityScale(*gravity);
  if (const auto damping = properties["linearDamping"].as<double>()) body->setLinearDamping(*damping);
  if (const auto turning = properties["angularVelocity"].as<double>()) body->setAngularVelocity(*turning);
  if (const auto fixed = properties["isFixedRotation"].as<bool>()) body->setFixedRotation(*fixed);
}

// --- fields ---

/// How a field acts on what is in it.
struct FieldEffect {
  const FXField& field;
  Point away;  ///< from its middle
  double distance = std::hypot(away.x, away.y);
  double power = (1 - distance / field.radius) * field.strength;
  Point way = towards(field.rotation);

  void push(PhysicsBody& body, Point place) const {
    const auto apply = [&](Point force) { body.applyForce({force.x * power, force.y * power}, place); };
    switch (field.mode) {
      case FXMode::kAttract:
        if (distance > kNearField) apply({-away.x, -away.y});
        break;
      case FXMode::kReflect:
        apply(away);
        break;
      case FXMode::kPush:
        apply(way);
        break;
      case FXMode::kSetVelocity:
        body.setLinearVelocity({way.x * field.strength, way.y * field.strength});
        break;
      case FXMode::kKill:
        break;
    }
  }

  /// The speed that a particle without a body goes on with.
  Point change(Point speed, double bounciness) const {
    switch (field.mode) {
      case FXMode::kAttract:
        if (distance <= kNearField) return speed;
        return {speed.x - away.x * power / kFieldForce, speed.y - away.y * power / kFieldForce};
      case FXMode::kReflect:
        if (distance == 0) return speed;  // in the very middle there is no way out to choose
        return {away.x / distance * std::abs(speed.x) * bounciness, away.y / distance * std::abs(speed.y) * bounciness};
      case FXMode::kPush:
        return {speed.x - (speed.x - way.x) * power / kFieldForce, speed.y - (speed.y - way.y) * power / kFieldForce};
      case FXMode::kSetVelocity:
        return {way.x * field.strength / 1000, way.y * field.strength / 1000};
      case FXMode::kKill:
        break;
    }
    return speed;
  }
};

}  // namespace

/// What moves and ends a particle; all else is asked of its type.
struct ParticleEngine::Particle : Counted {
  Ref<DisplayObject> object;
  Ref<ParticleType> type;
  std::string emitterName;
  bool hasListener = false;
  double killTime = 0, fadeOutTime = 0, scaleOutTime = 0;
  double alfa = 1, alphaMax = 1, alphaMin = 0, scale = 1;
  double emitterAlpha = 1, emitterScale = 1;
  double xSpeed = 0, ySpeed = 0, weight = 0;
  double lastX = 0, lastY = 0;
  std::array<double, 3> currColor{};
  double lastRandomMotion = kNeverTurned, nextRandomDir = 0, currRandomDir = 0;
  double currFXField = 0;

  Particle(const Ref<DisplayObject>& shown, ParticleType& kind, const Emitter& emitter, double now);
  /// Turns it, and sends it on its way.
  void setOut(const Origin& origin, double gravity);

  Point placeInContent() const {
    const Point place = {object->x, object->y};
    return object->parent() ? object->parent()->localToContent(place) : place;
  }
  bool isPhysicsParticle() const { return object->body != nullptr; }
  void turnTo(double degrees) {
    const double speed = std::hypot(xSpeed, ySpeed);
    xSpeed = towards(degrees).x * speed;
    ySpeed = towards(degrees).y * speed;
  }
};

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
  const auto field = app().stage.insert(make<FXField>(name, mode, radius, kFieldColour));
  field->x = x;
  field->y = y;
  field->isVisible = visible;
  field->strength = strength;
  field->fxID = fxID;
  field->uniqueID = x + y + radius + fxID + std::ceil(chance() * 5000);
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
    live(*particle, now, step);
    if (particle->object->isDestroyed()) {
      DeleteParticle(slot + 1);
    } else if (particle->killTime <= now) {
      kill(slot);
    }
  }
  while (particles.size() > 1 && !particles.back()) particles.pop_back();
  firstFree = std::min(firstFree, particles.size());
}

// --- birth -----------------------------------------------------------------------------------------------------------

void ParticleEngine::emit(const Ref<Emitter>& emitter, double now, double step) {
  if (emitter->isDestroyed()) return finish(*emitter);
  followTarget(*emitter);
  playEmitterSound(*emitter, now);
  bool isEmitting = false;
  for (Emitter::Attached& attached : emitter->attached) {
    if (attached.active && attached.startTime < now) {
      if (emitter->oneShot) {
        attached.particlesToEmit = attached.emissionRate * 1000;
      } else {
        attached.particlesToEmit += step * attached.emissionRate;
      }
      for (; attached.particlesToEmit >= 1; --attached.particlesToEmit) giveBirth(*emitter, *attached.type, now);
      if (attached.endTime < now || emitter->oneShot) attached.active = false;
    }
    isEmitting |= attached.active;
  }
  if (isEmitting) return;
  if (emitter->loop) return StartEmitter(emitter->name, emitter->oneShot);
  finish(*emitter);
}

void ParticleEngine::finish(const Emitter& emitter) {
  StopEmitter(emitter.name);
  if (emitter.autoDestroy) DeleteEmitter(emitter.name);
}

void ParticleEngine::followTarget(Emitter& emitter) const {
  const Ref<DisplayObject> target = emitter.followObject.lock();
  if (!target || target->isDestroyed()) return;
  Point place = {target->x + emitter.followXOff, target->y + emitter.followYOff};
  if (target->parent()) place = target->parent()->localToContent(place);
  if (emitter.parent()) place = emitter.parent()->contentToLocal(place);
  emitter.x = place.x;
  emitter.y = place.y;
  if (emitter.followRotation) emitter.rotation = target->rotation + emitter.followRotationOffset;
}

void ParticleEngine::playEmitterSound(Emitter& emitter, double now) const {
  if (!emitter.sound || emitter.soundChannel != 0 || now - emitter.startTime <= emitter.soundDelay) return;
  if (emitter.soundOptionChannel > 0) app().audio.stop(emitter.soundOptionChannel);
  emitter.soundChannel =
      app().audio.play(emitter.sound, {.channel = emitter.soundOptionChannel, .loops = emitter.soundLoops}).channel;
}

Ref<DisplayObject> ParticleEngine::newParticleObject(const ParticleSettings& type) const {
  Ref<DisplayObject> object;
  if (type.imageSheet && !type.animation.empty()) {
    const auto sprite = make<Sprite>(type.imageSheet, type.animation);
    sprite->play();
    object = sprite;
  } else if (type.imageSheet && !type.frames.empty()) {
    object = imageFromImageSheet(type.imageSheet, oneOf(type.frames));
  } else if (!type.text.empty()) {
    object = QVText->newText({.text = type.text, .font = type.font, .fontSize = type.fontSize});
  } else if (!type.imagePath.empty()) {
    object = Image::fromFile(oneOf(type.imagePath), type.imageWidth, type.imageHeight);
  }
  if (!object) return {};
  object->anchorX = type.xReference;
  object->anchorY = type.yReference;
  object->blendMode = type.blendMode;
  if (type.tapListener) object->addListener("tap", [tap = *type.tapListener] { return tap(); });
  if (type.touchListener) object->addListener("touch", [touch = *type.touchListener] { return touch(); });
  return object;
}

ParticleEngine::Particle::Particle(const Ref<DisplayObject>& shown, ParticleType& kind, const Emitter& emitter,
                                   double now)
    : object(shown),
      type(&kind),
      emitterName(emitter.name),
      hasListener(emitter.listener != ListenerId::kNone),
      emitterAlpha(emitter.alpha),
      emitterScale(emitter.scale),
      lastX(shown->x),
      lastY(shown->y) {
  const ParticleSettings& settings = kind.settings;
  killTime = now + settings.lifeTime;
  fadeOutTime = now + settings.fadeOutDelay;
  scaleOutTime = now + settings.scaleOutDelay;
  alfa = settings.alpha + chance() * settings.alphaVariation;
  alphaMax = settings.alphaMax + chance() * settings.alphaMaxVariation;
  alphaMin = settings.alphaMin + chance() * settings.alphaMinVariation;
  scale = settings.scale + chance() * settings.scaleVariation;
  currColor = settings.colorStart;
  if (auto* const tinted = dynamic_cast<Tinted*>(object.get())) tinted->fill = shownColour(currColor);
}

void ParticleEngine::Particle::setOut(const Origin& origin, double gravity) {
  const ParticleSettings& settings = type->settings;
  double base = origin.rotation;
  if (settings.faceEmitter) {
    base = degreesOf({object->x - origin.place.x, object->y - origin.place.y}) + (*settings.faceEmitter ? -90 : 90);
    object->rotation = base;
  } else {
    object->rotation = settings.rotation + std::ceil(chance() * settings.rotationVariation) +
                       (settings.useEmitterRotation ? origin.rotation : 0);
  }
  const double spread = settings.directionVariation;
  const Point way = towards(base + settings.direction - spread / 2 + chance() * spread);
  xSpeed = way.x * (settings.speed + chance() * settings.speedVariation);
  ySpeed = way.y * (settings.speed + chance() * settings.speedVariation);
  weight = (settings.weight + chance() * settings.weightVariation) * gravity;
  nextRandomDir = currRandomDir = object->rotation;
}

/// What has neither picture nor text is not born.
void ParticleEngine::giveBirth(Emitter& emitter, ParticleType& kind, double now) {
  const ParticleSettings& type = kind.settings;
  Group* const parent = emitter.parent();
  if (!parent || (type.drawParent && type.drawParent->isDestroyed())) return;
  const Ref<DisplayObject> object = newParticleObject(type);
  if (!object) return;

  const Origin origin = originOf(emitter, *parent);
  if (!type.sounds.empty()) {
    app().audio.play(oneOf(type.sounds), {.channel = type.soundChannel, .loops = type.soundLoops});
  }
  const Point place = placeAround(origin, kind, emitter.scale);
  object->x = place.x + type.xOffset * emitter.scale;
  object->y = place.y + type.yOffset * emitter.scale;
  const auto born = make<Particle>(object, kind, emitter, now);
  born->setOut(origin, gGravity);
  insertParticle(object, *parent, type);
  addBody(*object, type, {born->xSpeed, born->ySpeed});

  while (firstFree < particles.size() && particles[firstFree]) ++firstFree;
  if (firstFree == particles.size()) {
    particles.push_back(born);
  } else {
    particles[firstFree] = born;
  }
}

// --- life ------------------------------------------------------------------------------------------------------------

void ParticleEngine::live(Particle& particle, double now, double step) {
  if (particle.object->isDestroyed()) return;  // its group has gone
  move(particle, now, step);
  fade(particle, now, step);
  for (std::size_t i = 0; i < fields.size(); ++i) applyField(fields[i], particle, now, step);
  if (particle.object->isDestroyed()) return;  // by who listens to the fields
  colour(particle, step);
  keepInArea(particle, now);
}

void ParticleEngine::move(Particle& particle, double now, double step) {
  const ParticleSettings& type = particle.type->settings;
  DisplayObject& object = *particle.object;
  if (particle.isPhysicsParticle()) return turnRandomly(particle, now);

  particle.lastX = object.x;
  particle.lastY = object.y;
  object.x += step * particle.xSpeed * particle.emitterScale;
  object.y += step * particle.ySpeed * particle.emitterScale;
  particle.xSpeed += step * particle.xSpeed * type.speedChange;
  particle.ySpeed += step * particle.ySpeed * type.speedChange;
  turnRandomly(particle, now);
  particle.ySpeed += step * particle.weight;

  if (now < particle.scaleOutTime || type.scaleOut == 0) {
    particle.scale += step * type.scaleIn;
  } else {
    particle.scale += step * type.scaleOut;
    if (!type.scaleLoop && particle.scale < kShrunk) particle.killTime = now;
    if (type.scaleLoop && particle.scale < type.scale) {
      particle.scale = type.scale;
      particle.scaleOutTime = now + type.scaleOutDelay;
    }
  }
  if (type.scaleMax > 0) particle.scale = std::min(particle.scale, type.scaleMax);
  object.xScale = object.yScale = particle.emitterScale * particle.scale;

  if (type.autoOrientation) {
    object.rotation = degreesOf({particle.lastX - object.x, particle.lastY - object.y}) - 90;
  } else {
    object.rotation += step * type.rotationChange;
  }
}

void ParticleEngine::turnRandomly(Particle& particle, double now) const {
  const ParticleSettings& type = particle.type->settings;
  if (type.randomMotionMode == 0) return;
  const bool isTime = now - particle.lastRandomMotion > type.randomMotionInterval;
  const double change = isTime ? (chance() - 0.5) * type.randomMotionAmount : 0;
  if (isTime) particle.lastRandomMotion = now;
  if (PhysicsBody* const body = particle.object->body.get()) {
    if (!isTime) return;
    particle.nextRandomDir += change;
    const Point speed = body->linearVelocity(), way = towards(particle.nextRandomDir);
    const double length = std::hypot(speed.x, speed.y);
    body->setLinearVelocity({way.x * length, way.y * length});
  } else if (type.randomMotionMode == 1) {
    particle.nextRandomDir += change;
    if (isTime) particle.turnTo(particle.nextRandomDir);
  } else {
    if (isTime) particle.nextRandomDir = particle.currRandomDir + change;
    particle.currRandomDir += (particle.nextRandomDir - particle.currRandomDir) / kTurnPart;
    particle.turnTo(particle.currRandomDir);
  }
}

void ParticleEngine::fade(Particle& particle, double now, double step) const {
  const ParticleSettings& type = particle.type->settings;
  if (now < particle.fadeOutTime || type.fadeOut == 0) {
    particle.alfa += step * type.fadeIn;
  } else {
    particle.alfa += step * type.fadeOut;
    if (!type.fadeLoop && particle.alfa < kFaded) particle.killTime = now;
    if (type.fadeLoop && particle.alfa < type.alpha) {
      particle.alfa = type.alpha;
      particle.fadeOutTime = now + type.fadeOutDelay;
    }
  }
  particle.alfa = std::max(std::min(particle.alfa, particle.alphaMax), particle.alphaMin);
  const double shown = particle.emitterAlpha * particle.alfa;
  particle.object->alpha = shown > kFaded ? shown : 0;
}

void ParticleEngine::applyField(const Ref<FXField>& acting, Particle& particle, double now, double step) const {
  const ParticleSettings& type = particle.type->settings;
  if (!acting->enabled || acting->fxID != type.fxID) return;
  const Ref<FXField> field = acting;  // listeners may delete it
  DisplayObject& object = *particle.object;
  const FieldEffect effect{.field = *field, .away = {object.x - field->x, object.y - field->y}};
  const bool isInside = field->radius > 0 && effect.distance <= field->radius;  // never in one that has gone
  tellField(*field, particle, isInside);
  if (!isInside || object.isDestroyed()) return;

  if (field->mode == FXMode::kKill) particle.killTime = now;
  if (PhysicsBody* const body = object.body.get()) return effect.push(*body, particle.placeInContent());
  const Point speed = effect.change({particle.xSpeed, particle.ySpeed}, type.bounciness);
  particle.xSpeed = speed.x;
  particle.ySpeed = speed.y;
  object.x = particle.lastX + speed.x * step;
  object.y = particle.lastY + speed.y * step;
}

/// Who listens to the field hears of each particle that enters or leaves it.
void ParticleEngine::tellField(FXField& field, Particle& particle, bool isInside) const {
  if (field.listener == ListenerId::kNone) return;
  const bool enters = isInside && particle.currFXField == 0;
  const bool leaves = !isInside && particle.currFXField == field.uniqueID;
  if (isInside || leaves) particle.currFXField = isInside ? field.uniqueID : 0;
  if (!enters && !leaves) return;
  FXEvent event(field, enters ? "enter" : "leave", *particle.object, particle.type->name);
  field.dispatch(event);
}

void ParticleEngine::colour(Particle& particle, double step) const {
  const auto& change = particle.type->settings.colorChange;
  auto* const tinted = change ? dynamic_cast<Tinted*>(particle.object.get()) : nullptr;
  if (!tinted) return;
  for (std::size_t i = 0; i < particle.currColor.size(); ++i) {
    particle.currColor[i] = std::clamp(particle.currColor[i] + (*change)[i] * step, 0.0, 255.0);
  }
  tinted->fill = shownColour(particle.currColor);
}

void ParticleEngine::keepInArea(Particle& particle, double now) const {
  const ParticleSettings& type = particle.type->settings;
  if (!type.killOutsideScreen && !type.bounceX && !type.bounceY) return;
  DisplayObject& object = *particle.object;
  const Point place = particle.placeInContent();
  const Bounds& area = type.drawArea;
  const bool isBeside = place.x < area.xMin || place.x > area.xMax;
  const bool isAboveOrBelow = place.y < area.yMin || place.y > area.yMax;
  if (!isBeside && !isAboveOrBelow) return;
  if (isBeside && type.bounceX && !particle.isPhysicsParticle()) {
    particle.xSpeed *= -type.bounciness;
    object.x = particle.lastX;
  } else if (!isBeside && type.bounceY && !particle.isPhysicsParticle()) {
    particle.ySpeed *= -type.bounciness;
    object.y = particle.lastY;
  } else if (type.killOutsideScreen) {
    particle.killTime = now;
  }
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
