/*
 * Ties display objects to Box2D bodies. In each update the bodies first follow objects that the
 * program has moved, then the world steps, then the bodies lead their objects, and at last the
 * collisions noted on the way are told. Box2D counts in metres and radians, the display objects in
 * units and degrees, so values are converted wherever they cross over. The world is made with the
 * first body and kept by references from the bodies, so that a body can still be taken out of it
 * late.
 */
#include "Physics.h"

#include <box2d/box2d.h>

#include <array>
#include <cmath>
#include <numbers>
#include <span>

#include "Application.h"
#include "Canvas.h"
#include "DisplayObject.h"
#include "Group.h"

namespace {

// An object 60 units wide is a body 2 metres wide.
constexpr double kUnitsPerMetre = 30;
constexpr float kGravity = 9.8f;  // metres per second squared, downwards
// In milliseconds. A longer frame is cut into several equal steps.
constexpr double kLongestStep = 1000.0 / 60;
constexpr int kVelocityRounds = 8, kPositionRounds = 3;

constexpr double kTouchFrequency = 5, kTouchDamping = 0.7;
// Multiplied by the mass of the pulled body, so that heavy and light ones follow a finger alike.
constexpr float kTouchForcePerMass = 1000;

/// Moves below this come from rounding, not from the program.
constexpr double kSamePlace = 1e-3;

// Degrees in one radian: multiply to get degrees, divide to get radians.
constexpr double kDegrees = 180 / std::numbers::pi;

const Colour kBodyColour{0.3, 0.9, 0.4, 0.8};
const Colour kRestingColour{0.6, 0.6, 0.6, 0.8};
constexpr double kLineWidth = 1.5;  // pixels
constexpr int kCircleCorners = 24;

b2Vec2 toMetres(Point p) {
  return {static_cast<float>(p.x / kUnitsPerMetre), static_cast<float>(p.y / kUnitsPerMetre)};
}
Point toUnits(b2Vec2 v) { return {v.x * kUnitsPerMetre, v.y * kUnitsPerMetre}; }

b2BodyType typeOf(BodyKind kind) {
  switch (kind) {
    case BodyKind::kKinematic:
      return b2_kinematicBody;
    case BodyKind::kStatic:
      return b2_staticBody;
    case BodyKind::kDynamic:
      break;
  }
  return b2_dynamicBody;
}

Transform groupTransform(const DisplayObject& object) {
  return object.parent() ? object.parent()->contentTransform() : Transform{};
}
double turnOf(const Transform& transform) { return std::atan2(transform.b, transform.a) * kDegrees; }

// Null for a body without a PhysicsBody, such as the ground. The pointer holds during destruction
// too, because remove() runs while the PhysicsBody still exists.
PhysicsBody* ownerOf(b2Fixture* fixture) {
  return reinterpret_cast<PhysicsBody*>(fixture->GetBody()->GetUserData().pointer);
}

/// The corners of the object's own box as they lie around its place before it is turned.
std::vector<b2Vec2> boxCorners(const DisplayObject& object) {
  // The length of the group's x axis, which leaves its rotation out: a = 0 and b = 2 give 2. The
  // shape is built once, so later changes of scale do not reach the body.
  const double scale = std::hypot(groupTransform(object).a, groupTransform(object).b);
  std::vector<b2Vec2> corners;
  for (const Point corner : object.localBounds().corners()) {
    corners.push_back(toMetres({corner.x * object.xScale * scale, corner.y * object.yScale * scale}));
  }
  return corners;
}

std::vector<b2Vec2> outlineCorners(const std::vector<double>& shape) {
  // Two numbers make a corner. Unlike the box, an outline is taken as given, without the scale of
  // the object or its group.
  check(shape.size() % 2 == 0 && shape.size() >= 6 && shape.size() <= 2 * b2_maxPolygonVertices,
        "the outline of a body has three to eight corners");
  std::vector<b2Vec2> corners;
  for (std::size_t i = 0; i < shape.size(); i += 2) corners.push_back(toMetres({shape[i], shape[i + 1]}));
  return corners;
}

/// Whether the corners enclose enough for a body to be made of it.
bool isSolid(const std::vector<b2Vec2>& corners) {
  // The cross products add up to twice the area, with a sign that depends on the direction of the
  // corners. A square of one metre gives 2 or -2; a box without width gives 0, and Box2D cannot
  // make a polygon of that.
  double area = 0;
  b2Vec2 previous = corners.back();
  for (const b2Vec2 corner : corners) {
    area += static_cast<double>(previous.x) * corner.y - static_cast<double>(corner.x) * previous.y;
    previous = corner;
  }
  return std::abs(area) > 1e-4;
}

// A radius goes before an outline, and an outline before the object's own box. The circle lies
// around the body's place, and its radius is not scaled.
void addPart(b2Body& body, const DisplayObject& object, const BodyPart& part) {
  b2FixtureDef fixture;
  fixture.density = static_cast<float>(part.density);
  fixture.friction = static_cast<float>(part.friction);
  fixture.restitution = static_cast<float>(part.bounce);
  fixture.isSensor = part.isSensor;
  fixture.filter.categoryBits = part.filter.categoryBits;
  fixture.filter.maskBits = part.filter.maskBits;
  fixture.filter.groupIndex = part.filter.groupIndex;

  // Both shapes are declared out here because the fixture definition points to one of them until
  // CreateFixture has copied it.
  b2CircleShape circle;
  b2PolygonShape polygon;
  if (part.radius) {
    circle.m_radius = static_cast<float>(*part.radius / kUnitsPerMetre);
    fixture.shape = &circle;
  } else {
    const std::vector<b2Vec2> corners = part.shape.empty() ? boxCorners(object) : outlineCorners(part.shape);
    // The body stays, only without this part.
    if (!isSolid(corners)) return;
    polygon.Set(corners.data(), static_cast<int>(corners.size()));
    fixture.shape = &polygon;
  }
  body.CreateFixture(&fixture);
}

/// A part of a body as it lies in the content area now.
class Outline {
 public:
  // A circle becomes 24 corners, 15 degrees apart. Whatever is no circle is a polygon, since
  // addPart makes nothing else.
  Outline(const b2Body& body, const b2Shape& shape) {
    if (shape.GetType() == b2Shape::e_circle) {
      const auto& circle = static_cast<const b2CircleShape&>(shape);
      for (int i = 0; i < kCircleCorners; ++i) {
        const double angle = 2 * std::numbers::pi * i / kCircleCorners;
        const b2Vec2 edge{static_cast<float>(std::cos(angle)), static_cast<float>(std::sin(angle))};
        add(body.GetWorldPoint(circle.m_p + circle.m_radius * edge));
      }
    } else {
      const auto& polygon = static_cast<const b2PolygonShape&>(shape);
      for (int i = 0; i < polygon.m_count; ++i) add(body.GetWorldPoint(polygon.m_vertices[i]));
    }
  }
  // The span points into this object, which must outlive it.
  std::span<const Point> corners() const { return std::span(places).first(count); }

