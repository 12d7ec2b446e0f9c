/*
 * Raises the stored data version step by step to the configured one, or runs the initial setup
 * when none is stored. The number is written after each step, so a failed upgrade resumes at the
 * fixture that failed. Afterwards an event is sent if the app version differs from the last one
 * logged.
 */
#include "QVVersion.h"

#include <algorithm>

#include "Console.h"
#include "QVBuildSettingsInfo.h"
#include "QVConfiguration.h"
#include "QVServiceHooks.h"
#include "QVSettings.h"

namespace {

constexpr char kLoggedVersion[] = "kLoggedVersion";

QVVersionConfig configuration() {
  const auto configuration = gameConfiguration<QVVersionConfig>("QVVersionConfig");
  check(configuration.has_value(), "ERROR : QVVersion : init - QVVersionConfig not found!");
  return *configuration;
}

std::optional<int> storedVersion() { return QVSettings->read(kQVVersionNumber).as<int>(); }

void logVersion(bool hadData) {
  const std::string version = QVBuildSettingsInfo->version.value_or("Unknown");
  const Value logged = QVSettings->read(kLoggedVersion);
  if (logged == Value(version)) return;
  // A player who has data but no logged version yet counts as an update.
  const bool isNew = logged.isAbsent() && !hadData;
  QVServiceHooks->sendEventHit({.category = "QV-General", .action = isNew ? "Install" : "Update", .label = version});
  QVSettings->write(kLoggedVersion, version);
}

}  // namespace

bool DataVersion::init() {
  const QVVersionConfig config = configuration();
  // Taken before the setup writes a version; afterwards there would seem to be data in any case.
  const bool hadData = storedVersion().has_value();
  if (hadData) {
    forwardToVersion(config.version);
  } else {
    for (const auto& setUp : config.initialSetup) setUp();
    QVSettings->write(kQVVersionNumber, config.version);
  }
  logVersion(hadData);
  return hadData;
}

void DataVersion::forwardToVersion(int targetVersion) {
  const QVVersionConfig config = configuration();
  int current = std::max(0, storedVersion().value_or(0));  // a damaged one starts anew
  if (targetVersion < current) {
    app().console.print("WARNING : QVVersion : forwardToVersion - update version is older that current version!");
  }
  while (current < targetVersion) {
    const auto next = static_cast<std::size_t>(current);
    // The index is the version to leave: from 1 to 3, fixtures[1] and fixtures[2] run. A version
    // beyond the list needs no work and counts as done.
    const bool isDone = next >= config.fixtures.size() || config.fixtures[next]();
    if (!isDone) {
      const std::string number = std::to_string(current);
      return app().console.print("WARNING : QVVersion : forwardToVersion - failed when running fixture #" + number +
                                 "! (current version: " + number + ")");
    }
    QVSettings->write(kQVVersionNumber, ++current);
  }
}
