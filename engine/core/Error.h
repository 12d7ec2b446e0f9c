#pragma once

#include <stdexcept>
#include <string>

/// What goes wrong in the program. The stack trace is taken where the error is made.
class Error : public std::runtime_error {
 public:
  explicit Error(const std::string& message);

  const std::string stackTrace;
};

/// Raises an error with the message unless the condition holds.
inline void check(bool condition, const std::string& message) {
  if (!condition) throw Error(message);
}

/// The calls that lead here, innermost first, a line each.
std::string currentStackTrace();
