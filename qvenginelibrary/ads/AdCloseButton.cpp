#include "AdCloseButton.h"

#include "QVConfiguration.h"
#include "QVScreenDimensions.h"
#include "QVUI.h"

namespace {
constexpr char kPicture[] = "QVClose_button.png";
constexpr double kSize = 44;
}  // namespace

Ref<ButtonTwoImages> newAdCloseButton(const std::string& id, Point place, double size, Callback<> onRelease) {
  return QVUI->newButton({.x = place.x,
                          .y = place.y,
                          .defaultSrc = configQV->libAssetsFolder + kPicture,
                          .defaultX = size,
                          .defaultY = size,
                          .id = id,
                          .onRelease = [onRelease = std::move(onRelease)] { onRelease(); }});
}

Ref<ButtonTwoImages> newAdCloseButton(const std::string& id, Callback<> onRelease) {
  return newAdCloseButton(id, {screenRight - kSize / 2, screenTop + kSize / 2}, kSize, std::move(onRelease));
}
