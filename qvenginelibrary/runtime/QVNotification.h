#pragma once

#include <array>
#include <bit>
#include <optional>
#include <string>
#include <vector>

#include "Handle.h"

/// The name of a notification that is known only at run time; others are a `Notification`. A number stands for its
/// decimal text: 5 and "5" are one signal.
class Signal {
 public:
  /// A constant's text is not copied, that of a buffer is: it may change.
  template <std::size_t N>
  constexpr Signal(const char (&constant)[N]) : fixed(constant, N - 1) {}
  template <std::size_t N>
  Signal(char (&buffer)[N]) : made(std::string(static_cast<const char*>(buffer))) {}
  template <detail::TextLike T>
  requires(!std::is_array_v<T>) Signal(const T& text) : made(std::string(std::string_view(text))) {}
  template <detail::PlainNumber N>
  Signal(N number) : made(numberText(static_cast<double>(number))) {}

  /// Of a text that outlives it.
  static constexpr Signal constant(std::string_view text) { return Signal(text, Fixed()); }

  std::string_view text() const { return made ? std::string_view(*made) : fixed; }
  bool operator==(const Signal& other) const { return text() == other.text(); }

 private:
  struct Fixed {};
  constexpr Signal(std::string_view text, Fixed) : fixed(text) {}

  std::string_view fixed;
  std::optional<std::string> made;
};

namespace detail {

/// Whether a value that is sent as `Sent` reaches a listener that expects an `Expected`.
template <class Sent, class Expected>
constexpr bool arrivesAs() {
  if constexpr (std::same_as<Sent, Expected> || std::same_as<Expected, Value>) {
    return true;
  } else if constexpr (Optional<Expected>::value) {
    using Inner = typename Optional<Expected>::type;
    if constexpr (Optional<Sent>::value) return arrivesAs<typename Optional<Sent>::type, Inner>();
    return arrivesAs<Sent, Inner>();
  } else if constexpr (PlainNumber<Sent> && PlainNumber<Expected>) {
    return std::is_floating_point_v<Expected> || std::is_integral_v<Sent>;
  } else if constexpr (RefTarget<Sent>::value && RefTarget<Expected>::value) {
    return std::convertible_to<Sent, Expected>;
  } else {
    return false;
  }
}

/// Whether a listener can take what is sent. It may take fewer values.
template <class Sent, class Expected>
struct Reaches;
template <class... Sent, class... Expected>
struct Reaches<std::tuple<Sent...>, std::tuple<Expected...>> {
  static constexpr bool value = [] {
    if constexpr (sizeof...(Expected) > sizeof...(Sent)) {
      return false;
    } else {
      return []<std::size_t... I>(std::index_sequence<I...>) {
        using All = std::tuple<Sent...>;
        return (arrivesAs<std::tuple_element_t<I, All>, Expected>() && ...);
      }
      (std::index_sequence_for<Expected...>());
    }
  }();
};
template <class... Sent>
struct Reaches<std::tuple<Sent...>, std::tuple<Arguments>> : std::true_type {};

}  // namespace detail

/// A signal that says what it carries. A listener or a sender that doesn't fit it doesn't compile.
///
///     inline constexpr Notification<int> kScoreChangedNotification{"kScoreChangedNotification"};
///
/// A value that may be missing is a `std::optional`, and may be left out at the end.
template <class... Payload>
class Notification {
 public:
  template <std::size_t N>
  explicit constexpr Notification(const char (&constant)[N]) : name(constant, N - 1) {}

  constexpr std::string_view text() const { return name; }
  constexpr operator Signal() const { return Signal::constant(name); }

 private:
  std::string_view name;
};

/// A signal and the sub-signals that lead on from it, outermost first.
class SignalPath {
 public:
  SignalPath(std::initializer_list<Signal> names) : signals(names) {}
  explicit SignalPath(std::vector<Signal> names) : signals(std::move(names)) {}

