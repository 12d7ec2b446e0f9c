#pragma once

#include "NamedHandles.h"
#include "Transitions.h"

/// Gives an object animations of its own, by name: the engine's transitions and the library's tweens alike.
/// Starting one under a name that is taken cancels the earlier one first. They end with the object.
///
///     transitionTo(*this, {.alpha = 1, .time = 250}, "appear");
///     startTransition("breathing", QVTransitionImproved->to(*sprite, {.yScale = 1, .loopCount = kForever}));
///     cancelTransition("breathing");
class TransitionControls {
 public:
  // Without a name they get a number. Either is given back, and serves for the operations below.

  /// Moves the target to the given values.
  Key transitionTo(DisplayObject& target, const TransitionParams& params, const std::optional<Key>& id = {});
  /// Moves the target from the given values to where it stands.
  Key transitionFrom(DisplayObject& target, const TransitionParams& params, const std::optional<Key>& id = {});
  /// Takes in a transition or a tween that was started elsewhere.
  Key startTransition(const Key& id, const Ref<Transition>& started);
  Key startTransition(const Ref<Transition>& started);

  void pauseTransition(const Key& id);
  void resumeTransition(const Key& id);
  void cancelTransition(const Key& id);
  void pauseAllTransitions();
  void resumeAllTransitions();
  void cancelAllTransitions();

 protected:
  TransitionControls();
  virtual ~TransitionControls();

 private:
  NamedHandles<TransitionControls, Transition> namedTransitions{*this};
};
