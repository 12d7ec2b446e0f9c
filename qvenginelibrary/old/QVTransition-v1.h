#pragma once

#include "Handle.h"
#include "NamedHandles.h"
#include "Transitions.h"

/// The first version of the library's transitions. Once it is loaded, it stands in the place of the engine's, so that
/// one call cancels all that the program has started there. Objects keep theirs by name as ever, with
/// `TransitionControls`.
class TransitionsV1 : public Counted {
 public:
  TransitionsV1();
  ~TransitionsV1() override;

  // The engine's own. `cancelAll` leaves alone what is started with `add` off.
  Ref<Transition> to(DisplayObject& target, const TransitionParams& params, bool add = true);
  Ref<Transition> from(DisplayObject& target, const TransitionParams& params, bool add = true);
  Ref<Transition> dissolve(DisplayObject& source, DisplayObject& destination, double duration = 500, double delay = 0,
                           bool add = true);

  /// There need not be a transition.
  void cancel(const Ref<Transition>& transition) const;
  void cancelAll() { transitions.cancelAll(); }

 private:
  Ref<Transition> registered(const Ref<Transition>& started, bool add);

  NamedHandles<TransitionsV1, Transition> transitions{*this};
  decltype(Transitions::to)::Operation oldTo, oldFrom;
  decltype(Transitions::dissolve)::Operation oldDissolve;
};

inline constexpr Handle<TransitionsV1> QVTransition_v1{"qvenginelibrary.old.QVTransition-v1"};