  void append(Signal name) { signals.push_back(std::move(name)); }
  const std::vector<Signal>& names() const { return signals; }
  friend SignalPath operator+(SignalPath path, const SignalPath& further) {
    path.signals.insert(path.signals.end(), further.signals.begin(), further.signals.end());
    return path;
  }

 private:
  std::vector<Signal> signals;
};

/// Tells the objects of the game about each other by named notifications. Whoever listens is called at once, inside
/// `notify`, the latest first.
///
///     QVNotification->register_(kScoreChangedNotification, *this, &Hud::showScore);   // void showScore(int score)
///     QVNotification->notify(kScoreChangedNotification, score);
///     QVNotification->deregister(kScoreChangedNotification, *this, &Hud::showScore);
///
/// `QVNotification` is the one that everybody shares. A centre of one's own is made with `make<NotificationCentre>()`.
///
/// An observer is never kept alive, and its listeners end with it. Listeners may be added and removed at any time. One
/// that raises an error ends the notification, and the error reaches whoever notifies.
class NotificationCentre : public Counted {
  /// Any signal but a `Notification`, which has a `notify` of its own.
  struct LooseSignal : Signal {
    using Signal::Signal;
    LooseSignal(const Signal& signal) : Signal(signal) {}
  };

 public:
  NotificationCentre();
  ~NotificationCentre() override;

  // A listener is a method or a function; it states what it expects of the notification, and may take fewer values than
  // are sent. `deregister` takes it away when given the same: for a function that is what `register_` answered.

  template <class... Payload, class Observer, class Base, class Function>
  void register_(const Notification<Payload...>& notification, Observer& observer, Function Base::*method) {
    requireFit<Function Base::*, Payload...>();
    register_(Signal(notification), observer, method);
  }
  template <class... Payload, class Observer, detail::Typed Function>
  Callable register_(const Notification<Payload...>& notification, Observer& observer, Function function) {
    requireFit<Function, Payload...>();
    return register_(Signal(notification), observer, Callable(std::move(function)));
  }
  template <class... Payload, detail::Typed Function>
  Callable register_(const Notification<Payload...>& notification, Function function) {
    requireFit<Function, Payload...>();
    return register_(Signal(notification), Callable(std::move(function)));
  }
  /// Calls the listeners and gives back what they answered, in the order of the calls.
  template <class... Payload>
  std::vector<Value> notify(const Notification<Payload...>& notification,
                            const std::type_identity_t<Payload>&... payload) {
    return notify(LooseSignal(notification), payload...);
  }
  template <class... Payload, class... Given>
  requires(sizeof...(Given) <
           sizeof...(Payload)) std::vector<Value> notify(const Notification<Payload...>& notification,
                                                         const Given&... values) {
    using All = std::tuple<Payload...>;
    []<std::size_t... Missing>(std::index_sequence<Missing...>) {
      static_assert((detail::Optional<std::tuple_element_t<sizeof...(Given) + Missing, All>>::value && ...),
                    "this notification carries more values");
    }
    (std::make_index_sequence<sizeof...(Payload) - sizeof...(Given)>());
    return [&]<std::size_t... I>(std::index_sequence<I...>) {
      return notify(LooseSignal(notification), std::tuple_element_t<I, All>(values)...);
    }
    (std::index_sequence_for<Given...>());
  }

  // Registering and notifying by signals that are known only at run time. What doesn't fit raises an error when it is
  // sent.

  template <class Observer, class Base, class Function>
  void register_(const Signal& signal, Observer& observer, Function Base::*method) {
    using Parameters = typename detail::Signature<decltype(method)>::Parameters;
    Base* base = &observer;
    add(signal, Weak<Counted>(&observer), Method(base, method),
        functionOf(base, method, std::type_identity<Parameters>()));
  }
  template <class Observer>
  Callable register_(const Signal& signal, Observer& observer, Callable function) {
    return add(signal, Weak<Counted>(&observer), {}, std::move(function));
  }
  Callable register_(const Signal& signal, Callable function) { return add(signal, {}, {}, std::move(function)); }

