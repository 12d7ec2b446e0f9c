#pragma once

#include "QVUtil.h"

/// What a state is called: a number, a flag or a text, each taken as what it is.
class StateKey {
 public:
  StateKey() = default;  ///< no name
  template <std::same_as<bool> Flag>
  StateKey(Flag flag) : key(flag) {}
  template <detail::PlainNumber Number>
  StateKey(Number number) : key(number) {}
  template <detail::TextLike Text>
  StateKey(const Text& text) : key(text) {}

  bool isNumber() const { return key.isNumber(); }
  const Value& value() const { return key; }
  /// A text in quotes, so that "true" and true differ.
  std::string toText() const { return injectiveToString(key); }
  bool operator==(const StateKey&) const = default;
  explicit operator bool() const { return !key.isAbsent(); }

 private:
  Value key;
};
