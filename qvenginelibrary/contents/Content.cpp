#include "Content.h"

#include <utility>

#include "QVContentStack.h"

namespace {

constexpr char kFade[] = "alphaTransition";

}  // namespace

Content::Content(QVContentStack& host) : contentStack(host) {
  alpha = 0;
  isVisible = false;
}

void Content::onStart(Arguments arguments) {
  active = true;
  isVisible = true;
  appear();
  LivingGroup::onStart(arguments);
}

void Content::onStop(Arguments arguments) {
  deactivate();
  LivingGroup::onStop(arguments);
}

/// Answers whether it was active.
bool Content::deactivate() {
  if (!std::exchange(active, false)) return false;
  onDeactivate();
  return true;
}

void Content::finish(Callback<> onGone) {
  if (!deactivate()) return;
  disappear([this, onGone] {
    isVisible = false;
    contentStack.popOrStopContent(*this);
    onGone();
  });
}

void Content::appear() { transitionLocked(*this, {.alpha = 1}, kFade); }

void Content::disappear(Callback<> onGone) {
  transitionLocked(*this, {.alpha = 0, .onComplete = onGone, .onCancel = onGone}, kFade);
}

void Content::transitionLocked(DisplayObject& target, TransitionParams params, const std::string& name) {
  params.onComplete = [alive = Ref<QVContentStack>(&contentStack), lock = contentStack.lockTouches(),
                       completed = std::move(params.onComplete)](DisplayObject& moved) mutable {
    lock = {};
    completed(moved);
  };
  transitionTo(target, params, name);
}
