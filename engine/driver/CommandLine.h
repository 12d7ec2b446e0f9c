#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "SystemFacts.h"

/// What the program was started with.
struct CommandLine {
  /// Raises an error that says in one line what is wrong.
  static CommandLine parse(int count, char** arguments);
  /// The options, a line each.
  static std::string help(const std::string& program);

  std::string script;  ///< empty runs in a window
  std::optional<std::uint64_t> seed;
  std::string data;  ///< the documents folder; empty is the usual one
  std::optional<int> width, height;
  std::optional<SystemFacts> machine;  ///< to pretend to be
  bool wantsHelp = false;
};
