#include "QVBuildSettingsInfo.h"

#include <charconv>

#include "QVTableToFile.h"

namespace {

/// A number, or its digits.
std::optional<int> wholeNumber(const Value& value) {
  const auto text = value.as<std::string>();
  if (!text) return value.as<int>();
  int number = 0;
  const char* const end = text->data() + text->size();
  const auto result = std::from_chars(text->data(), end, number);
  return result.ec == std::errc() && result.ptr == end ? std::optional(number) : std::nullopt;
}

}  // namespace

BuildSettings::BuildSettings() {
  const Record file = QVTableToFile->read("QVBuildSettings.json", Directory::kResource).value_or(Record());
  appName = file["appName"].as<std::string>();
  bundleId = file["bundleId"].as<std::string>();
  version = file["version"].as<std::string>();
  buildName = file["buildName"].as<std::string>();
  versionCode = wholeNumber(file["versionCode"]);
}
