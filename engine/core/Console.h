#pragma once

#include <functional>
#include <string_view>

#include "Value.h"

/// Where the program prints. One sink, so that tests can read along.
class Console {
 public:
  /// Prints the values with tabs between them and ends the line.
  template <class... Values>
  void print(const Values&... values) {
    const Value all[] = {Value(values)..., Value()};
    printAll(Arguments(all, sizeof...(values)));
  }
  /// Prints the text as it is.
  void write(std::string_view text) { sink(text); }

  /// Standard output unless it is replaced.
  std::function<void(std::string_view)> sink = writeToStandardOutput;

 private:
  void printAll(Arguments values);
  static void writeToStandardOutput(std::string_view text);
};
