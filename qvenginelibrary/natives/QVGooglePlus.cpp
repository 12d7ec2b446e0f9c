#include "QVGooglePlus.h"

#include "Console.h"
#include "Group.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVNativeInfo.h"

namespace {

struct Extent {
  double width, height;
};
constexpr Extent kExtents[3][4] = {
    // small, medium, tall, standard; in native units
    {{24, 15}, {32, 20}, {50, 20}, {38, 24}},
    {{70, 15}, {90, 20}, {50, 60}, {106, 24}},
    {{450, 15}, {450, 20}, {450, 20}, {450, 24}},
};

constexpr double kUsualDensity = 160;
constexpr Colour kRed{1, 0, 0};

const Extent& extentOf(const PlusOneButton::Params& params) { return kExtents[params.annotationType][params.size]; }

}  // namespace

PlusOneButton::PlusOneButton() {
  const bool isTried = configQV->debug && (platform->simulator || platform->android);
  if (!QVStore->google && !isTried) return;
  isNative = static_cast<bool>(bridge);
  hasRectangle = !isNative || configQV->debug;
  app().console.print(isNative ? "QVGooglePlus: using NativeModule with bundle '" + configQV->androidBundle + "'"
                               : "QVGooglePlus: using DummyModule");
  bridge.call("init", configQV->androidBundle);
}

void PlusOneButton::newPlusOneButton(const Params& params) {
  if (isNative) showNative(params);
  if (hasRectangle) showRectangle(params);
}

void PlusOneButton::showNative(const Params& params) const {
  const auto [width, height] = extentOf(params);
  const double density = app().facts.displayDensity.value_or(kUsualDensity) / kUsualDensity;
  const Point place = QVNativeInfo->convertEnginePointToNative({params.x, params.y});
  bridge.call("createPlusOneButton", place.x - params.anchorX * width * density,
              place.y - params.anchorY * height * density, static_cast<int>(params.size),
              static_cast<int>(params.annotationType));
}

void PlusOneButton::showRectangle(const Params& params) {
  if (rectangle) rectangle->destroy();
  const Point scale = QVNativeInfo->calculateEngineToNativeScale();
  const double width = extentOf(params).width * scale.x, height = extentOf(params).height * scale.y;
  const double left = params.x - params.anchorX * width, top = params.y - params.anchorY * height;
  rectangle = app().stage.insert(make<Rect>(left + width / 2, top + height / 2, width, height));
  rectangle->fill = kRed;
}

void PlusOneButton::removePlusOneButton() {
  if (isNative) bridge.call("removePlusOneButton");
  if (const auto shown = std::exchange(rectangle, nullptr)) shown->destroy();
}
