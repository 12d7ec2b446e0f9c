#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <functional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "Ref.h"
#include "Value.h"

/// What listeners are told. Events are structs made from this one and handed on by reference, so that a listener may
/// write to them; the name may be changed and the event sent on.
struct Event {
  explicit Event(std::string name) : name(std::move(name)) {}
  virtual ~Event() = default;

  std::string name;
};

/// Names a listener that was added, to take it away again.
enum class ListenerId : std::uint64_t { kNone = 0 };

/// Whoever sends events: the application, and every display object.
///
/// A listener is a method or a function of an owner, which it never keeps alive: it ends with that owner. A plain
/// function lives until it is removed. It takes the event (as `Event&` or as the struct it is), or nothing, and may
/// answer something. Listeners may be added and removed at any time: a removed one is not called any more, an added one
/// is first called for the next event. The same method added twice is called once.
class EventSource {
 public:
  template <class Owner, class Base, class Result, class... E>
  ListenerId addListener(std::string_view event, Owner& owner, Result (Base::*method)(E...)) {
    return add(event, methodIdentity(owner, method), Weak<Counted>(&owner),
               wrap([base = static_cast<Base*>(&owner), method](E... e) -> Result { return (base->*method)(e...); }));
  }
  template <class Owner, class F>
  requires(!std::is_member_function_pointer_v<F>) ListenerId
      addListener(std::string_view event, Owner& owner, F function) {
    return add(event, {}, Weak<Counted>(&owner), wrap(std::move(function)));
  }
  template <class F>
  ListenerId addListener(std::string_view event, F function) {
    return add(event, {}, {}, wrap(std::move(function)));
  }

  void removeListener(ListenerId listener);
  template <class Owner, class Method>
  void removeListener(std::string_view event, Owner& owner, Method method) {
    remove(event, methodIdentity(owner, method));
  }
  bool hasListeners(std::string_view event) const;
  /// Those of the event: functions first, then methods, each in the order they were added.
  std::vector<ListenerId> listeners(std::string_view event) const;

  /// Calls the listeners of the event's name, in the order they were added, all with the same event. Answers the first
  /// answer that is neither absent nor false; the others are called all the same. An error in a listener is reported
  /// as unhandled and stops neither the others nor the sender.
  Value dispatch(Event& event);
  void removeAllListeners();

 private:
  using Identity = std::array<unsigned char, 32>;
  using Listener = std::function<Value(Event&)>;
  struct Entry;
  struct State;

  template <class Owner, class Method>
  static Identity methodIdentity(Owner& owner, Method method) {
    Identity identity{};
    const Counted* object = &owner;
    static_assert(sizeof object + sizeof method <= sizeof identity);
    std::memcpy(identity.data(), &object, sizeof object);
    std::memcpy(identity.data() + sizeof object, &method, sizeof method);
    return identity;
  }

  template <class F>
  static Listener wrap(F function) {
    using Parameters = typename detail::Signature<F>::Parameters;
    if constexpr (std::tuple_size_v<Parameters> == 0) {
      return [function = std::move(function)](Event&) mutable { return answerOf(function); };
    } else {
      using E = std::tuple_element_t<0, Parameters>;
      return [function = std::move(function)](Event& event) mutable -> Value {
        if constexpr (std::same_as<E, Event>) {
          return answerOf(function, event);
        } else {
          E* typed = typeid(event) == typeid(E) ? static_cast<E*>(&event) : dynamic_cast<E*>(&event);
          return typed ? answerOf(function, *typed) : Value();
        }
      };
    }
  }
  template <class F, class... E>
  static Value answerOf(F& function, E&... event) {
    if constexpr (std::is_void_v<std::invoke_result_t<F&, E&...>>) {
      function(event...);
      return {};
    } else {
      return function(event...);
    }
  }

  ListenerId add(std::string_view event, const Identity& identity, Weak<Counted> owner, Listener listener);
  void remove(std::string_view event, const Identity& identity);

  Ref<Counted> content;  // made with the first listener
};