 private:
  void add(b2Vec2 place) { places[count++] = toUnits(place); }

  std::array<Point, kCircleCorners> places;
  std::size_t count = 0;
};

}  // namespace

/// Lives until the last body and joint are gone.
struct PhysicsBody::World final : Counted, b2ContactListener, b2DestructionListener {
  // The references are weak, so a pair is skipped when one of its objects has gone before it is
  // told. `phase` points to a literal.
  struct Collision {
    const char* phase;
    Weak<DisplayObject> first, second;
  };

  World() {
    world.SetContactListener(this);
    world.SetDestructionListener(this);
    // A static body without parts or owner. It is the fixed end that touch joints need, and
    // eachBody passes it over.
    const b2BodyDef still;
    ground = world.CreateBody(&still);
  }

  // Box2D calls this in the middle of a step, when bodies can be neither made nor destroyed. So
  // the contact is only written down, and listeners hear of it after the step.
  void note(const char* phase, b2Contact& contact) {
    const PhysicsBody* first = ownerOf(contact.GetFixtureA());
    const PhysicsBody* second = ownerOf(contact.GetFixtureB());
    if (first && second) collisions.push_back({phase, first->object, second->object});
  }
  void BeginContact(b2Contact* contact) override { note("began", *contact); }
  void EndContact(b2Contact* contact) override { note("ended", *contact); }

