#pragma once

#include <concepts>
#include <functional>
#include <utility>

/// A function to call back. It also takes functions that care for none of the arguments:
/// `onComplete = [this] { finish(); }` serves where `onComplete = [](DisplayObject& target) { ... }` does.
template <class... Arguments>
class Callback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}
  template <class F>
  requires(std::invocable<F&, Arguments...> && !std::same_as<std::decay_t<F>, Callback>) Callback(F taking)
      : function(std::move(taking)) {}
  template <class F>
  requires(std::invocable<F&> && !std::invocable<F&, Arguments...> && !std::same_as<std::decay_t<F>, Callback>)
      Callback(F plain)
      : function([plain = std::move(plain)](Arguments...) mutable { plain(); }) {}

  explicit operator bool() const { return static_cast<bool>(function); }
  /// Calls the function, if there is one.
  void operator()(Arguments... arguments) const {
    if (function) function(std::forward<Arguments>(arguments)...);
  }

 private:
  std::function<void(Arguments...)> function;
};
