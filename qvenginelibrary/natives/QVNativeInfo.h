#pragma once

#include <optional>
#include <string>

#include "Geometry.h"
#include "Handle.h"
#include "NativeBridge.h"

/// Facts of the device for those who speak to its native parts. These place their views in units of their own, counted
/// from the top left corner of what can be seen.
class NativeInfo {
 public:
  NativeInfo();

  std::string getUserAgent() const;
  std::optional<std::string> getAdvertisingId() const;
  bool hasAppInstalled(const std::string& bundleId) const;

  /// Content units in a native unit, across and down.
  Point calculateEngineToNativeScale() const;
  /// The content units that a view of so many native units covers.
  Point convertEngineSizeToNative(double width, double height) const;
  /// From content units to native ones.
  Point convertEnginePointToNative(Point place) const;

 private:
  NativeBridge bridge;
};

inline constexpr Handle<NativeInfo> QVNativeInfo{"qvenginelibrary.QVNatives.QVNativeInfo"};
