#pragma once

#include <compare>
#include <concepts>
#include <limits>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "Error.h"
#include "Ref.h"

class Value;
class Callable;

/// What a record is asked with: a text, or a number (1 is the first of a list).
class Key {
 public:
  Key(const char* name) : isName(true), named(name) {}
  Key(std::string name) : isName(true), named(std::move(name)) {}
  Key(std::string_view name) : isName(true), named(name) {}
  template <class N>
  requires(std::is_arithmetic_v<N> && !std::same_as<N, bool>) Key(N place) : numbered(static_cast<double>(place)) {}

  bool isNumber() const { return !isName; }
  double number() const { return numbered; }
  const std::string& text() const { return named; }
  /// A number as its decimal text.
  std::string toText() const;
  /// Numbers first, then texts in byte order. The number that is none has its place too.
  std::weak_ordering operator<=>(const Key& other) const {
    if (isName != other.isName) return isName <=> other.isName;
    return isName ? named <=> other.named : std::weak_order(numbered, other.numbered);
  }
  bool operator==(const Key& other) const {
    if (isName || other.isName) return isName == other.isName && named == other.named;
    return std::is_eq(*this <=> other);
  }

 private:
  bool isName = false;
  double numbered = 0;
  std::string named;
};

/// An open set of values by key, as JSON documents and stored data are. Records are shared: a copy of a `Record` is
/// the same record, and two holders see each other's changes. Values under the keys 1 to n make its list.
class Record {
 public:
  Record();  ///< new and empty
  Record(std::initializer_list<std::pair<Key, Value>> entries);
  static Record list(std::vector<Value> items);

  /// The value under the key; absent when there is none.
  const Value& operator[](const Key& key) const;
  /// An absent value takes the key away.
  void set(const Key& key, Value value);
  void append(Value value);
  void clear();

  /// How many values lie under the keys 1 to n without a gap.
  std::size_t length() const;
  /// How many values there are in all.
  std::size_t size() const;
  bool isEmpty() const { return size() == 0; }
  const std::vector<Value>& items() const&;
  /// A copy, which a loop may walk though nobody else holds the record.
  std::vector<Value> items() &&;
  /// A copy of all entries in the order of their keys, safe to walk while the record changes.
  std::vector<std::pair<Key, Value>> entries() const;

  /// Whether both are one record; equal content is not enough.
  bool operator==(const Record& other) const { return content == other.content; }
  const void* identity() const { return content.get(); }

 private:
  struct Data;
  Data& data() const;

  Ref<Counted> content;
};

using Arguments = std::span<const Value>;

namespace detail {
/// A function or a lambda whose parameters are known.
template <class F>
concept Typed =
    !std::same_as<F, Callable> && (std::is_function_v<std::remove_pointer_t<F>> || requires { &F::operator(); });
}  // namespace detail

/// A function among values. Made from any function or lambda; its parameters say what it expects.
/// Copies are equal to each other, two separately made ones are not.
class Callable {
 public:
  struct Target : Counted {
    virtual Value call(Arguments arguments) = 0;
  };

  explicit Callable(Ref<Target> called) : target(std::move(called)) {}
  template <class F>
  requires detail::Typed<F> Callable(F function);

  template <class... Given>
  Value operator()(const Given&... values) const;
  Value call(Arguments arguments) const;
  bool operator==(const Callable& other) const { return target == other.target; }
  const void* identity() const { return target.get(); }

 private:
  Ref<Target> target;
};

/// A struct of ours that travels as a value. Such a value is shared like a record.
template <class T>
struct Boxed final : Counted {
  explicit Boxed(T content) : content(std::move(content)) {}
  T content;
};

namespace detail {

template <class T>
struct RefTarget : std::false_type {};
template <class T>
struct RefTarget<Ref<T>> : std::true_type {
  using type = T;
};
template <class T>
struct Optional : std::false_type {};
template <class T>
struct Optional<std::optional<T>> : std::true_type {
  using type = T;
};

template <class T>
concept PlainNumber = std::is_arithmetic_v<T> && !std::same_as<T, bool>;
template <class T>
concept TextLike = std::convertible_to<const T&, std::string_view>;
template <class T>
concept BasicKind = std::same_as<T, Value> || std::same_as<T, Record> || std::same_as<T, Callable> ||
    std::same_as<T, std::nullptr_t> || std::same_as<T, std::nullopt_t> || std::same_as<T, bool> || PlainNumber<T> ||
    TextLike<T> || RefTarget<T>::value || Optional<T>::value;
template <class T>
struct List : std::false_type {};
template <class T>
struct List<std::vector<T>> : std::true_type {};
/// A plain struct or enum of ours, or a list of such things.
template <class T>
concept OwnKind = !BasicKind<T> && (std::is_aggregate_v<T> || std::is_enum_v<T> || List<T>::value) &&
                  !std::is_array_v<T> && !Typed<T>;

}  // namespace detail

