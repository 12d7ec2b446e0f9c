#include "QVLatchable.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Application.h"
#include "Console.h"
#include "QVConfiguration.h"

namespace {

// A joint that holds on whatever happens.
constexpr double kMaximumForce = 1000000, kFrequency = 10000, kDampingRatio = 1;
constexpr double kLinearDamping = 22;

// How its travel is watched.
constexpr const char* kLatchTravel = "kLatchTravel";
constexpr double kFirstCheck = 30;              // milliseconds
constexpr int kMostChecks = 10;                 // it has arrived with the next one, whatever it does
constexpr double kAtRest = 1, kOnItsWay = 100;  // units per second
constexpr double kTimeScale = 450;              // of the way that is left, to look again a little before its end

Point placeOf(const DisplayObject& object) {
  const Point place{object.x, object.y};
  return object.parent() ? object.parent()->localToContent(place) : place;
}

const Latch* latchOf(const DisplayObject* object) {
  const auto* latch = dynamic_cast<const Latch*>(object);
  return latch && !latch->latchType.empty() && !object->isDestroyed() ? latch : nullptr;
}

double wayBetween(Point a, Point b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }

}  // namespace

void QVLatchable::pullHard(TouchJoint& joint) {
  joint.setMaximumForce(kMaximumForce);
  joint.setFrequency(kFrequency);
  joint.setDampingRatio(kDampingRatio);
}

QVLatchable::QVLatchable(Params params)
    : LivingGroup(params.notifications),
      config(std::move(params)),
      latchesTo(config.latchesTo),
      baseRect(insert(make<Rect>(config.offsetX, config.offsetY, config.width, config.height))) {
  baseRect->isVisible = false;
  baseRect->isHitTestable = true;
  config.customBuilder ? config.customBuilder(*this) : buildBody();
  // What it lies on is counted from now on: it may be started there, and must not miss when it leaves.
  addListener("collision", *this, &QVLatchable::collision);
}

void QVLatchable::buildBody() {
  const Ref<PhysicsBody> made = app().physics.addBody(
      *this, BodyKind::kDynamic,
      {{.shape = config.shape, .density = config.density, .isSensor = true, .filter = config.collisionFilter}});
  made->setGravityScale(0);
  made->setFixedRotation(true);
  made->setLinearDamping(kLinearDamping);
}

// --- life ----------------------------------------------------------------------------------------------------------

void QVLatchable::onStart(Arguments arguments) {
  const Value active = arguments.empty() ? Value() : arguments[0];
  if (active.isAbsent()) {
    // as it should be
  } else if (!active.as<bool>()) {
    throw Error("QVLatchable : ERROR - onStart received non-nil, non-boolean parameter '" + active.toText() +
                "' in its second parameter 'active'.");
  } else if (configQV->debug) {
    app().console.print(
        "QVLatchable : WARNING : DEPRECATED - passing the 'active' flag in QVLatchable gameObject_start is deprecated. "
        "Always set the active status with setLatchControlsActive(true) or setLatchControlsActive(false) instead.");
    app().console.print(currentStackTrace());
  }
  isTravelling = false;
  addListener("touch", *this, &QVLatchable::touch);
  setLatchControlsActive(active.get(false));
  config.onStart(*this);
}

void QVLatchable::onStop() {
  config.onStop(*this);
  setLatchControlsActive(false);
  removeListener("touch", *this, &QVLatchable::touch);
}

void QVLatchable::setLatchControlsActive(bool active) {
  isActive = active;
  if (!active) deleteJoints();
}

// --- dragging ------------------------------------------------------------------------------------------------------

/// Takes every touch while it is active.
bool QVLatchable::touch(TouchEvent& event) {
  if (!isActive) return false;
  config.onTouch(*this, event);
  if (!isActive) return false;
  if (event.phase == TouchPhase::kBegan) {
    const bool isGone = event.id && !app().touches.isDown(*event.id);
    if (!isGone && !isTravelling) grab(event);  // whoever heard of the touch may have changed either
  } else if (!draggingFinger || event.id != draggingFinger) {
    return true;
  } else if (event.phase == TouchPhase::kMoved) {
    if (dragJoint) dragJoint->setTarget({event.x, event.y});
  } else {
    finishTouch();
    if (const Ref<DisplayObject> latch = getPreferredLatch()) latchTo(latch.get());
  }
  return true;
}

void QVLatchable::grab(const TouchEvent& event) {
  deleteJoints();
  draggingFinger = event.id;
  if (event.id) app().touches.setFocus(*this, event.id);
  dragJoint = newJoint({event.x, event.y});
}

void QVLatchable::finishTouch() {
  if (draggingFinger) app().touches.releaseFocus(std::exchange(draggingFinger, {}));
  if (dragJoint) std::exchange(dragJoint, {})->remove();
}

