#include "Particle.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Physics.h"
#include "QVTable.h"
#include "QVText.h"
#include "Touches.h"

namespace {

constexpr double kFaded = 0.01, kShrunk = 0.01;
constexpr double kNearField = 16;     // an attracting field lets go of what is this near
constexpr double kFieldForce = 1500;  // for how slowly fields change a speed
constexpr double kTurnPart = 8;       // of the way to the next direction, in a frame

double chance() { return app().random.real(); }

double degreesOf(Point way) { return std::atan2(way.y, way.x) * 180 / std::numbers::pi; }

Colour shownColour(const std::array<double, 3>& channels) { return rgb(channels[0], channels[1], channels[2]); }

/// Where particles come from, and how that is turned.
struct Origin {
  Point place;
  double rotation;
};

/// The place of the emitter, or one on its shape.
Origin originOf(const Emitter& emitter, const Group& parent) {
  if (!emitter.shape || emitter.shape->segments.empty()) return {{emitter.x, emitter.y}, emitter.rotation};
  const EmissionShape::Segment& segment = sortElem(emitter.shape->segments);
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

/// What the listeners of a type hear, who stand among loose values.
Record touchOf(const TouchEvent& touch) {
  return {{"phase", nameOf(touch.phase)}, {"x", touch.x}, {"y", touch.y}, {"target", Ref<DisplayObject>(touch.target)}};
}
Record tapOf(const TapEvent& tap) { return {{"x", tap.x}, {"y", tap.y}, {"target", Ref<DisplayObject>(tap.target)}}; }

Ref<DisplayObject> newObject(const ParticleSettings& type) {
  Ref<DisplayObject> object;
  if (type.imageSheet && !type.animation.empty()) {
    const auto sprite = make<Sprite>(type.imageSheet, type.animation);
    sprite->play();
    object = sprite;
  } else if (type.imageSheet && !type.frames.empty()) {
    object = imageFromImageSheet(type.imageSheet, sortElem(type.frames));
  } else if (!type.text.empty()) {
    object = QVText->newText({.text = type.text, .font = type.font, .fontSize = type.fontSize});
  } else if (!type.imagePath.empty()) {
    object = Image::fromFile(sortElem(type.imagePath), type.imageWidth, type.imageHeight);
  }
  if (!object) return {};
  object->anchorX = type.xReference;
  object->anchorY = type.yReference;
  object->blendMode = type.blendMode;
  if (type.tapListener) {
    object->addListener("tap", [hear = *type.tapListener](const TapEvent& tap) { return hear(tapOf(tap)); });
  }
  if (type.touchListener) {
    object->addListener("touch",
                        [hear = *type.touchListener](const TouchEvent& touch) { return hear(touchOf(touch)); });
  }
  return object;
}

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

Ref<Particle> newParticle(const Emitter& emitter, ParticleType& type, double gravity, double now) {
  const ParticleSettings& settings = type.settings;
  Group* const parent = emitter.parent();
  if (!parent || (settings.drawParent && settings.drawParent->isDestroyed())) return {};
  const Ref<DisplayObject> object = newObject(settings);
  if (!object) return {};

  const Origin origin = originOf(emitter, *parent);
  if (!settings.sounds.empty()) {
    app().audio.play(sortElem(settings.sounds), {.channel = settings.soundChannel, .loops = settings.soundLoops});
  }
  const Point place = placeAround(origin, type, emitter.scale);
  object->x = place.x + settings.xOffset * emitter.scale;
  object->y = place.y + settings.yOffset * emitter.scale;
  const auto born = make<Particle>(object, type, emitter, now);
  born->setOut(origin.place, origin.rotation, gravity);
  insertParticle(object, *parent, settings);
  addBody(*object, settings, {born->xSpeed, born->ySpeed});
  return born;
}

Particle::Particle(const Ref<DisplayObject>& shown, ParticleType& kind, const Emitter& emitter, double now)
    : object(shown),
      type(&kind),
      emitterName(emitter.name),
      hasListener(emitter.listener != ListenerId::kNone),
      killTime(now + kind.settings.lifeTime),
      fadeOutTime(now + kind.settings.fadeOutDelay),
      scaleOutTime(now + kind.settings.scaleOutDelay),
      alfa(kind.settings.alpha + chance() * kind.settings.alphaVariation),
      alphaMax(kind.settings.alphaMax + chance() * kind.settings.alphaMaxVariation),
      alphaMin(kind.settings.alphaMin + chance() * kind.settings.alphaMinVariation),
      scale(kind.settings.scale + chance() * kind.settings.scaleVariation),
      emitterAlpha(emitter.alpha),
      emitterScale(emitter.scale),
      lastX(shown->x),
      lastY(shown->y),
      currColor(kind.settings.colorStart) {
  if (auto* const tinted = dynamic_cast<Tinted*>(object.get())) tinted->fill = shownColour(currColor);
}

void Particle::setOut(Point from, double rotation, double gravity) {
  const ParticleSettings& settings = type->settings;
  double base = rotation;
  if (settings.faceEmitter) {
    base = degreesOf({object->x - from.x, object->y - from.y}) + (*settings.faceEmitter ? -90 : 90);
    object->rotation = base;
  } else {
    object->rotation = settings.rotation + std::ceil(chance() * settings.rotationVariation) +
                       (settings.useEmitterRotation ? rotation : 0);
  }
  const double spread = settings.directionVariation;
  const Point way = towards(base + settings.direction - spread / 2 + chance() * spread);
  xSpeed = way.x * (settings.speed + chance() * settings.speedVariation);
  ySpeed = way.y * (settings.speed + chance() * settings.speedVariation);
  weight = (settings.weight + chance() * settings.weightVariation) * gravity;
  nextRandomDir = currRandomDir = object->rotation;
}

void Particle::live(const std::vector<Ref<FXField>>& fields, double now, double step) {
  if (object->isDestroyed()) return;  // its group has gone
  move(now, step);
  fade(now, step);
  for (std::size_t i = 0; i < fields.size(); ++i) obey(fields[i], now, step);
  if (object->isDestroyed()) return;  // by who listens to the fields
  colour(step);
  keepInArea(now);
}

void Particle::move(double now, double step) {
  const ParticleSettings& settings = type->settings;
  if (isPhysicsParticle()) return turnRandomly(now);

  lastX = object->x;
  lastY = object->y;
  object->x += step * xSpeed * emitterScale;
  object->y += step * ySpeed * emitterScale;
  xSpeed += step * xSpeed * settings.speedChange;
  ySpeed += step * ySpeed * settings.speedChange;
  turnRandomly(now);
  ySpeed += step * weight;

  if (now < scaleOutTime || settings.scaleOut == 0) {
    scale += step * settings.scaleIn;
  } else {
    scale += step * settings.scaleOut;
    if (!settings.scaleLoop && scale < kShrunk) killTime = now;
    if (settings.scaleLoop && scale < settings.scale) {
      scale = settings.scale;
      scaleOutTime = now + settings.scaleOutDelay;
    }
  }
  if (settings.scaleMax > 0) scale = std::min(scale, settings.scaleMax);
  object->xScale = object->yScale = emitterScale * scale;

  if (settings.autoOrientation) {
    object->rotation = degreesOf({lastX - object->x, lastY - object->y}) - 90;
  } else {
    object->rotation += step * settings.rotationChange;
  }
}

void Particle::turnTo(double degrees) {
  const double speed = std::hypot(xSpeed, ySpeed);
  xSpeed = towards(degrees).x * speed;
  ySpeed = towards(degrees).y * speed;
}

Point Particle::placeInContent() const {
  const Point place = {object->x, object->y};
  return object->parent() ? object->parent()->localToContent(place) : place;
}

void Particle::turnRandomly(double now) {
  const ParticleSettings& settings = type->settings;
  if (settings.randomMotionMode == 0) return;
  const bool isTime = now - lastRandomMotion > settings.randomMotionInterval;
  const double change = isTime ? (chance() - 0.5) * settings.randomMotionAmount : 0;
  if (isTime) lastRandomMotion = now;
  if (PhysicsBody* const body = object->body.get()) {
    if (!isTime) return;
    nextRandomDir += change;
    const Point speed = body->linearVelocity(), way = towards(nextRandomDir);
    const double length = std::hypot(speed.x, speed.y);
    body->setLinearVelocity({way.x * length, way.y * length});
  } else if (settings.randomMotionMode == 1) {
    nextRandomDir += change;
    if (isTime) turnTo(nextRandomDir);
  } else {
    if (isTime) nextRandomDir = currRandomDir + change;
    currRandomDir += (nextRandomDir - currRandomDir) / kTurnPart;
    turnTo(currRandomDir);
  }
}

void Particle::fade(double now, double step) {
  const ParticleSettings& settings = type->settings;
  if (now < fadeOutTime || settings.fadeOut == 0) {
    alfa += step * settings.fadeIn;
  } else {
    alfa += step * settings.fadeOut;
    if (!settings.fadeLoop && alfa < kFaded) killTime = now;
    if (settings.fadeLoop && alfa < settings.alpha) {
      alfa = settings.alpha;
      fadeOutTime = now + settings.fadeOutDelay;
    }
  }
  alfa = std::max(std::min(alfa, alphaMax), alphaMin);
  const double shown = emitterAlpha * alfa;
  object->alpha = shown > kFaded ? shown : 0;
}

void Particle::obey(const Ref<FXField>& acting, double now, double step) {
  const ParticleSettings& settings = type->settings;
  if (!acting->enabled || acting->fxID != settings.fxID) return;
  const Ref<FXField> field = acting;  // listeners may delete it
  const FieldEffect effect{.field = *field, .away = {object->x - field->x, object->y - field->y}};
  const bool isInside = field->radius > 0 && effect.distance <= field->radius;  // never in one that has gone
  tellField(*field, isInside);
  if (!isInside || object->isDestroyed()) return;

  if (field->mode == FXMode::kKill) killTime = now;
  if (PhysicsBody* const body = object->body.get()) return effect.push(*body, placeInContent());
  const Point speed = effect.change({xSpeed, ySpeed}, settings.bounciness);
  xSpeed = speed.x;
  ySpeed = speed.y;
  object->x = lastX + speed.x * step;
  object->y = lastY + speed.y * step;
}

/// Who listens to the field hears of each particle that enters or leaves it.
void Particle::tellField(FXField& field, bool isInside) {
  if (field.listener == ListenerId::kNone) return;
  const bool enters = isInside && currFXField == 0;
  const bool leaves = !isInside && currFXField == field.uniqueID;
  if (isInside || leaves) currFXField = isInside ? field.uniqueID : 0;
  if (!enters && !leaves) return;
  FXEvent event(field, enters ? "enter" : "leave", *object, type->name);
  field.dispatch(event);
}

void Particle::colour(double step) {
  const auto& change = type->settings.colorChange;
  auto* const tinted = change ? dynamic_cast<Tinted*>(object.get()) : nullptr;
  if (!tinted) return;
  for (std::size_t i = 0; i < currColor.size(); ++i) {
    currColor[i] = std::clamp(currColor[i] + (*change)[i] * step, 0.0, 255.0);
  }
  tinted->fill = shownColour(currColor);
}

void Particle::keepInArea(double now) {
  const ParticleSettings& settings = type->settings;
  if (!settings.killOutsideScreen && !settings.bounceX && !settings.bounceY) return;
  const Point place = placeInContent();
  const Bounds& area = settings.drawArea;
  const bool isBeside = place.x < area.xMin || place.x > area.xMax;
  const bool isAboveOrBelow = place.y < area.yMin || place.y > area.yMax;
  if (!isBeside && !isAboveOrBelow) return;
  if (isBeside && settings.bounceX && !isPhysicsParticle()) {
    xSpeed *= -settings.bounciness;
    object->x = lastX;
  } else if (!isBeside && settings.bounceY && !isPhysicsParticle()) {
    ySpeed *= -settings.bounciness;
    object->y = lastY;
  } else if (settings.killOutsideScreen) {
    killTime = now;
  }
}
