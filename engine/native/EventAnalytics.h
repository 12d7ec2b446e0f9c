#pragma once

#include <string>

#include "EntryPoint.h"
#include "Value.h"

/// The system's service that counts what players do. The desktop has none: whatever is logged goes nowhere, unless the
/// program puts operations of its own in place.
struct EventAnalytics {
  /// With the key of the store that the build is for.
  EntryPoint<void(const std::string& key)> init{[](const std::string&) {}};
  EntryPoint<void(const std::string& event, const Record& values)> log{[](const std::string&, const Record&) {}};
};