void QVLatchable::deleteJoints() {
  finishTouch();
  deleteLatchJoint();
}

void QVLatchable::deleteLatchJoint() {
  if (latchJoint) std::exchange(latchJoint, {})->remove();
}

Ref<TouchJoint> QVLatchable::newJoint(Point at) {
  const Ref<TouchJoint> joint = body ? app().physics.addTouchJoint(*body, at) : nullptr;
  if (joint) config.jointConfigurer(*joint);
  return joint;
}

// --- latches -------------------------------------------------------------------------------------------------------

void QVLatchable::collision(CollisionEvent& event) {
  if (isActive) config.onCollision(*this, event);
  const Latch* latch = latchOf(&event.other);
  if (!latch || &event.other == this) return;
  const bool hasBegun = event.phase == "began";
  if (!hasBegun || latchesTo.contains(latch->latchType)) {
    incrementLatchReferenceCount(event.other, hasBegun ? 1 : -1);
  }
  if (isActive) (hasBegun ? config.onHoverLatch : config.onUnhoverLatch)(*this, event.other, event);
}

void QVLatchable::incrementLatchReferenceCount(DisplayObject& latch, int increment) {
  const auto found = std::ranges::find_if(latches, [&](const Reach& reach) { return reach.latch == &latch; });
  if (found != latches.end()) {
    found->count += increment;
  } else {
    latches.push_back({Weak<DisplayObject>(&latch), increment});
  }
  std::erase_if(latches, [](const Reach& reach) { return reach.count <= 0 || !reach.latch; });
}

void QVLatchable::cleanLatches() {
  std::erase_if(latches, [this](const Reach& reach) {
    if (reach.latch && current == reach.latch.get()) return false;
    const Latch* latch = latchOf(reach.latch.get());
    return !latch || latch->latchFull || !latchesTo.contains(latch->latchType);
  });
}

Ref<DisplayObject> QVLatchable::getPreferredLatch() const {
  DisplayObject* nearest = nullptr;
  double shortest = INFINITY;
  for (const Reach& reach : latches) {
    DisplayObject* object = reach.latch.get();
    const Latch* latch = latchOf(object);
    if (!latch || latch->latchFull || current == object) continue;
    const double way = wayBetween(placeOf(*object), truePlace());
    if (way >= shortest) continue;
    nearest = object;
    shortest = way;
  }
  return nearest ? Ref<DisplayObject>(nearest) : currentLatch();
}

void QVLatchable::setCurrentLatch(DisplayObject* latch) {
  if (!latch) {
    current = {};
    deleteLatchJoint();
  } else if (!latch->isDestroyed() && latch != this) {
    current = Weak<DisplayObject>(latch);
  }
}

// --- travel --------------------------------------------------------------------------------------------------------

void QVLatchable::latchTo(DisplayObject* latch) {
  if (draggingFinger) return;
  setCurrentLatch(latch);
  if (!isActive) return;
  deleteJoints();
  isTravelling = true;
  removeListener("touch", *this, &QVLatchable::touch);
  aim = Weak<DisplayObject>(latch);
  const bool isThere = latch && !latch->isDestroyed();
  if (isThere && (latchJoint = newJoint(truePlace()))) latchJoint->setTarget(placeOf(*latch));
  travelChecks = 0;
  if (isThere && wayBetween(placeOf(*latch), truePlace()) > 0) {
    checkLater(kFirstCheck);
  } else {
    startTimer(kLatchTravel, 0, [this] { finishTravel(); });
  }
  config.onLatch(*this, latch);  // last, as it may stop the object or send it elsewhere
}

void QVLatchable::checkLater(double delay) {
  ++travelChecks;
  startTimer(kLatchTravel, delay, [this] { checkTravel(); });
}

void QVLatchable::checkTravel() {
  if (!aim || aim->isDestroyed()) return finishTravel();
  const Point velocity = body ? body->linearVelocity() : Point{};
  const double across = std::abs(velocity.x), down = std::abs(velocity.y);
  if (across + down < kAtRest || travelChecks > kMostChecks) return finishTravel();
  const Point place = truePlace(), goal = placeOf(*aim.get());
  const double wayAcross = std::abs(goal.x - place.x), wayDown = std::abs(goal.y - place.y);
  const bool isMostlyAcross = wayAcross >= wayDown;
  const double speed = isMostlyAcross ? across : down;
  checkLater(speed > kOnItsWay ? kTimeScale * (isMostlyAcross ? wayAcross : wayDown) / speed : 0);
}

void QVLatchable::finishTravel() {
  if (isDestroyed()) return;
  isTravelling = false;
  addListener("touch", *this, &QVLatchable::touch);
  config.onDidLatch(*this, aim.get());
}