  // Box2D destroys the joints of a body along with it and reports them here. Clearing the pointer
  // inside the TouchJoint keeps its remove() from destroying the joint a second time.
  void SayGoodbye(b2Joint* joint) override {
    if (auto* holder = reinterpret_cast<b2MouseJoint**>(joint->GetUserData().pointer)) *holder = nullptr;
  }
  void SayGoodbye(b2Fixture*) override {}

  template <class F>
  void eachBody(F function) {
    // The function must not destroy the body it gets, because the next one is read from that body
    // afterwards.
    for (b2Body* next = world.GetBodyList(); next; next = next->GetNext()) {
      if (auto* owner = reinterpret_cast<PhysicsBody*>(next->GetUserData().pointer)) function(*owner);
    }
  }

  // Positive y points down, as on the screen.
  b2World world{b2Vec2(0, kGravity)};
  b2Body* ground;
  std::vector<Collision> collisions, told;
};

// --- body ----------------------------------------------------------------------------------------------------------

PhysicsBody::PhysicsBody(Ref<World> home, DisplayObject& moved, b2Body* made)
    : world(std::move(home)), object(&moved), body(made) {
  // Box2D now holds this address, so the PhysicsBody must stay where it is until remove().
  body->GetUserData().pointer = reinterpret_cast<std::uintptr_t>(this);
}

PhysicsBody::~PhysicsBody() { remove(); }

// Can be called again without effect. Contacts that end through the destruction are still noted
// and told in the next update, and touch joints on the body lose their joint through SayGoodbye.
void PhysicsBody::remove() {
  if (!body) return;
  world->world.DestroyBody(body);
  body = nullptr;
}

Point PhysicsBody::linearVelocity() const { return body ? toUnits(body->GetLinearVelocity()) : Point{}; }
void PhysicsBody::setLinearVelocity(Point unitsPerSecond) {
  if (body) body->SetLinearVelocity(toMetres(unitsPerSecond));
}
double PhysicsBody::angularVelocity() const { return body ? body->GetAngularVelocity() * kDegrees : 0; }
void PhysicsBody::setAngularVelocity(double degreesPerSecond) {
  if (body) body->SetAngularVelocity(static_cast<float>(degreesPerSecond / kDegrees));
}
// The force is in newtons and is not converted; only the place where it acts is. The last argument
// wakes a resting body.
void PhysicsBody::applyForce(Point force, Point at) {
  if (body) body->ApplyForce({static_cast<float>(force.x), static_cast<float>(force.y)}, toMetres(at), true);
}
void PhysicsBody::setGravityScale(double scale) {
  if (body) body->SetGravityScale(static_cast<float>(scale));
}
void PhysicsBody::setLinearDamping(double damping) {
  if (body) body->SetLinearDamping(static_cast<float>(damping));
}
void PhysicsBody::setFixedRotation(bool isFixed) {
  if (body) body->SetFixedRotation(isFixed);
}
double PhysicsBody::mass() const { return body ? body->GetMass() : 0; }

