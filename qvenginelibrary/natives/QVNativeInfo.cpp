#include "QVNativeInfo.h"

#include "QVDevices.h"
#include "QVScreenDimensions.h"
#include "Screen.h"

namespace {

constexpr char kAndroidAgent[] =
    "Mozilla/5.0 (Linux; U; Android 2.2; en-us; Nexus One Build/FRF91) AppleWebKit/533.1 (KHTML, like Gecko) "
    "Version/4.0 Mobile Safari/533.1";
constexpr char kOtherAgent[] =
    "Mozilla/5.0 (iPhone; U; CPU iPhone OS 4_2 like Mac OS X; en) AppleWebKit/533.17.9 (KHTML, like Gecko) "
    "Version/5.0.2 Mobile/8F190 Safari/6533.18.5";

constexpr double kFinePixels = 0.3;  // content units: an iPad with smaller ones has two in a native unit
constexpr double kAndroidUnitsPerInch = 160;

}  // namespace

NativeInfo::NativeInfo() : bridge("QVNNativeInfo") {}

std::string NativeInfo::getUserAgent() const {
  const std::string agent = bridge.call("getUserAgent").get("");
  if (!agent.empty()) return agent;
  return bridge.has("getUserAgent") && platform->android ? kAndroidAgent : kOtherAgent;
}

std::optional<std::string> NativeInfo::getAdvertisingId() const {
  if (platform->android) return bridge.call("getAdvertisingId").as<std::string>();
  const std::string& identifier = app().facts.advertisingIdentifier;
  return platform->ios && !identifier.empty() ? std::optional(identifier) : std::nullopt;
}

bool NativeInfo::hasAppInstalled(const std::string& bundleId) const {
  return bridge.call("hasAppInstalled", bundleId).holds();
}

Point NativeInfo::calculateEngineToNativeScale() const {
  if (platform->ios && !platform->tablet) return {1, 1};
  const Screen& screen = app().screen;
  double factor = 1;
  if (platform->iPad && screen.unitsPerPixelX < kFinePixels) factor = 2;
  if (platform->android) factor = app().facts.displayDensity.value_or(kAndroidUnitsPerInch) / kAndroidUnitsPerInch;
  return {screen.unitsPerPixelX * factor, screen.unitsPerPixelY * factor};
}

Point NativeInfo::convertEngineSizeToNative(double width, double height) const {
  if (platform->winphone) return {width, height};
  const Point scale = calculateEngineToNativeScale();
  return {width * scale.x, height * scale.y};
}

Point NativeInfo::convertEnginePointToNative(Point place) const {
  if (bridge.has("convertEnginePointToNative")) {
    const Value converted = bridge.call("convertEnginePointToNative", place.x, place.y);
    return {converted["x"].get(0.0), converted["y"].get(0.0)};
  }
  const Point scale = calculateEngineToNativeScale();
  return {(place.x - screenLeft) / scale.x, (place.y - screenTop) / scale.y};
}
