#include "Console.h"

#include <cstdio>

void Console::printAll(Arguments values) {
  std::string line;
  for (const Value& value : values) {
    if (&value != values.data()) line += '\t';
    line += value.toText();
  }
  sink(line + '\n');
}

void Console::writeToStandardOutput(std::string_view text) {
  std::fwrite(text.data(), 1, text.size(), stdout);
  std::fflush(stdout);
}