/// Goes where the program has put the object since the last step.
void PhysicsBody::follow() {
  // `body` is not checked: the callers are eachBody, which finds only bodies still in the world,
  // and addBody, which has just made one.
  if (!object) return;
  const Transform outer = groupTransform(*object.get());
  // The object counts within its group, the body in the content area.
  const Point place = outer.apply(Point{object->x, object->y});
  const double rotation = object->rotation + turnOf(outer);
  // Compared with what the last follow() or lead() stored. Without this test each frame would wake
  // the body, and none could come to rest.
  const bool isSame = std::abs(place.x - lastPlace.x) < kSamePlace && std::abs(place.y - lastPlace.y) < kSamePlace &&
                      std::abs(rotation - lastRotation) < kSamePlace;
  if (isSame) return;
  lastPlace = place;
  lastRotation = rotation;
  body->SetTransform(toMetres(place), static_cast<float>(rotation / kDegrees));
  // SetTransform does not wake a body, so one moved while asleep would hang in its new place.
  body->SetAwake(true);
}

/// Takes the object to where the body has come.
void PhysicsBody::lead() {
  if (!object || !body->IsAwake() || body->GetType() == b2_staticBody) return;
  const Transform outer = groupTransform(*object.get());
  // Stored in content coordinates, so that the next follow() finds nothing changed. With a group
  // shifted by 40, a body at 100 puts the object at 60, and follow() gets 100 again.
  lastPlace = toUnits(body->GetPosition());
  lastRotation = body->GetAngle() * kDegrees;
  const Point place = outer.inverse().apply(lastPlace);
  object->x = place.x;
  object->y = place.y;
  object->rotation = lastRotation - turnOf(outer);
}

// --- touch joint ---------------------------------------------------------------------------------------------------

TouchJoint::TouchJoint(Ref<PhysicsBody> pulled, b2MouseJoint* made)
    : body(std::move(pulled)), joint(made), springFrequency(kTouchFrequency), springDamping(kTouchDamping) {
  // Points to the member, not to the joint, so that SayGoodbye can clear it. The TouchJoint must
  // therefore not move in memory.
  joint->GetUserData().pointer = reinterpret_cast<std::uintptr_t>(&joint);
}

TouchJoint::~TouchJoint() { remove(); }

// Box2D reports only joints that go with their body, so the pointer is cleared by hand here. The
// reference to the body keeps its world within reach.
void TouchJoint::remove() {
  if (!joint) return;
  body->world->world.DestroyJoint(joint);
  joint = nullptr;
}
bool TouchJoint::isRemoved() const { return joint == nullptr; }

Point TouchJoint::target() const { return joint ? toUnits(joint->GetTarget()) : Point{}; }
void TouchJoint::setTarget(Point inContent) {
  if (joint) joint->SetTarget(toMetres(inContent));
}
double TouchJoint::maximumForce() const { return joint ? joint->GetMaxForce() : 0; }
void TouchJoint::setMaximumForce(double force) {
  if (joint) joint->SetMaxForce(static_cast<float>(force));
}
double TouchJoint::frequency() const { return springFrequency; }
double TouchJoint::dampingRatio() const { return springDamping; }
// Kept here because the Box2D joint knows only stiffness and damping, from which frequency and
// ratio cannot be read directly.
void TouchJoint::setFrequency(double frequency) {
  springFrequency = frequency;
  tighten();
}
void TouchJoint::setDampingRatio(double ratio) {
  springDamping = ratio;
  tighten();
}

void TouchJoint::tighten() {
  if (!joint) return;
  float stiffness = 0, damping = 0;
  // Uses the masses of both bodies, so that one frequency swings alike for light and heavy ones.
  // With 5 hertz, a ratio of 0.7 and 1 kilogram, the stiffness is about 987 and the damping about
  // 44.
  b2LinearStiffness(stiffness, damping, static_cast<float>(springFrequency), static_cast<float>(springDamping),
                    joint->GetBodyA(), joint->GetBodyB());
  joint->SetStiffness(stiffness);
  joint->SetDamping(damping);
}

// --- world ---------------------------------------------------------------------------------------------------------

