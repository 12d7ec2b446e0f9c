#include "QVTransition-v1.h"

TransitionsV1::TransitionsV1()
    : oldTo(app().transitions.to.replace([this](auto& target, const auto& params) { return to(target, params); })),
      oldFrom(
          app().transitions.from.replace([this](auto& target, const auto& params) { return from(target, params); })),
      oldDissolve(
          app().transitions.dissolve.replace([this](auto& source, auto& destination, double duration, double delay) {
            return dissolve(source, destination, duration, delay);
          })) {}

TransitionsV1::~TransitionsV1() {
  app().transitions.to.replace(oldTo);
  app().transitions.from.replace(oldFrom);
  app().transitions.dissolve.replace(oldDissolve);
}

Ref<Transition> TransitionsV1::registered(const Ref<Transition>& started, bool add) {
  if (add) transitions.add(started);
  return started;
}

Ref<Transition> TransitionsV1::to(DisplayObject& target, const TransitionParams& params, bool add) {
  return registered(oldTo(target, params), add);
}
Ref<Transition> TransitionsV1::from(DisplayObject& target, const TransitionParams& params, bool add) {
  return registered(oldFrom(target, params), add);
}
Ref<Transition> TransitionsV1::dissolve(DisplayObject& source, DisplayObject& destination, double duration,
                                        double delay, bool add) {
  return registered(oldDissolve(source, destination, duration, delay), add);
}

void TransitionsV1::cancel(const Ref<Transition>& transition) const {
  if (transition) transition->cancel();
}
