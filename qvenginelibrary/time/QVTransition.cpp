#include "QVTransition.h"

#include "Application.h"

TransitionControls::~TransitionControls() {
  for (const Ref<Transition>& transition : namedTransitions.takeAll()) transition->endSilently();
}

Key TransitionControls::transitionTo(DisplayObject& target, const TransitionParams& params,
                                     const std::optional<Key>& id) {
  const Ref<Counted> alive = wholeObject(*this);
  if (id) cancelTransition(*id);
  return namedTransitions.add(app().transitions.to(target, params), id);
}

Key TransitionControls::transitionFrom(DisplayObject& target, const TransitionParams& params,
                                       const std::optional<Key>& id) {
  const Ref<Counted> alive = wholeObject(*this);
  if (id) cancelTransition(*id);
  return namedTransitions.add(app().transitions.from(target, params), id);
}
