#pragma once

#include "Handle.h"

enum class LoggerLevel { kInfo, kWarning, kError, kCritical };
inline constexpr LoggerLevel kLoggerDebug = LoggerLevel::kInfo;
inline constexpr LoggerLevel kLoggerInfo = LoggerLevel::kInfo;
inline constexpr LoggerLevel kLoggerWarning = LoggerLevel::kWarning;
inline constexpr LoggerLevel kLoggerError = LoggerLevel::kError;
inline constexpr LoggerLevel kLoggerCritical = LoggerLevel::kCritical;

/// Writes values to the console, and all but records into "log.txt" among the player's documents. It is silent unless
/// the library's debug switch is on when it is loaded.
///
///     QVLogger->warning("no such level", level);
class Logger : public Counted {
 public:
  Logger();

  template <class... Values>
  void info(const Values&... values) const {
    log(kLoggerInfo, values...);
  }
  template <class... Values>
  void warning(const Values&... values) const {
    log(kLoggerWarning, values...);
  }
  template <class... Values>
  void error(const Values&... values) const {
    log(kLoggerError, values...);
  }
  template <class... Values>
  void log(LoggerLevel level, const Values&... values) const {
    if (!isOn) return;
    const Value all[] = {Value(values)..., Value()};
    write(level, Arguments(all, sizeof...(values)));
  }
  void log(const Value& message) const { log(kLoggerInfo, message); }

 private:
  static void write(LoggerLevel level, Arguments values);

  const bool isOn;
};

inline constexpr Handle<Logger> QVLogger{"qvenginelibrary.QVLogger"};

/// What the logger does with values, whatever the switch says. An absent one ends the list.
void customPrint(const std::string& label, Arguments values);
