#pragma once

#include <array>
#include <stdexcept>
#include <string>

/// What goes wrong in the program. It remembers where it was made.
class Error : public std::runtime_error {
 public:
  explicit Error(const std::string& message);

  /// The calls that led there, innermost first, a line each.
  std::string stackTrace() const;

 private:
  std::array<void*, 48> calls;  ///< named only when somebody asks: most errors are dealt with unseen
  int callCount;
};

/// Raises an error with the message unless the condition holds.
void check(bool condition, const std::string& message);

/// The calls that lead here, innermost first, a line each.
std::string currentStackTrace();

/// What can be told of an error, whoever raised it.
struct CaughtError {
  std::string message;
  std::string stackTrace;  ///< from where it was made, or else from where it was caught
};
/// The error that is being caught. To be called in a `catch`.
CaughtError caughtError();
