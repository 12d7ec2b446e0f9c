#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Events.h"
#include "Geometry.h"
#include "Ref.h"

class Canvas;
class DisplayObject;
class b2Body;
class b2MouseJoint;

/// Which bodies meet: those whose categories are in each other's mask. Bodies of one group above 0 always meet, those
/// of one below 0 never.
struct CollisionFilter {
  std::uint16_t categoryBits = 1, maskBits = 0xffff;
  std::int16_t groupIndex = 0;
};

/// A part of a body. With neither outline nor radius it is the box of the object.
struct BodyPart {
  std::vector<double> shape{};     ///< x1, y1, x2, y2 ...: three to eight corners of a convex outline
  std::optional<double> radius{};  ///< of a circle around the object's place
  double density = 1;
  double friction = 0.2;
  double bounce = 0;
  bool isSensor = false;  ///< notices others and pushes none
  CollisionFilter filter{};
};

enum class BodyKind { kDynamic, kKinematic, kStatic };

/// What makes an object heavy. It moves and turns its object, follows when somebody else moves that, and ends with it.
/// Speeds are in content units and degrees per second. Once removed, it reads as standing still and does nothing.
class PhysicsBody : public Counted {
 public:
  Point linearVelocity() const;
  void setLinearVelocity(Point unitsPerSecond);
  double angularVelocity() const;
  void setAngularVelocity(double degreesPerSecond);
  /// Pushes at a point of the content area.
  void applyForce(Point force, Point at);
  void setGravityScale(double scale);     ///< 0 floats
  void setLinearDamping(double damping);  ///< how strongly the air slows it down
  void setFixedRotation(bool isFixed);    ///< nothing turns it any more
  double mass() const;

 protected:
  ~PhysicsBody() override;

 private:
  friend class Physics;
  friend class TouchJoint;
  friend class DisplayObject;
  struct World;
  PhysicsBody(Ref<World> world, DisplayObject& object, b2Body* body);
  template <class T, class... A>
  friend Ref<T> make(A&&...);
  void remove();
  void follow();
  void lead();

  Ref<World> world;
  Weak<DisplayObject> object;
  b2Body* body;
  Point lastPlace;
  double lastRotation = 0;
};

/// Pulls a body to a point, as a finger does.
class TouchJoint : public Counted {
 public:
  Point target() const;
  void setTarget(Point inContent);
  double maximumForce() const;
  void setMaximumForce(double force);
  double frequency() const;  ///< of the spring, in swings per second
  void setFrequency(double frequency);
  double dampingRatio() const;  ///< 1 comes to rest without a swing
  void setDampingRatio(double ratio);
  void remove();
  bool isRemoved() const;

 protected:
  ~TouchJoint() override;

 private:
  friend class Physics;
  TouchJoint(Ref<PhysicsBody> pulled, b2MouseJoint* joint);
  template <class T, class... A>
  friend Ref<T> make(A&&...);

  void tighten();

  Ref<PhysicsBody> body;
  b2MouseJoint* joint;
  double springFrequency, springDamping;
};

/// Two bodies meet or part. Both objects hear it, after the bodies have moved.
struct CollisionEvent : Event {
  CollisionEvent(std::string phase, DisplayObject& hearing, DisplayObject& met)
      : Event("collision"), phase(std::move(phase)), target(hearing), other(met) {}
  std::string phase;  ///< "began" or "ended"
  DisplayObject& target;
  DisplayObject& other;
};

/// The world in which bodies fall and collide. Nothing moves until it is started; bodies may be made before.
class Physics {
 public:
  Physics();
  ~Physics();
  Physics(const Physics&) = delete;

  void start() { isRunning = true; }
  void pause() { isRunning = false; }

  /// Gives the object a body in the place of any earlier one; `object.body` is the same.
  Ref<PhysicsBody> addBody(DisplayObject& object, BodyKind kind = BodyKind::kDynamic,
                           const std::vector<BodyPart>& parts = {BodyPart{}});
  /// Takes hold of a body at a point of the content area.
  Ref<TouchJoint> addTouchJoint(PhysicsBody& body, Point at);

  // --- for the engine ---
  void update(double milliseconds);
  /// The outlines of all bodies.
  void draw(Canvas& canvas) const;

 private:
  PhysicsBody::World& loaded();
  void tellCollisions();

  Ref<PhysicsBody::World> world;
  bool isRunning = false;
};
