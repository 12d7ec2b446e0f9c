#include "QVTransition.h"

#include "Application.h"
#include "WholeObject.h"

namespace {

/// A function of an object may end that object, which then lasts until the function returns.
void keepDuringCall(Callback<DisplayObject&>& function, const Weak<Counted>& object) {
  if (!function) return;
  function = [object, function](DisplayObject& target) {
    const Ref<Counted> alive = object.lock();
    function(target);
  };
}

}  // namespace

TransitionControls::~TransitionControls() {
  for (const Ref<Transition>& transition : namedTransitions.takeAll()) transition->endSilently();
}

void TransitionControls::prepareTransition(TransitionParams& params, const std::optional<Key>& id) {
  if (id) cancelTransition(*id);
  const Weak<Counted> object = wholeObject(*this);
  for (auto* function : {&params.onStart, &params.onComplete, &params.onCancel}) keepDuringCall(*function, object);
}

Key TransitionControls::transitionTo(DisplayObject& target, TransitionParams params, std::optional<Key> id) {
  prepareTransition(params, id);
  return namedTransitions.add(app().transitions.to(target, params), std::move(id));
}

Key TransitionControls::transitionFrom(DisplayObject& target, TransitionParams params, std::optional<Key> id) {
  prepareTransition(params, id);
  return namedTransitions.add(app().transitions.from(target, params), std::move(id));
}