  template <class Observer, class Base, class Function>
  void deregister(const Signal& signal, Observer& observer, Function Base::*method) {
    remove(signal, &observer, Method(static_cast<Base*>(&observer), method), nullptr);
  }
  template <class Observer>
  void deregister(const Signal& signal, Observer& observer, const Callable& function) {
    remove(signal, &observer, {}, &function);
  }
  void deregister(const Signal& signal, const Callable& function) { remove(signal, nullptr, {}, &function); }

  /// Many listeners at once: a record from signal to function, or to another such record for its sub-signals.
  void register_(const Record& definition) { addAll(definition, {}); }
  template <class Observer>
  void register_(const Record& definition, Observer& observer) {
    addAll(definition, Weak<Counted>(&observer));
  }
  void deregister(const Record& definition) { removeAll(definition, nullptr); }
  template <class Observer>
  void deregister(const Record& definition, Observer& observer) {
    removeAll(definition, &observer);
  }

  /// Takes away all listeners of the signal and of its sub-signals.
  void deregisterAll(const Signal& signal);
  /// Does what `deregisterAll` does, with a warning: it is easily written by mistake.
  void deregister(const Signal& signal);

  /// Calls the listeners of the signal and gives back what they answered, in the order of the calls. Along a path,
  /// those of the outer signals are called first.
  template <class... Given>
  std::vector<Value> notify(const LooseSignal& signal, const Given&... values) {
    const Value payload[] = {Value(values)..., Value()};
    const Signal* only = &signal;
    return send(std::span(only, 1), Arguments(payload, sizeof...(values)));
  }
  template <class... Given>
  std::vector<Value> notify(const SignalPath& path, const Given&... values) {
    const Value payload[] = {Value(values)..., Value()};
    return send(path.names(), Arguments(payload, sizeof...(values)));
  }

  /// A function that notifies with whatever it is called with, and answers the list of answers.
  Callable signal(const Signal& signal);

 private:
  template <class Function, class... Payload>
  static constexpr void requireFit() {
    using Parameters = typename detail::Signature<Function>::Parameters;
    static_assert(detail::Reaches<std::tuple<Payload...>, Parameters>::value,
                  "the listener expects something else than this notification carries");
  }

  /// Tells methods apart. A function has none and is told by its identity.
  struct Method {
    Method() = default;
    template <class Pointer>
    Method(const void* base, Pointer pointer) : object(base), bits(std::bit_cast<decltype(bits)>(pointer)) {}
    bool operator==(const Method&) const = default;

    const void* object = nullptr;
    std::array<unsigned char, sizeof(void (Counted::*)())> bits{};
  };
  template <class Base, class Pointer, class... Given>
  static Callable functionOf(Base* base, Pointer method, std::type_identity<std::tuple<Given...>>) {
    return Callable([base, method](Given... values) { return (base->*method)(std::move(values)...); });
  }

  struct Listener;
  struct Node;
  struct Called {
    const void* identity;
    Ref<Listener> listener;  ///< kept, so that no new one takes its identity over
  };
  class Turns;

  Callable add(const Signal& signal, Weak<Counted> observer, const Method& method, Callable function);
  void remove(const Signal& signal, const Counted* observer, const Method& method, const Callable* function);
  void addAll(const Record& definition, const Weak<Counted>& observer);
  void removeAll(const Record& definition, const Counted* observer);
  std::vector<Value> send(std::span<const Signal> path, Arguments payload);
  void call(Node& node, std::span<const Signal> path, std::size_t level, Arguments payload,
            std::vector<Value>& answers);

  const Ref<Node> root;
  std::vector<Called> called;  // by the notifications under way, one after the other
};

inline constexpr Handle<NotificationCentre> QVNotification{"qvenginelibrary.QVNotification"};

/// Sent just before an advert takes over the screen.
inline constexpr Notification<> kQVWillBlockUI{"kQVWillBlockUI"};
/// Sent before a video advert begins, and after its end.
inline constexpr Notification<> kQVAdsWillStartVideo{"kQVAdsWillStartVideo"};
inline constexpr Notification<> kQVAdsDidStopVideo{"kQVAdsDidStopVideo"};
