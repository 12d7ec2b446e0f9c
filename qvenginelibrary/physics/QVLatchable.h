#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "LivingGroup.h"
#include "Physics.h"
#include "Shapes.h"
#include "Touches.h"

/// Makes a display object a place where latchables come to rest: `class Nest : public Group, public Latch`. It needs a
/// body that they meet.
struct Latch {
  std::string latchType{};
  bool latchFull = false;  ///< takes no more of them
};

/// Something that the player drags with a finger. Let go, it travels to the nearest free latch that it lies on, or back
/// to where it came from.
///
///     auto egg = insert(make<QVLatchable>({.width = 40, .height = 40, .latchesTo = {"nest"}}));
///     egg->insert(QVStyle->newImage(...));
///     egg->gameObject_start(true);
///
/// Bodies move it, so the physics must run (`app().physics.start()`). It starts with the screen that it stands on, but
/// can be dragged only once its controls are active.
class QVLatchable : public LivingGroup {
 public:
  struct Params {
    double width = 0, height = 0;  ///< where a finger takes hold of it
    double offsetX = 0, offsetY = 0;
    std::set<std::string> latchesTo{};
    double density = 1;
    std::vector<double> shape{};  ///< the outline of its body; empty is the box above
    CollisionFilter collisionFilter{};
    GameObjectNotifications notifications{};
    Callback<QVLatchable&> customBuilder{};  ///< gives it another body, or none
    Callback<TouchJoint&> jointConfigurer = &QVLatchable::pullHard;
    Callback<QVLatchable&, TouchEvent&> onTouch{};
    Callback<QVLatchable&, CollisionEvent&> onCollision{};
    /// Also for latches that it doesn't latch to.
    Callback<QVLatchable&, DisplayObject&, CollisionEvent&> onHoverLatch{}, onUnhoverLatch{};
    /// When it sets out for a latch and when it has come to rest; nullptr is none, or one that is gone.
    Callback<QVLatchable&, DisplayObject*> onLatch{}, onDidLatch{};
    Callback<QVLatchable&> onStart{}, onStop{}, onPause{}, onResume{};
  };
  explicit QVLatchable(Params params);

  const Params config;
  std::set<std::string> latchesTo;  ///< the types of latches that it takes
  const Ref<Rect> baseRect;         ///< its middle is what comes to lie on a latch

  /// Without them it neither follows a finger nor tells of what it meets.
  void setLatchControlsActive(bool isActive);
  bool latchControlsActive() const { return isActive; }

  /// Where it would go now; the latch that it belongs to when no other is in reach.
  Ref<DisplayObject> getPreferredLatch() const;
  Ref<DisplayObject> currentLatch() const { return current && !current->isDestroyed() ? current.lock() : nullptr; }
  /// Lets it belong to a latch without going there; nullptr lets it go.
  void setCurrentLatch(DisplayObject* latch);
  /// Sends it there, unless a finger holds it. It can't be grabbed on the way.
  void latchTo(DisplayObject* latch);
  /// Forgets latches in reach that are full, or no longer of a type it takes.
  void cleanLatches();

  /// Takes it from the finger that drags it.
  void finishTouch();
  /// That, and lets go of the latch that holds it.
  void deleteJoints();

 protected:
  void onStart(Arguments arguments) override;
  void onStop() override;
  void onPause() override { config.onPause(*this); }
  void onResume() override { config.onResume(*this); }

 private:
  /// A latch that it lies on, with as many parts as the count says.
  struct Reach {
    Weak<DisplayObject> latch;
    int count;
  };
  static void pullHard(TouchJoint& joint);
  void buildBody();
  bool touch(TouchEvent& event);
  void grab(const TouchEvent& event);
  void collision(CollisionEvent& event);
  void incrementLatchReferenceCount(DisplayObject& latch, int increment);

  Point truePlace() const { return localToContent({baseRect->x, baseRect->y}); }
  Ref<TouchJoint> newJoint(Point at);
  void deleteLatchJoint();
  void checkLater(double delay);
  void checkTravel();
  void finishTravel();

  bool isActive = false, isTravelling = false;
  std::optional<TouchId> draggingFinger;
  Weak<DisplayObject> current, aim;
  std::vector<Reach> latches;
  Ref<TouchJoint> dragJoint, latchJoint;
  int travelChecks = 0;
};