/// One loose value: absent, a bool, a number, a text, a record, a callable, or any struct or object of ours.
/// Only what is really open travels like this: documents, stored records, the payloads of notifications.
class Value {
 public:
  Value() = default;  ///< absent
  Value(const Value& other);
  Value(Value&& other) noexcept;
  Value& operator=(const Value& other);
  Value& operator=(Value&& other) noexcept;
  ~Value();
  Value(std::nullptr_t) {}
  Value(std::nullopt_t) {}
  Value(bool flag) : content(flag) {}
  template <detail::PlainNumber N>
  Value(N number) : content(static_cast<double>(number)) {}
  template <detail::TextLike T>
  Value(const T& text) : content(std::string(std::string_view(text))) {}
  Value(std::string text) : content(std::move(text)) {}
  Value(Record record) : content(std::move(record)) {}
  Value(Callable callable) : content(std::move(callable)) {}
  template <detail::Typed F>
  Value(F function) : Value(Callable(std::move(function))) {}
  template <class T>
  Value(Ref<T> object) {
    if (object) content = Ref<Counted>(std::move(object));
  }
  template <class T>
  Value(std::optional<T> maybe) {
    if (maybe) *this = Value(std::move(*maybe));
  }
  template <detail::OwnKind T>
  Value(T own) : content(Ref<Counted>(make<Boxed<T>>(std::move(own)))) {}

  bool isAbsent() const { return content.index() == 0; }
  bool isBool() const { return std::holds_alternative<bool>(content); }
  bool isNumber() const { return std::holds_alternative<double>(content); }
  bool isText() const { return std::holds_alternative<std::string>(content); }
  bool isRecord() const { return std::holds_alternative<Record>(content); }
  bool isCallable() const { return std::holds_alternative<Callable>(content); }
  /// "nil", "boolean", "number", "string", "table", "function" or "userdata", as messages name it.
  const char* kind() const;
  /// Neither absent nor false.
  bool holds() const;

  /// What it is as a `T`; nothing when it is of another kind. `T` is bool, a number, std::string, Record, Callable,
  /// `Ref` of a counted class, or a struct of ours. A number that does not fit a whole type is of another kind.
  template <class T>
  std::optional<T> as() const;
  /// What it is as a `T`, or else the substitute: `document["coins"].get(0)`.
  template <class T>
  T get(T substitute) const {
    return as<T>().value_or(std::move(substitute));
  }
  std::string get(const char* substitute) const { return as<std::string>().value_or(substitute); }
  /// A struct of ours in its place, without a copy; nullptr when it is something else.
  template <class T>
  T* peek() const;

  /// The value under the key when it is a record, else absent.
  const Value& operator[](const Key& key) const;

  /// The same kind and content; records, callables and objects are compared by identity.
  bool operator==(const Value& other) const;
  /// As the console shows it: numbers without a needless fraction, records and objects by identity.
  std::string toText() const;

 private:
  using Content = std::variant<std::monostate, bool, double, std::string, Record, Callable, Ref<Counted>>;
  Content content;
};

/// A number in its shortest decimal text: 5, 0.5, 1e+20.
std::string numberText(double number);
/// The finite number that a text writes out and nothing else, whatever the locale.
std::optional<double> parseNumber(std::string_view text);
/// A number, or the finite one that a text writes out: not every source of numbers gives them as such.
std::optional<double> numberOf(const Value& value);

// --- what stands behind it -----------------------------------------------------------------------------------------

