/*
 * Starts engine transitions for an object and files them by key, so that they can be cancelled by
 * id and end with the object.
 */
#include "QVTransition.h"

#include "Application.h"
#include "WholeObject.h"

TransitionControls::~TransitionControls() {
  for (const Ref<Transition>& transition : namedTransitions.takeAll()) transition->endSilently();
}

Key TransitionControls::transitionTo(DisplayObject& target, const TransitionParams& params,
                                     const std::optional<Key>& id) {
  // Comes before the new one is filed under the same id, or the cancel would strike that one
  // instead.
  if (id) cancelTransition(*id);
  return fileTransition(app().transitions.to(target, params), id);
}

Key TransitionControls::transitionFrom(DisplayObject& target, const TransitionParams& params,
                                       const std::optional<Key>& id) {
  if (id) cancelTransition(*id);
  return fileTransition(app().transitions.from(target, params), id);
}

Key TransitionControls::fileTransition(const Ref<Transition>& started, const std::optional<Key>& id) {
  if (started) started->owner = wholeObject(*this);
  return namedTransitions.add(started, id);
}
