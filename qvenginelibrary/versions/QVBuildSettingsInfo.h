#pragma once

#include <optional>
#include <string>

#include "Handle.h"

/// What the build says about itself in the resource "QVBuildSettings.json". Everything is absent when there is no such
/// file.
struct BuildSettings {
  BuildSettings();

  std::optional<std::string> appName, bundleId, version, buildName;
  std::optional<int> versionCode;

  /// The code as stored records write it; "0" when there is none.
  std::string versionCodeText() const { return std::to_string(versionCode.value_or(0)); }
};

inline constexpr Handle<BuildSettings> QVBuildSettingsInfo{"qvenginelibrary.QVBuildSettingsInfo"};