namespace detail {

bool fitsWhole(double number, double lowest, double highest);

template <class T>
T expected(const Value& value) {
  if constexpr (std::same_as<T, Value>) {
    return value;
  } else if constexpr (Optional<T>::value) {
    return value.as<typename Optional<T>::type>();
  } else if constexpr (std::same_as<T, bool>) {
    return value.holds();
  } else {
    std::optional<T> converted = value.as<T>();
    if (!converted) throw Error(std::string("a function got a ") + value.kind() + " where it expects something else");
    return *std::move(converted);
  }
}

template <class F>
struct Signature : Signature<decltype(&F::operator())> {};
template <class R, class... A>
struct Signature<R (*)(A...)> {
  using Result = R;
  using Parameters = std::tuple<std::decay_t<A>...>;
};
template <class C, class R, class... A>
struct Signature<R (C::*)(A...)> : Signature<R (*)(A...)> {};
template <class C, class R, class... A>
struct Signature<R (C::*)(A...) const> : Signature<R (*)(A...)> {};

/// Calls a typed function with loose arguments; those that are missing are absent.
template <class Parameters, class F>
Value callWith(F& function, Arguments arguments) {
  static const Value kAbsent;
  auto at = [&](std::size_t i) -> const Value& { return i < arguments.size() ? arguments[i] : kAbsent; };
  return [&]<std::size_t... I>(std::index_sequence<I...>)->Value {
    using Result = std::invoke_result_t<F&, std::tuple_element_t<I, Parameters>...>;
    if constexpr (std::is_void_v<Result>) {
      function(expected<std::tuple_element_t<I, Parameters>>(at(I))...);
      return {};
    } else {
      return function(expected<std::tuple_element_t<I, Parameters>>(at(I))...);
    }
  }
  (std::make_index_sequence<std::tuple_size_v<Parameters>>());
}

template <class F>
struct FunctionTarget final : Callable::Target {
  explicit FunctionTarget(F called) : function(std::move(called)) {}
  Value call(Arguments arguments) override {
    using Parameters = typename Signature<F>::Parameters;
    if constexpr (std::same_as<Parameters, std::tuple<Arguments>>) {
      if constexpr (std::is_void_v<typename Signature<F>::Result>) {
        function(arguments);
        return {};
      } else {
        return function(arguments);
      }
    } else {
      return callWith<Parameters>(function, arguments);
    }
  }
  F function;
};

}  // namespace detail

template <class F>
requires detail::Typed<F> Callable::Callable(F function)
    : target(make<detail::FunctionTarget<std::decay_t<F>>>(std::move(function))) {}

template <class... Given>
Value Callable::operator()(const Given&... values) const {
  const std::vector<Value> arguments{Value(values)...};
  return call(arguments);
}

template <class T>
T* Value::peek() const {
  const auto* object = std::get_if<Ref<Counted>>(&content);
  if (!object) return nullptr;
  if constexpr (std::derived_from<T, Counted>) {
    return dynamic_cast<T*>(object->get());
  } else {
    auto* boxed = dynamic_cast<Boxed<T>*>(object->get());
    return boxed ? &boxed->content : nullptr;
  }
}

template <class T>
std::optional<T> Value::as() const {
  if constexpr (std::same_as<T, Value>) {
    return *this;
  } else if constexpr (detail::RefTarget<T>::value) {
    auto* object = peek<typename detail::RefTarget<T>::type>();
    return object ? std::optional<T>(T(object)) : std::nullopt;
  } else if constexpr (std::same_as<T, bool> || std::same_as<T, std::string> || std::same_as<T, Record> ||
                       std::same_as<T, Callable> || std::same_as<T, double>) {
    const T* found = std::get_if<T>(&content);
    return found ? std::optional<T>(*found) : std::nullopt;
  } else if constexpr (std::is_floating_point_v<T>) {
    const double* found = std::get_if<double>(&content);
    return found ? std::optional<T>(static_cast<T>(*found)) : std::nullopt;
  } else if constexpr (std::is_integral_v<T>) {
    const double* found = std::get_if<double>(&content);
    constexpr auto lowest = static_cast<double>(std::numeric_limits<T>::min());
    constexpr auto highest = static_cast<double>(std::numeric_limits<T>::max());
    if (!found || !detail::fitsWhole(*found, lowest, highest)) return std::nullopt;
    return static_cast<T>(*found);
  } else {
    const T* found = peek<T>();
    return found ? std::optional<T>(*found) : std::nullopt;
  }
}
