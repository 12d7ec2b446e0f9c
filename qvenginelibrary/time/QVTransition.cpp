#include "QVTransition.h"

#include "Application.h"

TransitionControls::TransitionControls() = default;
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

Key TransitionControls::startTransition(const Key& id, const Ref<Transition>& started) {
  return namedTransitions.add(started, id);
}
Key TransitionControls::startTransition(const Ref<Transition>& started) { return namedTransitions.add(started); }
void TransitionControls::pauseTransition(const Key& id) { namedTransitions.pause(id); }
void TransitionControls::resumeTransition(const Key& id) { namedTransitions.resume(id); }
void TransitionControls::cancelTransition(const Key& id) { namedTransitions.cancel(id); }
void TransitionControls::pauseAllTransitions() { namedTransitions.pauseAll(); }
void TransitionControls::resumeAllTransitions() { namedTransitions.resumeAll(); }
void TransitionControls::cancelAllTransitions() { namedTransitions.cancelAll(); }
