#pragma once

#include <limits>
#include <vector>

#include "EnumNames.h"
#include "Handle.h"
#include "Touches.h"

enum class SwipeDirection { kLeft, kRight, kUp, kDown };
inline constexpr const char* kSwipeDirectionNames[] = {"left", "right", "up", "down"};
constexpr Names<SwipeDirection> namesOf(SwipeDirection) { return kSwipeDirectionNames; }

/// The touch that made the swipe, and where it leads.
struct SwipeEvent : TouchEvent {
  SwipeEvent(const TouchEvent& touch, SwipeDirection leading) : TouchEvent(touch), direction(leading) {
    name = "swipe";
  }
  SwipeDirection direction;
};

struct SwipeParams {
  double speedSensitivity = 100;  ///< units per second that a finger must have made on an axis when it lifts
  double xLimit = std::numeric_limits<double>::infinity();  ///< a finger that gets further has swiped already
  double yLimit = std::numeric_limits<double>::infinity();
};

/// Gives display objects a "swipe" event.
///
///     QVSwipe->addSwipeEventListener(*card, {.xLimit = 60});
///     card->addListener("swipe", *this, &Album::turn);   // void turn(const SwipeEvent& event)
///
/// A finger swipes once. Fast across and down at the same time counts as both, first across. The touches go on to
/// whoever else listens.
class SwipeDetectors : public Counted {
 public:
  SwipeDetectors();
  ~SwipeDetectors() override;

  /// An object that has one keeps it.
  void addSwipeEventListener(DisplayObject& object, const SwipeParams& params = {});
  void removeSwipeEventListener(DisplayObject& object);

 private:
  class Detector;
  std::vector<Ref<Detector>> detectors;
};

inline constexpr Handle<SwipeDetectors> QVSwipe{"qvenginelibrary.QVSwipe"};
