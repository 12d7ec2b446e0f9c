#include "QVLogger.h"

#include <cstdio>

#include "Console.h"
#include "EnumNames.h"
#include "Files.h"
#include "Format.h"
#include "QVConfiguration.h"
#include "QVUtil.h"

namespace {

constexpr const char* kLabels[] = {"INFO", "WARNING", "ERROR", "CRITICAL"};
constexpr const char* kLogFile = "log.txt";

}  // namespace

Logger::Logger() : isOn(configQV->debug) {
  if (isOn) std::setvbuf(stdout, nullptr, _IONBF, 0);
}

void Logger::write(LoggerLevel level, Arguments values) { customPrint(entryFor(level, kLabels), values); }

void customPrint(const std::string& label, Arguments values) {
  app().console.print("");
  for (std::size_t i = 0; i < values.size() && !values[i].isAbsent(); ++i) {
    app().console.write(formatText("%s:%d: ", label, i + 1));
    if (values[i].isRecord()) {
      printTable(values[i]);
    } else {
      app().console.print(values[i]);
      app().files.append(kLogFile, Directory::kDocuments, values[i].toText() + "\n");
    }
  }
}