Physics::Physics() = default;
Physics::~Physics() = default;

PhysicsBody::World& Physics::loaded() {
  if (!world) world = make<PhysicsBody::World>();
  return *world;
}

Ref<PhysicsBody> Physics::addBody(DisplayObject& object, BodyKind kind, const std::vector<BodyPart>& parts) {
  if (object.isDestroyed()) return {};
  // An object has one body at most. Whoever still holds the old one keeps a PhysicsBody whose
  // calls do nothing or return zero.
  if (object.body) object.body->remove();

  PhysicsBody::World& home = loaded();
  b2BodyDef definition;
  definition.type = typeOf(kind);
  auto body = make<PhysicsBody>(Ref<PhysicsBody::World>(&home), object, home.world.CreateBody(&definition));
  for (const BodyPart& part : parts) addPart(*body->body, object, part);
  object.body = body;
  // The body was made at the origin; this takes it to the object before the first step.
  body->follow();
  return body;
}

Ref<TouchJoint> Physics::addTouchJoint(PhysicsBody& body, Point at) {
  if (!body.body) return {};
  b2MouseJointDef definition;
  definition.bodyA = body.world->ground;
  definition.bodyB = body.body;
  // Also fixes the point of the body that is held: the part lying at `at` now is the one pulled to
  // later targets.
  definition.target = toMetres(at);
  definition.maxForce = kTouchForcePerMass * body.body->GetMass();
  body.body->SetAwake(true);
  auto* joint = static_cast<b2MouseJoint*>(body.world->world.CreateJoint(&definition));
  auto touch = make<TouchJoint>(Ref<PhysicsBody>(&body), joint);
  // Needs the finished joint, since the stiffness is computed from its two bodies.
  touch->tighten();
  return touch;
}

void Physics::update(double milliseconds) {
  if (!isRunning || !world) return;
  world->eachBody([](PhysicsBody& body) { body.follow(); });
  // 20 milliseconds make two steps of 10. The small subtraction keeps a rounding error from adding
  // a step to a frame of exactly 50, which makes three. Zero milliseconds make no step, so the
  // division below is never by zero.
  const int steps = static_cast<int>(std::ceil(milliseconds / kLongestStep - 1e-6));
  for (int i = 0; i < steps; ++i) {
    world->world.Step(static_cast<float>(milliseconds / steps / 1000), kVelocityRounds, kPositionRounds);
  }
  world->eachBody([](PhysicsBody& body) { body.lead(); });
  // Comes last, so that listeners find the objects in their new places and may add or remove
  // bodies.
  tellCollisions();
}

void Physics::tellCollisions() {
  const Ref<PhysicsBody::World> alive = world;
  // A listener that removes a body causes new notes. They go to the other list, not the one being
  // walked through, and wait for the next update.
  std::swap(alive->collisions, alive->told);
  for (const auto& [phase, first, second] : alive->told) {
    // Holds both objects until each has been told, even if the first listener lets go of the
    // other. Each gets an event with itself in front.
    const Ref<DisplayObject> one = first.lock(), other = second.lock();
    if (!one || !other) continue;
    CollisionEvent toOne(phase, *one, *other), toOther(phase, *other, *one);
    one->dispatch(toOne);
    other->dispatch(toOther);
  }
  alive->told.clear();
}

void Physics::draw(Canvas& canvas) const {
  if (!world) return;
  for (b2Body* body = world->world.GetBodyList(); body; body = body->GetNext()) {
    const Colour colour = body->IsAwake() ? kBodyColour : kRestingColour;
    for (b2Fixture* fixture = body->GetFixtureList(); fixture; fixture = fixture->GetNext()) {
      // Needs a name, because the corners handed to the canvas lie inside it.
      const Outline outline(*body, *fixture->GetShape());
      canvas.stroke(outline.corners(), {}, kLineWidth, colour, BlendMode::kNormal);
    }
  }
}
