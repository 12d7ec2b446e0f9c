#pragma once

#include <algorithm>
#include <concepts>
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "Error.h"
#include "WholeObject.h"

/// What inputs carry when they carry nothing.
struct NoParams {};

/// A method of the machine's owner, or a function that takes the owner. Either may leave out the last of what it is
/// given.
template <class Owner, class... Given>
class MachineAction {
 public:
  MachineAction() {}
  template <class F>
  requires(!std::same_as<F, MachineAction>) MachineAction(F action)
      : function([action](Owner& owner, Given... arguments) { call(action, owner, arguments...); }) {}

  void operator()(Owner& owner, Given... arguments) const {
    if (function) function(owner, arguments...);
  }

 private:
  template <class F, class Params, class... States>
  static void call(const F& action, Owner& owner, Params& params, States... states) {
    if constexpr (std::invocable<const F&, Owner&, Params&, States...>) {
      std::invoke(action, owner, params, states...);
    } else if constexpr (std::invocable<const F&, Owner&, Params&>) {
      std::invoke(action, owner, params);
    } else {
      std::invoke(action, owner);
    }
  }

  std::function<void(Owner&, Given...)> function;
};

template <class Owner, class State, class Input, class Params>
struct MachineTransition {
  Input input;
  State state;
  MachineAction<Owner, const Params&, State, State> onTransition{};  ///< told both states, the old one first
};

template <class Owner, class State, class Input, class Params>
struct MachineState {
  MachineAction<Owner, const Params&> onEnter{}, onExit{};
  std::vector<MachineTransition<Owner, State, Input, Params>> transitionTable{};
};

/// The table that a machine goes by.
template <class Owner, class State, class Input, class Params>
struct MachineDefinition {
  State initialState;
  Params initialParameters{};  ///< for `resetState`
  std::map<State, MachineState<Owner, State, Input, Params>> states;
};

/// Goes from state to state by a table, and calls the owner's methods on the way. It serves as a base class or as a
/// member; the table stands at the top of the owner's .cpp:
///
///     const Door::Machine::Definition Door::kMachine = {
///         .initialState = kShut,
///         .states = {
///             {kShut, {.onEnter = &Door::showShut, .transitionTable = {{kPush, kOpen, &Door::creak}}}},
///             {kOpen, {.onEnter = &Door::showOpen, .transitionTable = {{kPull, kShut}, {kKick, kBroken}}}},
///             {kBroken, {}},
///         }};
///
///     Door::Door() : Machine(*this, kMachine) {}     // class Door : public Group, public StateMachine<Door, ...>
///     door->transitionWithInput(kPush);              // an input that the state's table lacks changes nothing
///
/// An input sent while the machine is on its way to another state waits until it has arrived. If a method raises an
/// error, the machine stays where it has got to, and takes the waiting inputs with the next one.
template <class Owner, class State, class Input, class Params = NoParams>
class StateMachine {
 public:
  using Machine = StateMachine;
  using Definition = MachineDefinition<Owner, State, Input, Params>;

  /// Starts in the initial state without entering it; `resetState` enters it.
  StateMachine(Owner& object, const Definition& table) : machineOwner(object), machineDefinition(table) {
    loadState(machineDefinition.initialState);
  }
  StateMachine(Owner&, const Definition&&) = delete;  // it is used, not copied
  StateMachine(const StateMachine&) = delete;         // a copy would call the first owner

  State state() const { return currentState->first; }
  bool machineIsOnTransition() const { return isOnTransition; }

  void transitionWithInput(Input input, const Params& params = {}) {
    stateMachineQueue.push_back({input, params});
    if (isOnTransition) return;
    const Ref<Counted> alive = wholeObject(machineOwner);
    while (handledInputs < stateMachineQueue.size()) {
      const PendingInput next = std::move(stateMachineQueue[handledInputs++]);
      takeInput(next);
    }
    stateMachineQueue.clear();
    handledInputs = 0;
  }

  // These act at once, whether the machine is on its way or not.

  /// Leaves the current state and enters the other one.
  void setState(State next, const MachineAction<Owner, const Params&, State, State>& onTransition = {},
                const Params& params = {}) {
    const Ref<Counted> alive = wholeObject(machineOwner);
    const State previous = state();
    exitState(params);
    onTransition(machineOwner, params, previous, next);
    loadState(next);
    enterState(params);
  }
  void resetState(const std::optional<Params>& params = {}) {
    setState(machineDefinition.initialState, {}, params ? *params : machineDefinition.initialParameters);
  }
  void enterState(const Params& params = {}) { currentState->second.onEnter(machineOwner, params); }
  void exitState(const Params& params = {}) { currentState->second.onExit(machineOwner, params); }
  /// Is in that state from now on, and calls nothing.
  void loadState(State next) {
    const auto found = machineDefinition.states.find(next);
    if (found == machineDefinition.states.end()) {
      throw Error("ERROR : QVUtil :  loadMachineState - Attempt to transition to nil state.");
    }
    currentState = &*found;
  }

 private:
  struct PendingInput {
    Input input;
    Params params;
  };

  void takeInput(const PendingInput& pending) {
    const auto& table = currentState->second.transitionTable;
    const auto transition =
        std::ranges::find(table, pending.input, &MachineTransition<Owner, State, Input, Params>::input);
    if (transition == table.end()) return;

    struct OnTransition {
      explicit OnTransition(bool& mark) : mark(mark) { mark = true; }
      ~OnTransition() { mark = false; }
      bool& mark;
    } onTransition(isOnTransition);
    setState(transition->state, transition->onTransition, pending.params);
  }

  Owner& machineOwner;
  const Definition& machineDefinition;
  const typename decltype(Definition::states)::value_type* currentState = nullptr;
  std::vector<PendingInput> stateMachineQueue;
  std::size_t handledInputs = 0;  // at its front
  bool isOnTransition = false;
};
