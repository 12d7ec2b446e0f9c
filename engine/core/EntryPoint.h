#pragma once

#include <functional>
#include <utility>

/// An operation of the engine that the program may replace for all later callers. `replace` gives back the earlier one,
/// which the new one can go on using.
template <class Signature>
class EntryPoint;

template <class Result, class... Arguments>
class EntryPoint<Result(Arguments...)> {
 public:
  using Operation = std::function<Result(Arguments...)>;

  EntryPoint(Operation initial) : current(std::move(initial)) {}

  Operation replace(Operation replacement) { return std::exchange(current, std::move(replacement)); }
  Result operator()(Arguments... arguments) const {
    const Operation called = current;  // it may replace itself while it runs
    return called(std::forward<Arguments>(arguments)...);
  }

 private:
  Operation current;
};
