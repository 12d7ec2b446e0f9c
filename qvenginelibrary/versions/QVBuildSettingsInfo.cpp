/*
 * Copies the fields of one JSON resource when constructed; an empty record stands in when nothing
 * is read, so the lookups need no check.
 */
#include "QVBuildSettingsInfo.h"

#include "QVTableToFile.h"

BuildSettings::BuildSettings() {
  const Record file = QVTableToFile->read("QVBuildSettings.json", Directory::kResource).value_or(Record());
  appName = file["appName"].as<std::string>();
  bundleId = file["bundleId"].as<std::string>();
  version = file["version"].as<std::string>();
  buildName = file["buildName"].as<std::string>();
  versionCode = Value(numberOf(file["versionCode"])).as<int>();
}
